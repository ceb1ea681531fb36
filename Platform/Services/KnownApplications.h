#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace mac {

/// Every app on the startup disk and the mounted volumes, wherever it lies: in Downloads, inside another app, in a
/// Trash.
///
///     auto known = KnownApplications::find();
///     known.paths("com.apple.Safari");    // {"/Applications/Safari.app"}
class KnownApplications {
public:
    /// Looks through all disks: for workers, and once for many questions. Incomplete when the task is cancelled.
    static KnownApplications find();
    /// The same for these folders only. What is mounted inside them is left out.
    static KnownApplications findIn(const std::vector<std::string>& folders);

    /// The apps with this bundle identifier, whatever the case of its letters. The one to open comes first: those in
    /// the folders where apps are installed stand before others.
    std::vector<std::string> paths(std::string_view bundleIdentifier) const;
    /// Of all apps, in small letters.
    std::vector<std::string> identifiers() const;

private:
    std::unordered_map<std::string, std::vector<std::string>> paths_; ///< by identifier, in small letters
};

} // namespace mac

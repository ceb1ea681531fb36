#pragma once

#include "RelatedFileFinder.h"

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace norvale {

/// Finds profiles by what they hold. An answer takes a few look-ups, however many apps there are. Apps are told by
/// their place in the list of profiles.
class ProfileIndex {
public:
    using Apps = std::vector<std::size_t>;

    /// One of an app's texts, as the app spells it.
    struct Match {
        std::size_t app;
        std::string text;
    };

    explicit ProfileIndex(const std::vector<AppProfile>& profiles);

    /// The apps whose identifier the name carries: "com.example.app" in "com.example.app.helper.plist". Each app once,
    /// with its longest identifier, the longest of all first.
    std::vector<Match> carriedIdentifiers(std::string_view name) const;
    /// Apps with an executable by which the name begins, in the same order.
    std::vector<Match> crashedExecutables(const std::string& name) const;

    std::vector<Match> withIdentifier(const std::string& identifier) const;
    const Apps& withName(const std::string& nameKey) const;
    /// Apps that have the name but for a number at its end.
    const Apps& withNumberedName(const std::string& nameKey) const;
    const Apps& withGroup(const std::string& group) const;
    /// Apps in which the path lies.
    Apps around(const std::string& path) const;

private:
    template <class Value>
    using Table = std::unordered_map<std::string, std::vector<Value>>;

    Table<Match> identifiers_, executables_;
    Table<std::size_t> names_, numberedNames_, groups_, paths_;
};

} // namespace norvale

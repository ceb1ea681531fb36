#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// One entry of the user's list "Open at Login".
struct OpenAtLoginEntry {
    std::string name;
    std::optional<std::string> url; ///< where the app is now; nothing when it can't be found

    bool operator==(const OpenAtLoginEntry&) const = default;
};

/// An entry that opens an app, or a helper inside it.
struct OpenAtLoginAppEntry {
    std::uint32_t id = 0; ///< the list's own number
    std::string path;     ///< of what it opens

    bool operator==(const OpenAtLoginAppEntry&) const = default;
};

/// The entries that belong to an app, for uninstalling it.
class OpenAtLoginAppEntries {
public:
    virtual ~OpenAtLoginAppEntries() = default;

    /// Nothing when the list can't be read.
    virtual std::optional<std::vector<OpenAtLoginAppEntry>> entriesOf(const std::string& app) = 0;
    /// Also once the app lies elsewhere. Answers how many of them are no longer in the list.
    virtual std::size_t removeEntries(const std::vector<OpenAtLoginAppEntry>& entries) = 0;
    /// Adds the app at the end, unless it is listed. Answers whether it is now.
    virtual bool addEntry(const std::string& app) = 0;
};

class OpenAtLoginReading {
public:
    virtual ~OpenAtLoginReading() = default;

    /// Nothing when the list can't be read.
    virtual std::optional<std::vector<OpenAtLoginEntry>> entries() = 0;
};

class OpenAtLoginEditing {
public:
    virtual ~OpenAtLoginEditing() = default;

    // Both answer whether the list is now as wanted.
    virtual bool add(const std::string& app) = 0;
    virtual bool remove(const std::string& app) = 0;
};

namespace OpenAtLogin {

/// The real list.
std::shared_ptr<OpenAtLoginAppEntries> appEntries();

} // namespace OpenAtLogin

} // namespace norvale

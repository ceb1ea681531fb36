#pragma once

#include "RelatedCategory.h"

#include <cstdint>
#include <string>
#include <vector>

namespace norvale {

enum class MatchConfidence : std::uint8_t {
    exact, ///< an identifier, a program or a package ties the file to the app
    name   ///< only the name does
};

/// A file or folder that belongs to an app.
struct RelatedItem {
    std::string url; ///< its path
    RelatedCategory category{};
    MatchConfidence confidence = MatchConfidence::exact;
    std::string reason;                          ///< "bundle ID com.example.app"
    std::vector<std::string> sharedWith;         ///< names of other apps to which it belongs, too
    std::vector<std::string> sharedWithAppPaths; ///< the same apps
    bool isSystem = false;
    std::string rootURL;                 ///< the path of the location it was found in
    std::vector<std::string> companions; ///< files that go with it

    const std::string& path() const { return url; }
    const std::string& id() const { return url; }
    bool isUnshared() const { return sharedWith.empty(); }

    bool operator==(const RelatedItem&) const = default;
};

} // namespace norvale

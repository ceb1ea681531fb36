#pragma once

#include "LeftoverFinder.h"

#include <optional>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace norvale {

/// Says which installed app a leftover may have to do with. Made once for all leftovers.
class RelatedAppHint {
public:
    explicit RelatedAppHint(const std::vector<InstalledIdentity>& installed);

    /// "Same developer as Longhand"
    std::optional<std::string> of(const std::string& identifier) const;

private:
    std::unordered_map<std::string, std::string> developers_; ///< the first app's name by "com.example"
    std::vector<std::pair<std::string, std::unordered_set<std::string>>> words_; ///< each app's name and its words
};

} // namespace norvale

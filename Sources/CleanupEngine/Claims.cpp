#include "Claims.h"

#include <unordered_map>

namespace norvale {

void applyClaims(std::vector<CleanupGroup>& groups, const RootsByRule& roots) {
    std::unordered_map<std::string, std::string> ruleOfFolder;
    for (const bool isPattern : {true, false}) {
        for (const CleanupGroup& group : groups) {
            const auto found = roots.find(group.rule.id);
            if (found == roots.end()) continue;
            for (const ResolvedRoot& root : found->second)
                if (root.isPattern == isPattern) ruleOfFolder[root.path] = group.rule.id;
        }
    }
    for (CleanupGroup& group : groups) {
        std::erase_if(group.items, [&](const CleanupItem& item) {
            const auto claim = ruleOfFolder.find(item.path);
            return claim != ruleOfFolder.end() && claim->second != group.rule.id;
        });
    }
}

} // namespace norvale

#include "Claims.h"

#include <Files/Attributes.h>
#include <Files/Path.h>

namespace norvale {

Claims::Claims(const std::vector<CleanupRule>& rules, const RootsByRule& roots) {
    for (const bool isPattern : {true, false})
        for (const CleanupRule& rule : rules)
            for (const ResolvedRoot& root : roots.at(rule.id))
                if (root.isPattern == isPattern) ruleOfFolder_[searchedFolder(rule, root.path)] = rule.id;
}

bool Claims::isOfAnotherRule(const std::string& path, const std::string& rule) {
    const std::string folder = realLocation(path), inside = folder + "/";
    if (const auto claim = ruleOfFolder_.find(folder); claim != ruleOfFolder_.end() && claim->second != rule)
        return true;
    for (auto claim = ruleOfFolder_.lower_bound(inside);
         claim != ruleOfFolder_.end() && claim->first.starts_with(inside); ++claim)
        if (claim->second != rule && mac::fileExists(claim->first)) return true; // most folders of rules aren't there
    return false;
}

/// A rule leaves out a whole folder that is a link, but goes through one to what is inside.
std::string Claims::searchedFolder(const CleanupRule& rule, const std::string& root) {
    return rule.items == CleanupRule::ItemMode::root ? realLocation(root) : mac::realPath(root).value_or(root);
}

/// The path with every link resolved but its own. Many thousand items lie in one folder, which is resolved once.
std::string Claims::realLocation(const std::string& path) {
    const std::string folder = mac::parent(path);
    const auto [known, isNew] = realFolders_.try_emplace(folder);
    if (isNew) known->second = mac::realPath(folder).value_or(folder);
    return mac::joined(known->second, mac::lastComponent(path));
}

} // namespace norvale

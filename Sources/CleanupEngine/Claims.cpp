#include "Claims.h"

#include <Files/Attributes.h>
#include <Files/Path.h>

#include <algorithm>
#include <ranges>

namespace norvale {
namespace {

/// The rule that has each folder, by where the folder really lies: two paths can lead to one place, as where "~/.cache"
/// is a link to "~/Library/Caches".
using RuleOfFolder = std::map<std::string, std::string>;

/// The path with every link resolved but its own.
std::string realLocation(const std::string& path) {
    const std::string folder = mac::parent(path);
    return mac::joined(mac::realPath(folder).value_or(folder), mac::lastComponent(path));
}

/// Where the rule searches. It leaves out a whole folder that is a link, but goes through one to what is inside.
std::string searchedFolder(const CleanupRule& rule, const std::string& root) {
    return rule.items == CleanupRule::ItemMode::root ? realLocation(root) : mac::realPath(root).value_or(root);
}

RuleOfFolder claimedFolders(const std::vector<CleanupGroup>& groups, const RootsByRule& roots) {
    RuleOfFolder claimed;
    for (const bool isPattern : {true, false}) {
        for (const CleanupGroup& group : groups) {
            const auto found = roots.find(group.rule.id);
            if (found == roots.end()) continue;
            for (const ResolvedRoot& root : found->second)
                if (root.isPattern == isPattern && mac::fileExists(root.path))
                    claimed[searchedFolder(group.rule, root.path)] = group.rule.id;
        }
    }
    return claimed;
}

/// Whether the folder is another rule's, or holds one that is.
bool isOfAnotherRule(const std::string& folder, const std::string& rule, const RuleOfFolder& claimed) {
    const auto isOther = [&](const auto& claim) { return claim.second != rule; };
    if (const auto claim = claimed.find(folder); claim != claimed.end() && isOther(*claim)) return true;
    const std::string inside = folder + "/";
    const auto isInside = [&](const auto& claim) { return claim.first.starts_with(inside); };
    return std::ranges::any_of(
        std::ranges::subrange(claimed.lower_bound(inside), claimed.end()) | std::views::take_while(isInside), isOther);
}

} // namespace

void applyClaims(std::vector<CleanupGroup>& groups, const RootsByRule& roots) {
    const RuleOfFolder claimed = claimedFolders(groups, roots);
    for (CleanupGroup& group : groups) {
        std::erase_if(group.items, [&](const CleanupItem& item) {
            return isOfAnotherRule(realLocation(item.path), group.rule.id, claimed);
        });
    }
}

} // namespace norvale

#pragma once

#include "RuleRoots.h"

#include <map>
#include <string>
#include <unordered_map>
#include <vector>

namespace norvale {

/// The folders of each rule, by the rule's id.
using RootsByRule = std::map<std::string, std::vector<ResolvedRoot>>;

/// Whose each folder is: one that a rule searches, or that holds one, is no item of another. Where two rules search the
/// same folder, the later one has it, and a folder that is named comes before one that a "*" stands for. Asks the disk:
/// for workers. Made anew for each scan, as it remembers where links lead.
class Claims {
public:
    Claims(const std::vector<CleanupRule>& rules, const RootsByRule& roots);

    /// Whether another rule searches what lies at the path, or a folder in it.
    bool isOfAnotherRule(const std::string& path, const std::string& rule);

private:
    std::string searchedFolder(const CleanupRule& rule, const std::string& root);
    std::string realLocation(const std::string& path);

    /// By where the folder really lies: two paths can lead to one place, as where "~/.cache" is a link to
    /// "~/Library/Caches".
    std::map<std::string, std::string> ruleOfFolder_;
    std::unordered_map<std::string, std::string> realFolders_;
};

} // namespace norvale

#pragma once

#include "CleanupScanResult.h"
#include "RuleRoots.h"

#include <map>
#include <string>
#include <vector>

namespace norvale {

/// The folders of each rule, by the rule's id.
using RootsByRule = std::map<std::string, std::vector<ResolvedRoot>>;

/// A folder that one rule searches, or that holds one, is no item of another. Where two rules search the same folder,
/// the later one has it, and a folder that is named comes before one that a "*" stands for. Asks the disk: for workers.
void applyClaims(std::vector<CleanupGroup>& groups, const RootsByRule& roots);

} // namespace norvale

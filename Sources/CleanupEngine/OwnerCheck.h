#pragma once

#include "RuleSet.h"

namespace norvale {

/// Whether an entry of a rule file names an owner in a form that the owner table understands.
bool isValidOwnerEntry(const OwnerEntry& entry);

} // namespace norvale

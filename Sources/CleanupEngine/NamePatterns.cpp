/*
 * Tests a name against shell-style patterns with fnmatch and stops at the first that fits; an
 * empty list matches nothing.
 */
#include "NamePatterns.h"

#include <algorithm>
#include <fnmatch.h>

namespace norvale {

bool matchesAny(const NamePatterns& patterns, const std::string& name, LetterCase letterCase) {
    const int flags = letterCase == LetterCase::isIgnored ? FNM_CASEFOLD : 0;
    return std::ranges::any_of(
        patterns, [&](const std::string& pattern) { return ::fnmatch(pattern.c_str(), name.c_str(), flags) == 0; });
}

} // namespace norvale

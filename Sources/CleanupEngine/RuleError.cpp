/*
 * Turns a rule error into one line of text that names the rule, the wrong value or both, depending
 * on the kind.
 */
#include "RuleError.h"

namespace norvale {

std::string RuleError::description() const {
    switch (kind) {
    case Kind::duplicateID: return "duplicate rule id: " + rule;
    case Kind::unknownCategory: return "rule " + rule + ": unknown category " + value;
    case Kind::noRoots: return "rule " + rule + ": no roots";
    case Kind::forbiddenRoot: return "rule " + rule + ": forbidden root " + value;
    case Kind::systemRuleMismatch: return "rule " + rule + ": system roots and rootHelper must go together";
    case Kind::badKeepLink: return "rule " + rule + ": bad keepLinks entry " + value;
    case Kind::badOwner: return "bad owners entry " + value;
    case Kind::missingFile: return "cleanup-rules.json not found in bundle";
    case Kind::unreadableFile: return "cleanup-rules.json could not be read: " + value;
    }
    // Reached only by a value outside the enum. As the switch has no default, compilers can warn
    // when a new kind has no text.
    return {};
}

} // namespace norvale

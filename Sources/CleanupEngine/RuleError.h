#pragma once

#include <string>

namespace norvale {

/// Why a rule file can't be used.
struct RuleError {
    enum class Kind {
        duplicateID,
        unknownCategory,
        noRoots,
        forbiddenRoot,
        systemRuleMismatch,
        badKeepLink,
        badOwner,
        missingFile,
        unreadableFile,
    };

    Kind kind = Kind::missingFile;
    std::string rule;  ///< its id, where a rule is to blame
    std::string value; ///< the category, root, link or owner that is wrong, or why the file can't be read

    /// The text for the log and the user.
    std::string description() const;

    bool operator==(const RuleError&) const = default;
};

} // namespace norvale

#pragma once

#include "RuleSet.h"

#include <optional>
#include <string>
#include <vector>

namespace norvale {

/// A folder that a rule searches. It needn't exist.
struct ResolvedRoot {
    std::string path;
    bool isPattern = false; ///< it stands for a root with a "*"

    bool operator==(const ResolvedRoot&) const = default;
};

/// Turns the roots of rules into folders of this disk.
struct RootResolver {
    std::string home;
    std::optional<std::string> tempBase; ///< stands for "/private/tmp"

    /// `skippedNames` are folders that a "*" doesn't stand for. `isReadable` is false for a rule that lacks access: no
    /// folder is listed for it.
    std::vector<ResolvedRoot> resolve(const CleanupRule& rule, bool isReadable, const NamePatterns& skippedNames) const;

private:
    std::vector<std::string> expandPattern(const std::string& root) const;
    bool isAccepted(const std::string& path, const std::string& root, const CleanupRule& rule,
                    const NamePatterns& skippedNames) const;
};

/// The folders directly inside a folder; links to folders are none.
std::vector<std::string> subdirectoryNames(const std::string& folder);

} // namespace norvale

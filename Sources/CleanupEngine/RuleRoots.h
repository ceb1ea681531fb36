#pragma once

#include "RuleSet.h"

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace norvale {

/// A folder that a rule searches. It needn't exist.
struct ResolvedRoot {
    std::string path;
    bool isPattern = false; ///< it stands for a root with a "*"

    bool operator==(const ResolvedRoot&) const = default;
};

/// Turns the roots of rules into folders of this disk. Made anew for each scan: a folder that several rules look into
/// is listed once.
class RootResolver {
public:
    /// `tempBase` stands for "/private/tmp".
    explicit RootResolver(std::string home, std::optional<std::string> tempBase = {});

    /// `skippedNames` are folders that a "*" doesn't stand for. `isReadable` is false for a rule that lacks access: no
    /// folder is listed for it.
    std::vector<ResolvedRoot> resolve(const CleanupRule& rule, bool isReadable, const NamePatterns& skippedNames);

private:
    std::vector<std::string> expandPattern(const std::string& root);
    bool isAccepted(const std::string& path, const std::string& root, const CleanupRule& rule,
                    const NamePatterns& skippedNames) const;
    const std::vector<std::string>& foldersIn(const std::string& folder);

    std::string home_;
    std::optional<std::string> tempBase_;
    std::unordered_map<std::string, std::vector<std::string>> listed_;
};

} // namespace norvale

#pragma once

#include <FileScanKit/FileFinder.h>

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_set>

namespace norvale {

/// Where searches for the user's own files look: not at hidden items, the user's Library, packages, databases, and
/// folders that tools fill.
class LargeFileRules final : public FindRules {
public:
    /// Takes the user's home folder, wherever the search begins.
    explicit LargeFileRules(const std::string& home);

    bool shouldDescend(std::string_view name, const std::string& path, std::uint32_t flags) const override;
    bool shouldInclude(std::string_view name, const std::string& path, std::uint32_t flags) const override;

    /// Full paths of folders that are never entered.
    const std::unordered_set<std::string>& excludedPaths() const { return excludedPaths_; }

private:
    std::unordered_set<std::string> excludedPaths_;
};

} // namespace norvale

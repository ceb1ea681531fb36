#pragma once

#include <LargeFilesKit/LargeFileRules.h>

namespace norvale {

/// Where the searches for copies and for similar photos look: where a search for large files does, but not at Windows
/// drives, Git working trees, the files of programs and mail.
class DuplicateRules final : public FindRules {
public:
    /// Takes the user's home folder, wherever the search begins.
    explicit DuplicateRules(const std::string& home) : base_(home) {}

    bool shouldDescend(std::string_view name, const std::string& path, std::uint32_t flags) const override;
    bool shouldInclude(std::string_view name, const std::string& path, std::uint32_t flags) const override;

private:
    LargeFileRules base_;
};

} // namespace norvale

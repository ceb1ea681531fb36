#pragma once

#include <DuplicatesKit/DuplicateRules.h>

namespace norvale {

/// Finds photos, and the videos and RAW files that may belong to them, where the search for copies looks.
class SimilarImageRules final : public FindRules {
public:
    /// Takes the user's home folder, wherever the search begins.
    explicit SimilarImageRules(const std::string& home) : base_(home) {}

    bool shouldDescend(std::string_view name, const std::string& path, std::uint32_t flags) const override;
    bool shouldInclude(std::string_view name, const std::string& path, std::uint32_t flags) const override;

    /// Whether a file is a photo by its name, not a companion of one.
    static bool isImage(std::string_view name);

private:
    DuplicateRules base_;
};

} // namespace norvale

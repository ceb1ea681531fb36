#pragma once

#include "SimilarImage.h"

#include <memory>
#include <optional>
#include <vector>

namespace norvale {

enum class SimilarGroupKind : std::uint8_t {
    samePhoto,    ///< the same frame, stored in several ways
    similarShots, ///< different shots that look alike
    documents,    ///< at least half of them are pages or screenshots
};

/// Pictures that look alike. Never changed: what a screen shows of it at each redraw is worked out once.
class SimilarImageGroup {
public:
    using Images = std::vector<std::shared_ptr<const SimilarImage>>;

    /// Takes at least one picture, in the order of their paths.
    SimilarImageGroup(SimilarGroupKind kind, Images images);

    SimilarGroupKind kind() const { return kind_; }
    const Images& images() const { return images_; }
    const std::string& id() const { return images_.front()->id(); }

    /// The one suggested for keeping: the largest, then that with the best faces, the sharpest, the one that takes most
    /// room.
    const SimilarImage& bestImage() const { return *images_[best_]; }
    /// All pictures that may go while the best one stays.
    Images allButBest() const;
    /// What removing all pictures but one frees at least.
    std::int64_t reclaimableBytes() const { return reclaimableBytes_; }

private:
    SimilarGroupKind kind_;
    Images images_;
    std::size_t best_ = 0;
    std::int64_t reclaimableBytes_ = 0;
};

using SimilarGroups = std::vector<std::shared_ptr<const SimilarImageGroup>>;

/// The groups without the files at these paths. Those with fewer than two pictures left are gone.
SimilarGroups removing(const SimilarGroups& groups, const PathSet& paths);

} // namespace norvale

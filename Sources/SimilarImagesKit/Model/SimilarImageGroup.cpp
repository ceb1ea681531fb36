/*
 * Ranks the pictures of a group and works out what can be freed, once, when the group is made.
 * Groups and pictures are shared and constant, so removing files builds new ones where something
 * changed and passes on the rest as they are.
 */
#include "SimilarImageGroup.h"

#include <algorithm>

namespace norvale {
namespace {

/// Whether a picture is clearly better than another one. Numbers that are none decide nothing.
bool isBetter(const SimilarImage& image, const SimilarImage& than, SimilarGroupKind kind) {
    const auto pixels = [](const SimilarImage& of) { return of.pixelWidth * of.pixelHeight; };
    if (pixels(image) != pixels(than)) return pixels(image) > pixels(than);
    // Faces and sharpness count only between different shots. For the other kinds the file size
    // decides next.
    if (kind == SimilarGroupKind::similarShots) {
        const float faces = image.faceQuality.value_or(0), otherFaces = than.faceQuality.value_or(0);
        if (faces != otherFaces) return faces > otherFaces;
        if (image.score != than.score) return image.score > than.score;
    }
    return image.file.logicalSize > than.file.logicalSize;
}

bool holdsAny(const SimilarImage& image, const PathSet& paths) {
    return paths.contains(image.file.path) ||
           std::ranges::any_of(image.copies, [&](const auto& copy) { return paths.contains(copy.path); });
}

} // namespace

SimilarImageGroup::SimilarImageGroup(SimilarGroupKind kind, Images images) : kind_(kind), images_(std::move(images)) {
    std::int64_t most = 0;
    for (std::size_t i = 0; i < images_.size(); ++i) {
        // Equal pictures aren't better, so the first of them stays the best.
        if (isBetter(*images_[i], *images_[best_], kind)) best_ = i;
        const auto bytes = images_[i]->freedBytes(true);
        reclaimableBytes_ += bytes;
        most = std::max(most, bytes);
    }
    // Assumes that the picture that frees most is the one that stays: 5, 3 and 2 MB give 5 MB, and
    // any other choice frees more.
    reclaimableBytes_ -= most;
}

SimilarImageGroup::Images SimilarImageGroup::allButBest() const {
    Images others;
    std::ranges::copy_if(images_, std::back_inserter(others),
                         [&](const auto& image) { return image != images_[best_] && image->file.isRemovable(); });
    return others;
}

SimilarGroups removing(const SimilarGroups& groups, const PathSet& paths) {
    if (paths.empty()) return groups;
    SimilarGroups result;
    for (const auto& group : groups) {
        if (std::ranges::none_of(group->images(), [&](const auto& image) { return holdsAny(*image, paths); })) {
            result.push_back(group);
            continue;
        }
        SimilarImageGroup::Images left;
        for (const auto& image : group->images())
            if (auto rest = image->removing(paths))
                left.push_back(std::make_shared<const SimilarImage>(std::move(*rest)));
        // The new group chooses its best picture and adds up its bytes afresh, as the former best
        // one may be gone.
        if (left.size() >= 2) result.push_back(std::make_shared<const SimilarImageGroup>(group->kind(), left));
    }
    return result;
}

} // namespace norvale

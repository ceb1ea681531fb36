/*
 * Handles all identical files of one picture as a single item: chooses the main one, and tells
 * which files may go, what that frees and what would be left. The order set by the constructor
 * also decides which copy moves up when the main file is gone.
 */
#include "SimilarImage.h"

#include <algorithm>
#include <tuple>

namespace norvale {

SimilarImage::SimilarImage(std::vector<SimilarImageFile> files, const ImageAnalysis& analysis) :
    pixelWidth(analysis.pixelWidth),
    pixelHeight(analysis.pixelHeight),
    isDocument(analysis.isDocument),
    digest(analysis.digest),
    score(analysis.score),
    faceQuality(analysis.faceQuality) {
    // False sorts before true, so files in Downloads come last. Among the others an unknown date
    // counts as the latest, and the path settles ties, which makes the choice repeatable.
    std::ranges::sort(files, {}, [](const SimilarImageFile& copy) {
        return std::tuple(copy.path.contains("/Downloads/"), copy.addedDate.value_or(mac::Date::max()), copy.path);
    });
    file = std::move(files.front());
    copies.assign(std::move_iterator(files.begin() + 1), std::move_iterator(files.end()));
    if (analysis.captureTime) captureDate = mac::dateFromUnix(*analysis.captureTime);
}

std::vector<SimilarImageFile> SimilarImage::removableFiles(bool includingCopies) const {
    std::vector<SimilarImageFile> files;
    if (file.isRemovable()) files.push_back(file);
    if (includingCopies) std::ranges::copy_if(copies, std::back_inserter(files), &SimilarImageFile::isRemovable);
    return files;
}

std::int64_t SimilarImage::freedBytes(bool includingCopies) const {
    if (copies.empty()) return file.isRemovable() ? file.freedAlone : 0; // asked of thousands at each click
    return SimilarImageFile::freedBytes(removableFiles(includingCopies));
}

std::optional<SimilarImage> SimilarImage::removing(const PathSet& paths) const {
    std::vector<SimilarImageFile> left;
    // The main file goes in first and so remains the main one if it is left.
    if (!paths.contains(file.path)) left.push_back(file);
    std::ranges::copy_if(copies, std::back_inserter(left),
                         [&](const auto& copy) { return !paths.contains(copy.path); });
    if (left.empty()) return {};
    // The digest, size and score stay right for any file that is left, since all have the same
    // content.
    SimilarImage result = *this;
    result.file = left.front();
    result.copies.assign(left.begin() + 1, left.end());
    return result;
}

} // namespace norvale

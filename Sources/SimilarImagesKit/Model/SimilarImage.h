#pragma once

#include "ImageAnalysis.h"
#include "SimilarImageFile.h"

#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

namespace norvale {

using PathSet = std::unordered_set<std::string>;

/// One picture, with all files that hold exactly it.
struct SimilarImage {
    std::uint32_t number = 0; ///< its place among all pictures of the search
    SimilarImageFile file;    ///< the main copy
    std::vector<SimilarImageFile> copies;
    std::int64_t pixelWidth = 0, pixelHeight = 0;
    std::optional<mac::Date> captureDate; ///< the camera's clock, read as UTC
    bool isDocument = false;
    Sha256Digest digest{};
    float score = 0;
    std::optional<float> faceQuality;

    SimilarImage() = default;
    /// The main copy is the one outside of Downloads that was added first. Takes at least one file.
    SimilarImage(std::vector<SimilarImageFile> files, const ImageAnalysis& analysis);

    /// The main file's path. Another one once that file is gone and a copy takes its place.
    const std::string& id() const { return file.path; }

    std::vector<SimilarImageFile> removableFiles(bool includingCopies) const;
    std::int64_t freedBytes(bool includingCopies) const;

    /// The picture without the files at these paths; nothing when none is left.
    std::optional<SimilarImage> removing(const PathSet& paths) const;
};

} // namespace norvale

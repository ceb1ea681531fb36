#pragma once

#include "ImageAnalysis.h"
#include "ImagePair.h"

#include <optional>
#include <span>
#include <vector>

/// Finds the photos that look alike among very many.
namespace norvale::ImageMatcher {

/// Compares every two photos: for workers. A photo keeps its 60 nearest pairs with later ones. Nothing when the task
/// was cancelled.
std::optional<std::vector<ImagePair>> match(std::span<const ImageAnalysis> photos);

/// The groups of a level, each with the numbers of its photos in ascending order. Every two photos of a group form a
/// pair of the level.
std::vector<std::vector<std::uint32_t>> groups(std::span<const ImagePair> pairs, SimilarityLevel level);

} // namespace norvale::ImageMatcher

#pragma once

#include "ImageAnalysis.h"

#include <array>
#include <cstddef>
#include <span>
#include <vector>

namespace norvale {

/// The prints of all photos, laid out so that many are compared at once.
class PrintMatrix {
public:
    /// How many photos are compared with the others in one go.
    static constexpr std::size_t blockSize = 512;
    static constexpr std::size_t rowsAtOnce = 6;
    using Block = std::vector<float>;
    /// How alike photos `row`, `row + 1`, … are to each photo of a block; 1 for equal prints.
    using Similarities = std::array<std::array<float, blockSize>, rowsAtOnce>;

    explicit PrintMatrix(std::span<const ImageAnalysis> photos);

    /// The photos from `start` on, as `compare` needs them.
    Block block(std::size_t start) const;
    /// What belongs to photos beyond the last one is 0.
    void compare(std::size_t row, const Block& block, Similarities& similarities) const;

private:
    std::size_t count_;
    std::vector<float> rows_;
};

} // namespace norvale

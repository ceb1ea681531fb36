#include "PrintMatrix.h"

#include <algorithm>
#include <cstring>

namespace norvale {
namespace {

using Lanes [[gnu::vector_size(32)]] = float;
constexpr std::size_t laneCount = 8, length = ImageAnalysis::printLength;
/// A block consists of panels: the first elements of 16 prints, then their second ones, and so on.
constexpr std::size_t panelWidth = 2 * laneCount;

/// The scalar products of 6 rows with the 16 prints of a panel. They fill the processor's registers.
#if !__has_feature(thread_sanitizer) // which isn't ready yet when the program chooses among the clones
[[gnu::target_clones("arch=x86-64-v3", "default")]]
#endif
void multiply(const float* rows, const float* panel, float* products) {
    constexpr std::size_t rowCount = PrintMatrix::rowsAtOnce;
    Lanes sums[rowCount][2] = {};
    for (std::size_t element = 0; element < length; ++element) {
        Lanes columns[2];
        std::memcpy(columns, panel + element * panelWidth, sizeof columns);
#pragma clang loop unroll(full)
        for (std::size_t row = 0; row < rowCount; ++row) {
            const Lanes value = Lanes{} + rows[row * length + element];
            sums[row][0] += value * columns[0];
            sums[row][1] += value * columns[1];
        }
    }
    for (std::size_t row = 0; row < rowCount; ++row)
        std::memcpy(products + row * PrintMatrix::blockSize, sums[row], sizeof sums[row]);
}

} // namespace

PrintMatrix::PrintMatrix(std::span<const ImageAnalysis> photos) :
    count_(photos.size()), rows_((photos.size() + rowsAtOnce) * length) {
    auto place = rows_.begin();
    for (const ImageAnalysis& photo : photos)
        place = std::ranges::transform(photo.print, place, [](auto element) { return float(element) / 32767; }).out;
}

PrintMatrix::Block PrintMatrix::block(std::size_t start) const {
    Block block(blockSize * length);
    for (std::size_t column = 0; column < std::min(blockSize, count_ - start); ++column) {
        const float* print = &rows_[(start + column) * length];
        float* place = &block[column / panelWidth * panelWidth * length + column % panelWidth];
        for (std::size_t element = 0; element < length; ++element)
            place[element * panelWidth] = print[element];
    }
    return block;
}

void PrintMatrix::compare(std::size_t row, const Block& block, Similarities& similarities) const {
    for (std::size_t column = 0; column < blockSize; column += panelWidth)
        multiply(&rows_[row * length], &block[column * length], &similarities[0][column]);
}

} // namespace norvale

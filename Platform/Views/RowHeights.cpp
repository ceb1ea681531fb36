/*
 * Keeps row heights in a binary indexed tree, so that changing a height, summing those above a row
 * and finding the row at a distance each take logarithmic time.
 */
#include "RowHeights.h"

#include <algorithm>
#include <bit>

namespace mac {

static std::size_t lowestBit(std::size_t i) { return i & (~i + 1); }

void RowHeights::reset(std::size_t count, double estimate) {
    heights_.assign(count, estimate);
    sums_.resize(count + 1);
    // Slot i sums the lowestBit(i) rows that end at row i - 1: slot 6 covers rows 4 and 5.
    for (std::size_t i = 1; i <= count; ++i)
        sums_[i] = estimate * static_cast<double>(lowestBit(i));
    total_ = estimate * static_cast<double>(count);
}

void RowHeights::setHeight(std::size_t row, double height) {
    double change = height - heights_[row];
    if (change == 0) return;
    heights_[row] = height;
    total_ += change;
    for (std::size_t i = row + 1; i < sums_.size(); i += lowestBit(i))
        sums_[i] += change;
}

double RowHeights::top(std::size_t row) const {
    double sum = 0;
    for (std::size_t i = row; i > 0; i -= lowestBit(i))
        sum += sums_[i];
    return sum;
}

std::size_t RowHeights::rowAt(double distance) const {
    std::size_t row = 0;
    // With 5 rows of 10 and distance 25, step 4 is too far (40), step 2 fits and leaves 5, step 1
    // fails (10): row 2.
    for (std::size_t step = std::bit_floor(heights_.size()); step > 0; step /= 2)
        if (row + step <= heights_.size() && sums_[row + step] <= distance) {
            row += step;
            distance -= sums_[row];
        }
    // Without rows the subtraction wraps round, and the result is 0.
    return std::min(row, heights_.size() - 1);
}

} // namespace mac

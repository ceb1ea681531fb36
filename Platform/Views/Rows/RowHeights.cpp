/*
 * Row positions come from a Fenwick tree, so a changed height and the top of a row each take a
 * logarithmic number of steps. Until some height differs from the estimate there are no arrays,
 * and multiplication does.
 */
#include "RowHeights.h"

#include <algorithm>
#include <bit>

namespace mac {

static std::size_t lowestBit(std::size_t i) { return i & (~i + 1); }

void RowHeights::reset(std::size_t count, double estimate) {
    count_ = count;
    estimate_ = estimate;
    total_ = estimate * static_cast<double>(count);
    heights_.clear();
    sums_.clear();
}

void RowHeights::keepEach() {
    heights_.assign(count_, estimate_);
    sums_.resize(count_ + 1);
    // Entry i covers the `lowestBit(i)` rows that end at row i - 1: entry 6 covers rows 4 and 5.
    for (std::size_t i = 1; i <= count_; ++i)
        sums_[i] = estimate_ * static_cast<double>(lowestBit(i));
}

void RowHeights::setHeight(std::size_t row, double height) {
    double change = height - this->height(row);
    if (change == 0) return;
    if (heights_.empty()) keepEach();
    heights_[row] = height;
    total_ += change;
    for (std::size_t i = row + 1; i < sums_.size(); i += lowestBit(i))
        sums_[i] += change;
}

double RowHeights::top(std::size_t row) const {
    if (heights_.empty()) return estimate_ * static_cast<double>(row);
    double sum = 0;
    for (std::size_t i = row; i > 0; i -= lowestBit(i))
        sum += sums_[i];
    return sum;
}

std::size_t RowHeights::rowAt(double distance) const {
    std::size_t row = 0;
    if (heights_.empty()) {
        if (distance <= 0 || estimate_ <= 0) return 0;
        return std::size_t(std::min(distance / estimate_, double(count_ - 1)));
    }
    // Skips blocks that end at or above the distance: with heights 10, 20 and 30, a distance of 30
    // passes two rows and gives row 2.
    for (std::size_t step = std::bit_floor(count_); step > 0; step /= 2)
        if (row + step <= count_ && sums_[row + step] <= distance) {
            row += step;
            distance -= sums_[row];
        }
    return std::min(row, count_ - 1);
}

} // namespace mac

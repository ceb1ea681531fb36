#pragma once

#include <cstddef>
#include <vector>

namespace mac {

/// Where rows lie below each other. Heights are estimates until a row was measured; changing one and finding a place
/// are quick however many rows there are.
class RowHeights {
public:
    /// Forgets what was measured.
    void reset(std::size_t count, double estimate);

    std::size_t count() const { return count_; }
    double height(std::size_t row) const { return heights_.empty() ? estimate_ : heights_[row]; }
    void setHeight(std::size_t row, double height);

    /// The top of a row; of `count()`, the end of them all.
    double top(std::size_t row) const;
    double total() const { return total_; }
    /// The row at a distance from the top; the last one for what lies below. There must be rows.
    std::size_t rowAt(double distance) const;

private:
    void keepEach();

    std::size_t count_ = 0;
    double estimate_ = 0, total_ = 0;
    /// Empty as long as all rows have the same height.
    std::vector<double> heights_;
    /// Partial sums, each over a power of two of rows.
    std::vector<double> sums_;
};

} // namespace mac

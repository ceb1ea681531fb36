/*
 * Works out the sort order after a click on a title and how column widths fill the visible room.
 * fitColumns compares the sum of the widths with that room and hands the difference to shrink or
 * grow, which change the widths in place. Differences of up to half a point are left alone.
 */
#include "TableColumns.h"

#include <algorithm>
#include <numeric>

namespace mac {

SortOrder sortedBy(const std::string& key, SortOrder before) {
    // Worked out before the erase below, which would remove the entry it looks at. With name
    // ascending in front, a click on name turns it to descending.
    SortKey first{key, before.empty() || before.front().key != key || !before.front().isAscending};
    std::erase_if(before, [&](const SortKey& other) { return other.key == key; });
    before.insert(before.begin(), first);
    return before;
}

static void shrink(const std::vector<TableColumn>& columns, std::vector<double>& widths, double excess) {
    double slack = 0;
    for (std::size_t i = 0; i < widths.size(); ++i)
        slack += std::max(0.0, widths[i] - columns[i].least());
    if (slack <= 0) return;
    // The cap of 1 keeps columns from being pushed below their least width. Widths 100 and 60 with
    // a least of 30 have a slack of 100, so an excess of 50 leaves 65 and 45.
    double share = std::min(excess / slack, 1.0);
    for (std::size_t i = 0; i < widths.size(); ++i)
        widths[i] -= std::max(0.0, widths[i] - columns[i].least()) * share;
}

static void grow(const std::vector<TableColumn>& columns, std::vector<double>& widths, double room) {
    // A column that reaches its limit leaves the rest to the others.
    for (std::size_t pass = 0; pass < widths.size() && room > 0.5; ++pass) {
        double growing = 0, taken = 0;
        auto mayGrow = [&](std::size_t i) { return columns[i].grows && widths[i] < columns[i].most(); };
        for (std::size_t i = 0; i < widths.size(); ++i)
            if (mayGrow(i)) growing += columns[i].idealWidth;
        if (growing <= 0) return;
        for (std::size_t i = 0; i < widths.size(); ++i) {
            if (!mayGrow(i)) continue;
            double next = std::min(widths[i] + room * columns[i].idealWidth / growing, columns[i].most());
            taken += next - widths[i];
            widths[i] = next;
        }
        room -= taken;
    }
}

std::vector<double> fitColumns(const std::vector<TableColumn>& columns, std::vector<double> widths, double visible) {
    double excess = std::accumulate(widths.begin(), widths.end(), 0.0) - visible;
    if (excess > 0.5) shrink(columns, widths, excess);
    if (excess < -0.5) grow(columns, widths, -excess);
    return widths;
}

} // namespace mac

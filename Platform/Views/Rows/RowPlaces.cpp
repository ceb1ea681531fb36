/*
 * Keeps a scrolled list steady while its rows change, with the rows laid out last as landmarks.
 * `keep` looks up where those rows are now, resets the heights to an estimate, puts back the
 * measured ones where they still hold, and moves the offset so that the first landmark found keeps
 * its distance from the upper edge. `show` reads the same heights and offset, so these must be up
 * to date before it is called.
 */
#include "RowPlaces.h"

#include <algorithm>
#include <ranges>
#include <unordered_map>

namespace mac {

std::optional<std::size_t> RowPlaces::find(const Rows& rows, Identity identity, std::size_t before) {
    if (before < rows.count && rows.identity(before) == identity) return before;
    for (std::size_t row = 0; row < rows.count; ++row)
        if (rows.identity(row) == identity) return row;
    return {};
}

std::vector<std::optional<std::size_t>> RowPlaces::placesNow(const Rows& rows) const {
    std::vector<std::optional<std::size_t>> places(seen.size());
    // All changes lie below them, or all above.
    const auto added = std::ptrdiff_t(rows.count) - std::ptrdiff_t(heights.count());
    // With 100 rows before and 103 now, `added` is 3: a row seen at 10 is looked for at 10, then
    // at 13. This needs `heights` to hold the old count still, so `keep` asks before it estimates.
    for (auto shift : {std::ptrdiff_t(0), added}) {
        auto isThere = [&](const Seen& row) {
            auto place = std::ptrdiff_t(row.row) + shift;
            return place >= 0 && std::size_t(place) < rows.count && rows.identity(std::size_t(place)) == row.identity;
        };
        if (!std::ranges::all_of(seen, isThere)) continue;
        std::ranges::transform(seen, places.begin(), [&](auto& row) { return row.row + std::size_t(shift); });
        return places;
    }
    // Changes in between, or another order: one pass over the rows, which ends early once all that
    // were seen are found.
    std::unordered_map<Identity, std::size_t> wanted;
    for (std::size_t i = 0; i < seen.size(); ++i)
        wanted.emplace(seen[i].identity, i);
    for (std::size_t row = 0; row < rows.count && !wanted.empty(); ++row)
        if (auto found = wanted.find(rows.identity(row)); found != wanted.end()) {
            places[found->second] = row;
            wanted.erase(found);
        }
    return places;
}

void RowPlaces::keep(const Rows& rows, double newWidth) {
    auto places = placesNow(rows);
    const bool hasSameWidth = std::exchange(width, newWidth) == newWidth;
    auto isUnmoved = [&](std::size_t i) { return places[i] == seen[i].row; };
    const bool hasSameHeight = !rows.height || rows.count == 0 || heights.height(0) == *rows.height;
    if (hasSameWidth && hasSameHeight && heights.count() == rows.count &&
        std::ranges::all_of(std::views::iota(std::size_t(0), places.size()), isUnmoved))
        return;

    estimate(rows);
    std::vector<std::size_t> found;
    std::optional<double> offset;
    for (std::size_t i = 0; i < places.size(); ++i) {
        if (!places[i]) continue;
        found.push_back(*places[i]);
        if (!rows.height && hasSameWidth) heights.setHeight(*places[i], seen[i].height);
        // A row whose top was at -10 and now lies at 240 asks for an offset of 250. Heights set
        // after this belong to rows further down, unless the order changed, and then the offset
        // isn't used.
        if (!offset) offset = heights.top(*places[i]) - seen[i].top;
    }
    // At the top it stays at the top; rows in another order were sorted.
    auto& at = scrolling->offset.y;
    if (at > 0 && offset && std::ranges::is_sorted(found)) at = *offset;
}

void RowPlaces::estimate(const Rows& rows) {
    double height = seen.empty() ? usualRowHeight : 0;
    for (auto& row : seen)
        height += row.height / double(seen.size());
    heights.reset(rows.count, rows.height.value_or(height));
}

void RowPlaces::show(const Target& wanted) {
    if (wanted.row >= heights.count()) return;
    const double top = heights.top(wanted.row), height = heights.height(wanted.row);
    const double x = scrolling->offset.x, room = scrolling->visible.height;
    if (wanted.isCentered) {
        scrolling->moveTo({x, top + (height - room) / 2});
        return;
    }
    // The lower edge goes first, so that a row higher than the room ends up showing its upper
    // edge.
    if (top + height > scrolling->offset.y + room) scrolling->moveTo({x, top + height - room});
    if (top < scrolling->offset.y) scrolling->moveTo({x, top});
}

} // namespace mac

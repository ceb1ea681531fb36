/*
 * Finds rows again by identity, trying the old place before searching them all.
 */
#include "RowMemory.h"

namespace mac {

std::optional<std::size_t> RowMemory::find(const Rows& rows, Identity identity, std::size_t before) {
    if (before < rows.count && rows.identity(before) == identity) return before;
    for (std::size_t row = 0; row < rows.count; ++row)
        if (rows.identity(row) == identity) return row;
    return {};
}

// Without a function to ask, every row is selectable.
bool isSelectable(const Rows& rows, std::size_t row) { return !rows.isSelectable || rows.isSelectable(row); }

} // namespace mac

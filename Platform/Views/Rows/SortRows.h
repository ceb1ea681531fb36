#pragma once

#include <algorithm>
#include <compare>
#include <functional>
#include <stdexcept>
#include <string_view>
#include <vector>

#include "TableColumns.h"

namespace mac {

/// What a column sorts by: its `sortKey`, and a value of the row that can be compared, a member or a function.
template <class Row>
struct SortValue {
    std::string_view key;
    std::function<std::partial_ordering(const Row&, const Row&)> compare;

    template <class Value>
    SortValue(std::string_view column, Value value) :
        key(column), compare([value](const Row& first, const Row& second) -> std::partial_ordering {
            return std::invoke(value, first) <=> std::invoke(value, second);
        }) {}
};

/// Sorts rows as the titles of their table say. Rows that are equal in all of it keep their places. Each `sortKey` of
/// the table needs its value here.
///
///     sortRows(rows, *session.sortOrder, {{"name", &FileRow::nameRank}, {"size", &FileRow::bytes}});
template <class Row>
void sortRows(std::vector<Row>& rows, const SortOrder& order, const std::vector<SortValue<Row>>& columns) {
    std::vector<std::pair<const SortValue<Row>*, bool>> steps;
    for (const SortKey& step : order) {
        auto column = std::ranges::find(columns, step.key, &SortValue<Row>::key);
        if (column == columns.end()) throw std::logic_error("nothing says how to sort by \"" + step.key + "\"");
        steps.emplace_back(&*column, step.isAscending);
    }
    std::ranges::stable_sort(rows, [&](const Row& first, const Row& second) {
        for (const auto& [column, isAscending] : steps) {
            const auto result = column->compare(first, second);
            if (result != 0) return isAscending ? result < 0 : result > 0;
        }
        return false;
    });
}

} // namespace mac

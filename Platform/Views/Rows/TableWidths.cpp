/*
 * Keeps the column widths that a table's header and rows share. The chosen widths come from
 * setColumns and resize; fitting adapts them to a room and keeps the result until the room or the
 * choice changes. Setting room_ to -1 marks that result as outdated.
 */
#include "TableWidths.h"

#include <algorithm>

namespace mac {

void TableWidths::setColumns(std::vector<TableColumn> columns) {
    if (columns == columns_) return;
    std::vector<double> chosen;
    for (std::size_t i = 0; i < columns.size(); ++i) {
        auto& column = columns[i];
        // With the same number of columns they are matched by position, so a new title keeps its
        // width; otherwise by title.
        auto before = columns_.size() == columns.size()
                          ? columns_.begin() + std::ptrdiff_t(i)
                          : std::ranges::find(columns_, column.title, &TableColumn::title);
        const bool isKnown = before != columns_.end() && before->hasWidthsOf(column);
        chosen.push_back(isKnown ? chosen_[std::size_t(before - columns_.begin())]
                                 : column.width.value_or(column.idealWidth));
    }
    if (columns.size() != columns_.size()) start_.clear();
    columns_ = std::move(columns);
    chosen_ = std::move(chosen);
    room_ = -1;
}

double TableWidths::least() const {
    double width = columns_.empty() ? 0 : gap * double(columns_.size() - 1);
    for (auto& column : columns_)
        width += column.least();
    return width;
}

const std::vector<double>& TableWidths::fitting(double room) {
    if (room == room_) return fitted_;
    room_ = room;
    double gaps = gap * (columns_.empty() ? 0 : double(columns_.size() - 1));
    return fitted_ = fitColumns(columns_, chosen_, room - gaps);
}

void TableWidths::resize(std::size_t column, double by) {
    // Starts from the widths on screen, which may differ from the chosen ones after fitting.
    if (start_.empty()) start_ = fitted_;
    if (column >= start_.size()) return;
    double wanted = std::clamp(start_[column] + by, columns_[column].least(), columns_[column].most());
    double change = wanted - start_[column];
    // Each move begins again from the start, so dragging back returns to the neighbours what they
    // gave.
    chosen_ = start_;
    chosen_[column] = wanted;
    // The next ones make room, or take it, as far as they can.
    for (auto next = column + 1; next < chosen_.size() && change != 0; ++next) {
        // With three columns of 100 and a least of 30, widening the first by 90 takes 70 from the
        // second and 20 from the third.
        double width = std::clamp(chosen_[next] - change, columns_[next].least(), columns_[next].most());
        change -= chosen_[next] - width;
        chosen_[next] = width;
    }
    // What the columns behind couldn't give is taken back from the dragged one.
    if (change > 0) chosen_[column] -= change;
    room_ = -1;
}

std::shared_ptr<TableWidths> tableWidths(Context& context, const std::vector<TableColumn>& columns) {
    auto widths = context.remember<TableWidths>();
    widths->setColumns(columns);
    return widths;
}

} // namespace mac

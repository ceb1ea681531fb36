/*
 * Lays out the cells of one table row side by side. The rows share one `TableWidths`, which turns
 * a row's width into the widths of its columns, so cells line up from row to row. Cells, columns
 * and widths are matched by index alone and must agree in number and order.
 */
#include "TableCells.h"

#include <algorithm>

#include "Describe.h"

namespace mac {
namespace {

struct Cells : Element {
    std::shared_ptr<TableWidths> widths;
    std::vector<TableColumn> columns;

    Cells(std::vector<std::unique_ptr<Element>> cells, std::shared_ptr<TableWidths> shared,
          std::vector<TableColumn> given) :
        Element(std::move(cells)), widths(std::move(shared)), columns(std::move(given)) {}

    Size sizeThatFits(const Proposal& proposal) override {
        double width = proposal.width.value_or(0), height = 0;
        auto& fitting = widths->fitting(width);
        for (std::size_t i = 0; i < children().size(); ++i)
            height = std::max(height, children()[i]->measure({fitting[i], proposal.height}).height);
        // The row takes the width it is offered, or 0 without an offer, and is as high as its
        // highest cell.
        return {width, height};
    }
    void arrange(Size size) override {
        auto& fitting = widths->fitting(size.width);
        double x = 0;
        for (std::size_t i = 0; i < children().size(); ++i) {
            auto inner = children()[i]->measure({fitting[i], size.height});
            double room = fitting[i] - inner.width;
            // In a column 100 wide, a cell of 60 is indented by 0, 20 or 40.
            double indent = columns[i].alignment == HorizontalAlignment::leading  ? 0
                            : columns[i].alignment == HorizontalAlignment::center ? room / 2
                                                                                  : room;
            children()[i]->place({x + indent, (size.height - inner.height) / 2, inner.width, inner.height});
            // Moves on by the column's width, not the cell's, so a narrow cell doesn't pull the
            // next ones along.
            x += fitting[i] + TableWidths::gap;
        }
    }
};

} // namespace

std::vector<std::unique_ptr<Element>> builtCells(Context& context, const std::vector<View>& views) {
    std::vector<std::unique_ptr<Element>> cells;
    for (std::size_t i = 0; i < views.size(); ++i) {
        auto cell = context.build(views[i], i);
        // A view that builds nothing still gets an empty element, or later cells would slip into
        // the wrong column.
        cells.push_back(cell ? std::move(cell) : std::make_unique<Element>());
    }
    return cells;
}

View tableCells(std::shared_ptr<TableWidths> widths, std::vector<TableColumn> columns, std::vector<View> cells) {
    return describe(
        [=](Context& context) { return std::make_unique<Cells>(builtCells(context, cells), widths, columns); });
}

} // namespace mac

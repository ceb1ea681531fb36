/*
 * Lays out the header and rows of a table on common column widths. TableWidths keeps the chosen
 * widths and fits them to the room at hand; Cells and Grips both ask it during layout, so they
 * agree for the same room. A drag on a grip calls resize, then asks the tree for a new layout, in
 * which the next fitting call computes the widths again. Titles with a sort key become buttons
 * that pass on the next sort order.
 */
#include "TableParts.h"

#include <algorithm>

#include "Describe.h"
#include "EnvironmentKeys.h"
#include "Rows.h"
#include "Shape.h"
#include "Stack.h"
#include "Symbol.h"
#include "Text.h"
#include "ViewTree.h"

namespace mac {

void TableWidths::setColumns(std::vector<TableColumn> columns) {
    // Equal columns keep the widths that the user dragged; others start again from their set or
    // ideal width.
    if (columns == columns_) return;
    columns_ = std::move(columns);
    chosen_.clear();
    fitted_.clear();
    start_.clear();
    for (auto& column : columns_)
        chosen_.push_back(column.width.value_or(column.idealWidth));
    // No real room is negative, so the next fitting call can't take the old result.
    room_ = -1;
}

// Each row asks on each layout, so the result is kept for the last room. The reference is to
// fitted_ and changes with the next fit.
const std::vector<double>& TableWidths::fitting(double room) {
    if (room == room_) return fitted_;
    room_ = room;
    // Three columns have two gaps. The test for none keeps the unsigned size() - 1 from wrapping
    // round.
    double gaps = gap * (columns_.empty() ? 0 : double(columns_.size() - 1));
    return fitted_ = fitColumns(columns_, chosen_, room - gaps);
}

// The distance counts from the start of the drag, not from the last step, so each step is worked
// out from start_. With widths 100, 80, 60 and least widths of 70 and 40 for the last two,
// dragging the first by 30 gives 130; the second yields 10 and the third 20, which makes 130, 70,
// 40.
void TableWidths::resize(std::size_t column, double by) {
    // The first step of a drag notes the widths as shown; they hold until the drag ends.
    if (start_.empty()) start_ = fitted_;
    if (column >= start_.size()) return;
    double wanted = std::clamp(start_[column] + by, columns_[column].least(), columns_[column].most());
    double change = wanted - start_[column];
    chosen_ = start_;
    chosen_[column] = wanted;
    // The next ones make room, or take it, as far as they can.
    for (auto next = column + 1; next < chosen_.size() && change != 0; ++next) {
        double width = std::clamp(chosen_[next] - change, columns_[next].least(), columns_[next].most());
        change -= chosen_[next] - width;
        chosen_[next] = width;
    }
    // What the next columns couldn't yield, the dragged one gives back: if the third stopped at 50
    // in the example above, 10 would remain and the first would get 120. A negative rest, from
    // narrowing, is left alone.
    if (change > 0) chosen_[column] -= change;
    room_ = -1;
}

namespace {

/// Where the edge behind a column can be taken hold of.
constexpr double gripWidth = 9;

// One row of cells, or the titles. Child i takes width i, so there may not be more children than
// columns.
struct Cells : Element {
    std::shared_ptr<TableWidths> widths;
    std::vector<TableColumn> columns;

    Cells(std::vector<std::unique_ptr<Element>> cells, std::shared_ptr<TableWidths> shared,
          std::vector<TableColumn> given) :
        Element(std::move(cells)), widths(std::move(shared)), columns(std::move(given)) {}

    Size sizeThatFits(const Proposal& proposal) override {
        // Takes all the width offered, or 0 if none is, and the height of its tallest cell.
        double width = proposal.width.value_or(0), height = 0;
        auto& fitting = widths->fitting(width);
        for (std::size_t i = 0; i < children().size(); ++i)
            height = std::max(height, children()[i]->measure({fitting[i], proposal.height}).height);
        return {width, height};
    }
    void arrange(Size size) override {
        auto& fitting = widths->fitting(size.width);
        double x = 0;
        for (std::size_t i = 0; i < children().size(); ++i) {
            auto inner = children()[i]->measure({fitting[i], size.height});
            double room = fitting[i] - inner.width;
            // A cell 40 wide in a column of 100 is indented by 0, 30 or 60 for leading, center and
            // trailing.
            double indent = columns[i].alignment == HorizontalAlignment::leading  ? 0
                            : columns[i].alignment == HorizontalAlignment::center ? room / 2
                                                                                  : room;
            children()[i]->place({x + indent, (size.height - inner.height) / 2, inner.width, inner.height});
            x += fitting[i] + TableWidths::gap;
        }
    }
};

// Lies over the titles with one child for each gap between columns, at the full height.
struct Grips : Element {
    std::shared_ptr<TableWidths> widths;
    Grips(std::vector<std::unique_ptr<Element>> grips, std::shared_ptr<TableWidths> shared) :
        Element(std::move(grips)), widths(std::move(shared)) {}
    void arrange(Size size) override {
        auto& fitting = widths->fitting(size.width);
        double x = 0;
        for (std::size_t i = 0; i < children().size(); ++i) {
            x += fitting[i] + TableWidths::gap;
            // Here x is where the next column starts, and the grip is centered on the gap before
            // it. With a column of 100 and a gap of 7, x is 107 and the grip goes from 99 to 108,
            // around 103.5.
            children()[i]->place({x - (TableWidths::gap + gripWidth) / 2, 0, gripWidth, size.height});
        }
    }
};

/// An empty cell keeps its place.
std::vector<std::unique_ptr<Element>> builtCells(Context& context, const std::vector<View>& views) {
    std::vector<std::unique_ptr<Element>> cells;
    for (std::size_t i = 0; i < views.size(); ++i) {
        // The index tells the cells of one row apart.
        auto cell = context.build(views[i], i);
        cells.push_back(cell ? std::move(cell) : std::make_unique<Element>());
    }
    return cells;
}

// Passes on the whole translation since the press, as resize expects. The widths are no view
// state, so resized must ask for the new layout. With a minimum distance of 0 the drag begins at
// the press.
View grip(const std::shared_ptr<TableWidths>& widths, std::size_t column, std::function<void()> resized) {
    return View(Color::clear)
        .contentShape(Rectangle())
        .onDrag({.changed =
                     [widths, column, resized](const DragValue& drag) {
                         widths->resize(column, drag.translation().x);
                         resized();
                     },
                 .ended = [widths](const DragValue&) { widths->endResizing(); },
                 .minimumDistance = 0})
        .cursor(Cursor::resizeLeftRight)
        .accessibilityHidden();
}

/// The edge is a line that shows only in the header.
View edge() { return Rectangle().fill(Color::tertiary.opacity(0.5)).frame({.width = 1, .height = 14}); }

struct ColumnTitle {
    TableColumn column;
    SortOrder order;
    std::function<void(SortOrder)> sort;

    View body(Context&) const {
        // Only the first key of the order marks its column; further keys don't show.
        bool isFirst = !column.sortKey.empty() && !order.empty() && order.front().key == column.sortKey;
        auto title = HStack({.spacing = 4},
                            {
                                Text(column.title).lineLimit(1),
                                isFirst ? View(Symbol(order.front().isAscending ? "chevron.up" : "chevron.down"))
                                              .font(Font::system(8, Weight::bold))
                                        : View(),
                            })
                         .font(Font::system(11, isFirst ? Weight::semibold : Weight::medium))
                         .foreground(isFirst ? Color::primary : Color::secondary)
                         .frame({.maxWidth = infinity,
                                 .maxHeight = infinity,
                                 .alignment = {column.alignment, VerticalAlignment::center}});
        if (column.sortKey.empty() || !sort) return title.accessibilityRole(Role::columnHeader);
        return Button(title.contentShape(Rectangle()),
                      [sort = sort, next = sortedBy(column.sortKey, order)] { sort(next); })
            .buttonStyle(PlainButtonStyle{})
            .accessibilityRole(Role::columnHeader)
            .accessibilityLabel(column.title)
            .accessibilityValue(!isFirst                    ? ""
                                : order.front().isAscending ? "ascending"
                                                            : "descending");
    }
};

} // namespace

View tableCells(std::shared_ptr<TableWidths> widths, std::vector<TableColumn> columns, std::vector<View> cells) {
    return describe(
        [=](Context& context) { return std::make_unique<Cells>(builtCells(context, cells), widths, columns); });
}

View tableHeader(std::shared_ptr<TableWidths> widths, std::vector<TableColumn> columns, SortOrder order,
                 std::function<void(SortOrder)> sort) {
    std::vector<View> titles;
    for (auto& column : columns)
        titles.push_back(ColumnTitle{column, order, sort});
    View grips = describe([=](Context& context) {
        // Held weakly, so a drag handler neither keeps the tree alive nor touches one that is
        // gone.
        auto resized = [tree = context.tree().weak_from_this()] {
            if (auto alive = tree.lock()) alive->layOutAgain();
        };
        std::vector<View> views;
        // No grip behind the last column. Adding to i, rather than subtracting from size(), also
        // holds for no columns.
        for (std::size_t i = 0; i + 1 < columns.size(); ++i)
            views.push_back(ZStack({edge(), grip(widths, i, resized)}));
        return std::make_unique<Grips>(builtCells(context, views), widths);
    });
    return describe([=](Context& context) {
        auto& style = context[env::rowStyle];
        // The grips go on before the padding, so they are laid out in the same width as the titles
        // and get the same fitted widths.
        auto header =
            tableCells(widths, columns, titles)
                .overlay(grips)
                .padding({.horizontal = style.inset + style.padding})
                .frame({.height = 26})
                .overlay(Rectangle().fill(Color::tertiary.opacity(0.5)).frame({.height = 1}), Alignment::bottom);
        return context.build(header);
    });
}

} // namespace mac

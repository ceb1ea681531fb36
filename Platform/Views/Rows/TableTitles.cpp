/*
 * Builds the header of a table: titles that sort when clicked, handles in the gaps that resize
 * columns, and a wrapper that shifts it all sideways. A click hands the next order to the binding;
 * a drag changes the shared TableWidths and then calls the callback from layOutAgain. Grips takes
 * its positions from those same widths, and Sideways reads the offset of the Scrolling it was
 * given, so neither keeps a position of its own.
 */
#include "TableTitles.h"

#include <algorithm>

#include "Canvas.h"
#include "Describe.h"
#include "LayOutAgain.h"
#include "Shape.h"
#include "Stack.h"
#include "Symbol.h"
#include "TableCells.h"
#include "Text.h"
#include "TitleButtonStyle.h"

namespace mac {
namespace {

/// Where the edge behind a column can be taken hold of.
constexpr double gripWidth = 9;

// Lays one handle over each gap. Child i belongs to the gap behind column i, so there must not be
// more children than columns.
struct Grips : Element {
    std::shared_ptr<TableWidths> widths;
    Grips(std::vector<std::unique_ptr<Element>> grips, std::shared_ptr<TableWidths> shared) :
        Element(std::move(grips)), widths(std::move(shared)) {}
    void arrange(Size size) override {
        auto& fitting = widths->fitting(size.width);
        double x = 0;
        for (std::size_t i = 0; i < children().size(); ++i) {
            x += fitting[i] + TableWidths::gap;
            // Centres the handle on the gap that ends at x. With a first column of 100 and a gap
            // of 12, x is 112 and the handle reaches from 101.5 to 110.5, around the middle at
            // 106.
            children()[i]->place({x - (TableWidths::gap + gripWidth) / 2, 0, gripWidth, size.height});
        }
    }
};

View grip(const std::shared_ptr<TableWidths>& widths, std::size_t column, std::function<void()> resized) {
    return View(Color::clear)
        .contentShape(Rectangle())
        .onDrag({.changed =
                     [widths, column, resized](const DragValue& drag) {
                         // Passes the whole distance since the drag began, not the last step,
                         // because resize counts from the widths at the start. The widths have to
                         // change before the callback runs.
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
        // Only the most important key gets the arrow and the stronger font; a column that sorts
        // second looks like an unsorted one.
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
        // Without a key or a binding a click could do nothing, so the title stays a plain header
        // instead of a button.
        if (column.sortKey.empty() || !sort) return title.accessibilityRole(Role::columnHeader);
        return Button(title.contentShape(Rectangle()),
                      [sort = sort, next = sortedBy(column.sortKey, order)] { sort(next); })
            .buttonStyle(TitleButtonStyle{{.horizontal = -5, .vertical = 3}})
            .accessibilityRole(Role::columnHeader)
            .accessibilityLabel(column.title)
            .accessibilityValue(!isFirst                    ? ""
                                : order.front().isAscending ? "ascending"
                                                            : "descending");
    }
};

/// Moves sideways with the rows below.
struct Sideways : Element {
    std::shared_ptr<Scrolling> scrolling;
    double leastWidth;

    Sideways(std::unique_ptr<Element> inner, std::shared_ptr<Scrolling> shared, double least) :
        Element(std::move(inner)), scrolling(std::move(shared)), leastWidth(least) {}

    Size sizeThatFits(const Proposal& proposal) override {
        // Takes the width it is offered, even one below leastWidth, since the rest can be scrolled
        // to.
        return {proposal.width.value_or(leastWidth), child()->measure(proposal).height};
    }
    void arrange(Size size) override {
        // In a room of 300 with a least width of 400 and an offset of 50, the child is 400 wide
        // and starts at -50.
        child()->place({-scrolling->offset.x, 0, std::max(size.width, leastWidth), size.height});
    }
    void paint(Canvas& canvas) const override {
        // The child can be wider than this element, so what sticks out at the sides has to be cut
        // off.
        canvas.clipped(ShapePath::rect(bounds()), [&] { paintChildren(canvas); });
    }
    bool letsThrough(Point point) const override { return bounds().contains(point); }
    bool clips() const override { return true; }
    void bringIntoView(const Rect& area) override {
        // Scrolls just far enough: in a width of 300, an area that ends at 340 moves the content
        // by 40. When it sticks out at both sides, the left edge wins.
        if (area.x < 0 || area.right() > bounds().width)
            scrolling->moveBy({area.x < 0 ? area.x : area.right() - bounds().width, 0});
    }
};

} // namespace

View tableTitles(const std::shared_ptr<TableWidths>& widths, const std::vector<TableColumn>& columns,
                 const std::optional<Binding<SortOrder>>& order, std::shared_ptr<Scrolling> scrolling, double margin) {
    std::function<void(SortOrder)> sort;
    // Stays empty when there is no binding, which ColumnTitle takes as a sign that the table can't
    // be sorted.
    if (order) sort = [order = *order](SortOrder next) { order.set(std::move(next)); };
    std::vector<View> titles;
    for (auto& column : columns)
        titles.push_back(View(ColumnTitle{column, order ? order->get() : SortOrder{}, sort}).help(column.help));
    // Captures copies, because the parameters are references and the description is used after
    // this function has returned.
    View grips = describe([=](Context& context) {
        std::vector<View> views;
        // The last column has no gap behind it and so no handle. Adding 1 to i, rather than taking
        // 1 from the size, keeps this right for no columns.
        for (std::size_t i = 0; i + 1 < columns.size(); ++i)
            views.push_back(ZStack({edge(), grip(widths, i, layOutAgain(context))}));
        return std::make_unique<Grips>(builtCells(context, views), widths);
    });
    // The handles go on before the margin, so that Grips measures from the left edge of the first
    // column and gets the width without margins.
    const View all = tableCells(widths, columns, titles).overlay(grips).padding({.horizontal = margin});
    return describe([=, leastWidth = widths->least() + 2 * margin](Context& context) {
        return std::make_unique<Sideways>(context.build(all), scrolling, leastWidth);
    });
}

} // namespace mac

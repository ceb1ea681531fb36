#include "TableParts.h"

#include <algorithm>

#include "Canvas.h"
#include "Describe.h"
#include "EnvironmentKeys.h"
#include "ScrollBar.h"
#include "Shape.h"
#include "Stack.h"
#include "Symbol.h"
#include "Text.h"
#include "TitleButtonStyle.h"
#include "ViewTree.h"

namespace mac {

void TableWidths::setColumns(std::vector<TableColumn> columns) {
    if (columns == columns_) return;
    std::vector<double> chosen;
    for (std::size_t i = 0; i < columns.size(); ++i) {
        auto& column = columns[i];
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
    if (change > 0) chosen_[column] -= change;
    room_ = -1;
}

namespace {

/// Where the edge behind a column can be taken hold of.
constexpr double gripWidth = 9;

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
        return {width, height};
    }
    void arrange(Size size) override {
        auto& fitting = widths->fitting(size.width);
        double x = 0;
        for (std::size_t i = 0; i < children().size(); ++i) {
            auto inner = children()[i]->measure({fitting[i], size.height});
            double room = fitting[i] - inner.width;
            double indent = columns[i].alignment == HorizontalAlignment::leading  ? 0
                            : columns[i].alignment == HorizontalAlignment::center ? room / 2
                                                                                  : room;
            children()[i]->place({x + indent, (size.height - inner.height) / 2, inner.width, inner.height});
            x += fitting[i] + TableWidths::gap;
        }
    }
};

struct Grips : Element {
    std::shared_ptr<TableWidths> widths;
    Grips(std::vector<std::unique_ptr<Element>> grips, std::shared_ptr<TableWidths> shared) :
        Element(std::move(grips)), widths(std::move(shared)) {}
    void arrange(Size size) override {
        auto& fitting = widths->fitting(size.width);
        double x = 0;
        for (std::size_t i = 0; i < children().size(); ++i) {
            x += fitting[i] + TableWidths::gap;
            children()[i]->place({x - (TableWidths::gap + gripWidth) / 2, 0, gripWidth, size.height});
        }
    }
};

/// An empty cell keeps its place.
std::vector<std::unique_ptr<Element>> builtCells(Context& context, const std::vector<View>& views) {
    std::vector<std::unique_ptr<Element>> cells;
    for (std::size_t i = 0; i < views.size(); ++i) {
        auto cell = context.build(views[i], i);
        cells.push_back(cell ? std::move(cell) : std::make_unique<Element>());
    }
    return cells;
}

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
        return {proposal.width.value_or(leastWidth), child()->measure(proposal).height};
    }
    void arrange(Size size) override {
        child()->place({-scrolling->offset.x, 0, std::max(size.width, leastWidth), size.height});
    }
    void paint(Canvas& canvas) const override {
        canvas.clipped(ShapePath::rect(bounds()), [&] { paintChildren(canvas); });
    }
    bool letsThrough(Point point) const override { return bounds().contains(point); }
    bool clips() const override { return true; }
    void bringIntoView(const Rect& area) override {
        if (area.x < 0 || area.right() > bounds().width)
            scrolling->moveBy({area.x < 0 ? area.x : area.right() - bounds().width, 0});
    }
};

View titlesOf(const std::shared_ptr<TableWidths>& widths, const std::vector<TableColumn>& columns,
              const std::optional<Binding<SortOrder>>& order) {
    std::function<void(SortOrder)> sort;
    if (order) sort = [order = *order](SortOrder next) { order.set(std::move(next)); };
    std::vector<View> titles;
    for (auto& column : columns)
        titles.push_back(View(ColumnTitle{column, order ? order->get() : SortOrder{}, sort}).help(column.help));
    View grips = describe([=](Context& context) {
        auto resized = [tree = context.tree().weak_from_this()] {
            if (auto alive = tree.lock()) alive->layOutAgain();
        };
        std::vector<View> views;
        for (std::size_t i = 0; i + 1 < columns.size(); ++i)
            views.push_back(ZStack({edge(), grip(widths, i, resized)}));
        return std::make_unique<Grips>(builtCells(context, views), widths);
    });
    return tableCells(widths, columns, titles).overlay(grips);
}

struct WholeTable {
    std::shared_ptr<TableWidths> widths;
    std::vector<TableColumn> columns;
    std::optional<Binding<SortOrder>> order;
    Rows rows;

    View body(Context& context) const {
        auto& style = context[env::rowStyle];
        const double margin = style.inset + style.padding, leastWidth = widths->least() + 2 * margin;
        auto scrolling = context.remember<Scrolling>();
        const View titles = titlesOf(widths, columns, order).padding({.horizontal = margin}).frame({.height = 26});
        const View header = describe(
            [=](Context& inner) { return std::make_unique<Sideways>(inner.build(titles), scrolling, leastWidth); });
        Rows below = rows;
        below.role = Role::table;
        below.leastWidth = leastWidth;
        below.scrolled = scrolling;
        return VStack(
            {.spacing = 0},
            {header.overlay(Rectangle().fill(Color::tertiary.opacity(0.5)).frame({.height = 1}), Alignment::bottom),
             rowArea(std::move(below))});
    }
};

} // namespace

View tableCells(std::shared_ptr<TableWidths> widths, std::vector<TableColumn> columns, std::vector<View> cells) {
    return describe(
        [=](Context& context) { return std::make_unique<Cells>(builtCells(context, cells), widths, columns); });
}

std::shared_ptr<TableWidths> tableWidths(Context& context, const std::vector<TableColumn>& columns) {
    auto widths = context.remember<TableWidths>();
    widths->setColumns(columns);
    return widths;
}

View tableSectionTitle(const std::string& title) {
    return Text(title).font(Font::system(11, Weight::semibold)).foreground(Color::secondary).lineLimit(1);
}

View table(std::shared_ptr<TableWidths> widths, std::vector<TableColumn> columns,
           std::optional<Binding<SortOrder>> order, Rows rows) {
    return WholeTable{std::move(widths), std::move(columns), std::move(order), std::move(rows)};
}

} // namespace mac

/*
 * Lays out cells in as many equal columns as fit and builds a cell only when its row comes near
 * the visible part. AdaptiveGrid hands its views to an AdaptiveGridElement, which flattens groups
 * into cells. sizeThatFits adds up row heights, guessing those of unseen cells; arrange then
 * builds and places the rows near the view and asks for another layout if a guess was wrong.
 * Measured heights live in SeenHeights, which the context remembers across new elements.
 */
#include "AdaptiveGrid.h"

#include <algorithm>
#include <cmath>

#include "Describe.h"
#include "GroupDescription.h"
#include "ViewTree.h"

namespace mac {

AdaptiveColumns::AdaptiveColumns(const AdaptiveGridOptions& options, double gridWidth) {
    double step = options.minimumColumnWidth + options.spacing;
    // n columns need n widths and n - 1 gaps, so adding one gap to the grid's width allows a plain
    // division. With a minimum of 100, a spacing of 10 and a grid of 350 this is 360 / 110, so 3
    // columns. There is at least one, however narrow the grid, and the divisor is never below 1.
    count = std::max(1, int((gridWidth + options.spacing) / std::max(step, 1.0)));
    width = std::min(options.maximumColumnWidth, (gridWidth - (count - 1) * options.spacing) / count);
    // What the maximum width leaves over is split between both sides. Continuing the example with
    // a maximum of 105: (350 - 315 - 20) / 2 = 7.5.
    leading = (gridWidth - count * width - (count - 1) * options.spacing) / 2;
}

namespace {

/// A cell, which is built when it comes into view.
struct Cell {
    View view;
    Context place;
    std::uint64_t number = 0;
    // Null until the cell is built. The element itself is owned by the grid's list of children.
    Element* element = nullptr;
};

/// How high the cells were that have been in view, so that nothing jumps when the grid is described anew.
struct SeenHeights {
    // The heights hold for this width only; arrange clears them when the columns get another one.
    double columnWidth = 0;
    /// 0 for cells that nobody has seen.
    std::vector<double> heights;
};

/// Keeps a cell's number while the others come and go.
struct CellElement : Element {
    std::size_t index;
    CellElement(std::unique_ptr<Element> content, std::size_t number) : Element(std::move(content)), index(number) {}
};

class AdaptiveGridElement final : public Element {
public:
    AdaptiveGridElement(AdaptiveGridOptions options, const std::vector<View>& views, Context& context) :
        options_(options), seen_(context.remember<SeenHeights>()), tree_(context.tree()) {
        Context place = context.forLater();
        for (std::size_t i = 0; i < views.size(); ++i)
            addCells(views[i], place, i);
        // Heights are kept by position. Cells that have been added at the end start with 0, as
        // unseen.
        seen_->heights.resize(cells_.size());
    }

    bool isNothing() const override { return cells_.empty(); }
    Size sizeThatFits(const Proposal& proposal) override {
        double width = proposal.width.value_or(options_.minimumColumnWidth);
        // An endless width can't be divided into columns, so the grid settles for one column of
        // the maximum width, and for 10,000 if that is endless too.
        if (width == infinity) width = std::min(options_.maximumColumnWidth, 10'000.0);
        AdaptiveColumns columns(options_, width);
        double height = 0;
        for (std::size_t first = 0; first < cells_.size(); first += std::size_t(columns.count))
            height += rowHeight(first, columns) + (first > 0 ? options_.spacing : 0);
        return {width, height};
    }
    void arrange(Size size) override {
        AdaptiveColumns columns(options_, size.width);
        if (seen_->columnWidth != columns.width) seen_->heights.assign(cells_.size(), 0);
        seen_->columnWidth = columns.width;

        auto [top, bottom] = visible();
        std::size_t builtBefore = children().size();
        bool hasChanged = false;
        double y = 0;
        for (std::size_t first = 0; first < cells_.size(); first += std::size_t(columns.count)) {
            double expected = rowHeight(first, columns), height = expected;
            // Two rows more on both sides, so that the Tab key finds its way on, also past a row without controls.
            const double beyond = 2 * (expected + options_.spacing);
            if (y + expected + beyond > top && y - beyond < bottom) height = placeRow(first, columns, y);
            // Rows that weren't placed keep their guess and can't count as changed. The small
            // tolerance keeps rounding from causing another pass.
            hasChanged |= std::abs(height - expected) > 0.01;
            y += height + options_.spacing;
        }
        // Cells are appended in the order in which they were built, which after scrolling up isn't
        // the order of the grid.
        if (children().size() > builtBefore) putInOrder();
        if (!hasChanged) return;
        // The height reported by sizeThatFits rested on a wrong guess. In the next pass the built
        // cells are measured themselves, so their rows agree.
        invalidateLayout();
        tree_.layOutAgain();
    }

private:
    // A view without a description adds no cell, so it leaves no gap in the grid.
    void addCells(const View& view, const Context& place, std::uint64_t number) {
        auto* description = view.description();
        if (auto* group = dynamic_cast<const GroupDescription*>(description)) {
            // Numbers inside a group may repeat those outside, so each group gets a place of its
            // own.
            Context inside = place.identifiedBy(number);
            group->forEach([&](const View& each, std::uint64_t id) { addCells(each, inside, id); });
        } else if (description && description->isGroup()) {
            // What is in it shows only when it is built.
            std::vector<std::unique_ptr<Element>> elements;
            Context(place).buildInto(view, number, elements);
            for (auto& element : elements) {
                // This cell's element is set right away by keep, so built never uses the view
                // stored with it.
                cells_.push_back({view, place});
                keep(std::move(element), cells_.size() - 1);
            }
        } else if (description) {
            cells_.push_back({view, place, number});
        }
    }

    Element& built(std::size_t index) {
        Cell& cell = cells_[index];
        if (!cell.element) keep(cell.place.build(cell.view, cell.number), index);
        return *cell.element;
    }
    void keep(std::unique_ptr<Element> content, std::size_t index) {
        // The pointer is taken before ownership moves to the children. It stays valid in
        // putInOrder, which moves the owners but not the elements.
        auto element = std::make_unique<CellElement>(std::move(content), index);
        cells_[index].element = element.get();
        add(std::move(element));
    }
    void putInOrder() {
        auto cells = replaceChildren({});
        // The cast relies on every child being a CellElement; keep is the one place that adds
        // children.
        std::ranges::sort(cells, {}, [](auto& cell) { return static_cast<CellElement&>(*cell).index; });
        replaceChildren(std::move(cells));
    }

    double cellHeight(std::size_t index, double columnWidth) {
        if (cells_[index].element) return cells_[index].element->measure({columnWidth, std::nullopt}).height;
        // A remembered height counts only for exactly the same column width.
        double seen = seen_->columnWidth == columnWidth ? seen_->heights[index] : 0;
        // The others are taken to be like the first.
        return seen > 0 ? seen : built(0).measure({columnWidth, std::nullopt}).height;
    }
    double rowHeight(std::size_t first, const AdaptiveColumns& columns) {
        double height = 0;
        // The last row may be shorter than the others, hence the limit at the number of cells.
        for (std::size_t i = first; i < std::min(cells_.size(), first + std::size_t(columns.count)); ++i)
            height = std::max(height, cellHeight(i, columns.width));
        return height;
    }
    // Builds the row's cells where needed, centers each in its column and aligns them at the top:
    // a cell of 90 in a column of 110 starts 10 further in. Returns the height of the tallest.
    double placeRow(std::size_t first, const AdaptiveColumns& columns, double top) {
        double height = 0, left = columns.leading;
        for (std::size_t i = first; i < std::min(cells_.size(), first + std::size_t(columns.count)); ++i) {
            Size size = built(i).measure({columns.width, std::nullopt});
            built(i).place({left + (columns.width - size.width) / 2, top, size.width, size.height});
            seen_->heights[i] = size.height;
            height = std::max(height, size.height);
            left += columns.width + options_.spacing;
        }
        return height;
    }

    /// From where to where the grid can be seen, in its own coordinates.
    std::pair<double, double> visible() const {
        double top = -infinity, bottom = infinity, start = 0;
        // Walks up to the root and adds up the grid's offset; each ancestor that clips, and the
        // root itself, narrows the range. In a clipping parent 400 high, a grid moved up by 1000
        // has start = -1000 and is seen from 1000 to 1400. Without a parent the range stays
        // endless and all rows are built.
        for (const Element* inner = this; auto* outer = inner->parent(); inner = outer) {
            start += outer->fromChild(*inner, {}).y;
            if (!outer->clips() && outer->parent()) continue;
            top = std::max(top, -start);
            bottom = std::min(bottom, outer->frame().height - start);
        }
        return {top, bottom};
    }

    AdaptiveGridOptions options_;
    std::vector<Cell> cells_;
    std::shared_ptr<SeenHeights> seen_;
    ViewTree& tree_;
};

} // namespace

// The lambda keeps its own copy of the views, since a new element can be made from it each time
// the grid is described.
AdaptiveGrid::AdaptiveGrid(AdaptiveGridOptions options, Children cells) :
    View(describe([options, cells = cells.views()](Context& context) {
        return std::make_unique<AdaptiveGridElement>(options, cells, context);
    })) {}

} // namespace mac

/*
 * Lays cells out in rows of equally wide columns, as many as fit. `AdaptiveColumns` works out the
 * columns; measuring and placing then run the same `layOut`, so they agree for the same width.
 */
#include "AdaptiveGrid.h"

#include "Describe.h"

namespace mac {

AdaptiveColumns::AdaptiveColumns(const AdaptiveGridOptions& options, double gridWidth) {
    double step = options.minimumColumnWidth + options.spacing;
    // The last column has no spacing behind it, so one is added to the width: 320 with a minimum
    // of 100 and spacing 10 gives 330 / 110 = 3. A grid narrower than the minimum still has one
    // column, which shrinks to fit.
    count = std::max(1, int((gridWidth + options.spacing) / std::max(step, 1.0)));
    width = std::min(options.maximumColumnWidth, (gridWidth - (count - 1) * options.spacing) / count);
    // Halves what is left over when the maximum width holds the columns back.
    leading = (gridWidth - count * width - (count - 1) * options.spacing) / 2;
}

namespace {

class AdaptiveGridElement final : public Element {
public:
    AdaptiveGridElement(AdaptiveGridOptions options, std::vector<std::unique_ptr<Element>> cells) :
        Element(std::move(cells)), options_(options) {}

    Size sizeThatFits(const Proposal& proposal) override {
        double width = proposal.width.value_or(options_.minimumColumnWidth);
        // An infinite width would give a column count that no `int` can hold.
        if (width == infinity) width = std::min(options_.maximumColumnWidth, 10'000.0);
        return {width, layOut(width, [](Element&, Rect) {})};
    }
    void arrange(Size size) override {
        layOut(size.width, [](Element& cell, Rect frame) { cell.place(frame); });
    }

private:
    /// Answers the height of all rows.
    template <class Place>
    double layOut(double width, Place place) {
        AdaptiveColumns columns(options_, width);
        double top = 0, rowHeight = 0;
        int column = 0;
        for (auto& cell : children()) {
            // A row is closed only when another cell follows, so no spacing is added below the
            // last one.
            if (column == columns.count) {
                top += rowHeight + options_.spacing;
                column = 0;
                rowHeight = 0;
            }
            Size size = cell->measure({columns.width, std::nullopt});
            double left = columns.leading + column * (columns.width + options_.spacing);
            // Narrower cells are centred in their column; all cells of a row share its top.
            place(*cell, {left + (columns.width - size.width) / 2, top, size.width, size.height});
            rowHeight = std::max(rowHeight, size.height);
            ++column;
        }
        return top + rowHeight;
    }

    AdaptiveGridOptions options_;
};

} // namespace

AdaptiveGrid::AdaptiveGrid(AdaptiveGridOptions options, Children cells) :
    View(describe([options, cells = cells.views()](Context& context) {
        return std::make_unique<AdaptiveGridElement>(options, context.buildAll(cells));
    })) {}

} // namespace mac

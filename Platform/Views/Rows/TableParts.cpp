/*
 * Puts a table together from column titles and the rows beneath them. The function table stores
 * its arguments in a WholeTable, whose body completes a copy of the rows and stacks the titles
 * above them. Both halves get the same Scrolling and the same side margin, so that titles and
 * cells can move sideways together.
 */
#include "TableParts.h"

#include "Shape.h"
#include "Stack.h"
#include "TableTitles.h"
#include "Text.h"

namespace mac {
namespace {

struct WholeTable {
    std::shared_ptr<TableWidths> widths;
    std::vector<TableColumn> columns;
    std::optional<Binding<SortOrder>> order;
    Rows rows;

    View body(Context& context) const {
        auto& style = context[env::rowStyle];
        const double margin = style.inset + style.padding;
        Rows below = rows;
        below.role = rows.open ? Role::outline : Role::table;
        // Counts the margin at both sides, as tableTitles does for its own least width; if the two
        // differed, titles and rows would scroll over different widths.
        below.leastWidth = widths->least() + 2 * margin;
        below.scrolled = context.remember<Scrolling>();
        const View line = Rectangle().fill(Color::tertiary.opacity(0.5)).frame({.height = 1});
        return VStack({.spacing = 0}, {
                                          tableTitles(widths, columns, order, below.scrolled, margin)
                                              .frame({.height = tableHead})
                                              .overlay(line, Alignment::bottom),
                                          rowArea(below),
                                      });
    }
};

} // namespace

View tableSectionTitle(const std::string& title) {
    return Text(title).font(Font::system(11, Weight::semibold)).foreground(Color::secondary).lineLimit(1);
}

View table(std::shared_ptr<TableWidths> widths, std::vector<TableColumn> columns,
           std::optional<Binding<SortOrder>> order, Rows rows) {
    return WholeTable{std::move(widths), std::move(columns), std::move(order), std::move(rows)};
}

} // namespace mac

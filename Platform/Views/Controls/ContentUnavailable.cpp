/*
 * Shows a centred message where content is absent, and adapts it to the height available. A
 * geometry reader passes the room's size to a function that composes symbol, texts and buttons, so
 * the layout follows the actual space.
 */
#include "ContentUnavailable.h"

#include "Context.h"
#include "GeometryReader.h"
#include "Stack.h"
#include "Symbol.h"
#include "TableParts.h"
#include "Text.h"

namespace mac {

static View placeholder(const std::string& title, const std::string& symbol, const std::string& description,
                        const View& buttons, double height) {
    constexpr double textWidth = 380, leastWithSymbol = 170;
    // It may lie over a table, whose titles stay free.
    const bool isLow = height < leastWithSymbol;
    // Below a height of 170 the symbol is dropped and the top padding becomes the height of the
    // table's head. At 169 only the texts and buttons remain; at 170 the symbol is back, with 20
    // on all sides.
    return VStack{
        {.spacing = 14},
        when(!isLow,
             [&] { return Symbol(symbol).font(Font::system(40)).foreground(Color::secondary).accessibilityHidden(); }),
        VStack{
            {.spacing = 5},
            Text(title).font(Font::system(17, Weight::bold)),
            when(!description.empty(), [&] { return Text(description).foreground(Color::secondary); }),
        }
            .accessibility({.bringsNews = true}),
        buttons,
    }
        .multilineAlignment(HorizontalAlignment::center)
        .frame({.maxWidth = textWidth})
        .padding(isLow ? Padding{.horizontal = 20, .top = tableHead} : Padding{20})
        .frame({.maxWidth = infinity, .maxHeight = infinity});
}

// The texts and buttons are captured by copy, because the reader calls this after the constructor
// has returned.
ContentUnavailable::ContentUnavailable(std::string title, std::string symbol, std::string description, View buttons) :
    View(GeometryReader([=](Size room) { return placeholder(title, symbol, description, buttons, room.height); })) {}

ContentUnavailable ContentUnavailable::search(const std::string& text) {
    return {text.empty() ? "No Results" : "No Results for “" + text + "”", "magnifyingglass",
            "Check the spelling or try a new search."};
}

} // namespace mac

#include "ContentUnavailable.h"

#include "Context.h"
#include "Stack.h"
#include "Symbol.h"
#include "Text.h"

namespace mac {

static View placeholder(const std::string& title, const std::string& symbol, const std::string& description,
                        const View& buttons) {
    constexpr double textWidth = 380;
    return VStack{
        {.spacing = 14},
        Symbol(symbol).font(Font::system(40)).foreground(Color::secondary).accessibilityHidden(),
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
        .padding(20)
        .frame({.maxWidth = infinity, .maxHeight = infinity});
}

ContentUnavailable::ContentUnavailable(std::string title, std::string symbol, std::string description, View buttons) :
    View(placeholder(title, symbol, description, buttons)) {}

ContentUnavailable ContentUnavailable::search(const std::string& text) {
    return {text.empty() ? "No Results" : "No Results for “" + text + "”", "magnifyingglass",
            "Check the spelling or try a new search."};
}

} // namespace mac

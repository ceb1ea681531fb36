/*
 * Builds the cells that tables of files share and the rows of the list that filters them. What
 * matters less than a name is drawn in the secondary colour.
 */
#include "FileCells.h"

#include "FileActions.h"
#include "Theme.h"
#include "ThemeFont.h"

namespace norvale {

// The name is cut in the middle, so its beginning and its extension stay readable.
View FileCells::name(const std::optional<std::string>& typeIdentifier, const std::string& name, View mark) {
    return HStack{
        {.spacing = 8},
        FileActions::typeIcon(typeIdentifier).frame(18, 18),
        Text(name).lineLimit(1).truncation(Truncation::middle),
        mark,
    };
}

View FileCells::secondary(const std::string& text) {
    return Text(text.empty() ? "–" : text).lineLimit(1).foreground(Theme::textSecondary);
}

static View symbol(const std::string& name, const std::string& why) {
    return View(Symbol(name)).font(Font::caption).foreground(Theme::textSecondary).help(why);
}

// The width is that of the box in `ModuleCheckbox`, so names line up whether a row has a lock or a
// box.
View FileCells::lock(const std::string& why) { return symbol("lock.fill", why).frame({.width = 16}); }

View FileCells::sharedStorage(const std::string& why) { return symbol("link", why); }

// The amount keeps its full width, so a narrow list shortens the title. In here `symbol` is the
// parameter, which hides the function of that name above.
View FileCells::filter(const std::string& title, std::string_view symbol, const std::string& amount) {
    return HStack{
        {.spacing = 0},
        View(Label(title, std::string(symbol))).lineLimit(1),
        Spacer(6),
        Text(amount).monospacedDigits().foreground(Theme::textSecondary).fixedSize(),
    };
}

View FileCells::filterHeader(const std::string& title) {
    return Text(title).font(ThemeFont::caption).foreground(Theme::textSecondary).padding({.top = 10});
}

} // namespace norvale

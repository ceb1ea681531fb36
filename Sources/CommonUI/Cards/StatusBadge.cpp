/*
 * Draws a small capsule with a symbol and a short text. look() maps the kind to a symbol, a colour
 * and a fill, and body() gives symbol and text that same colour.
 */
#include "StatusBadge.h"

#include "ThemeFont.h"

namespace norvale {

namespace {

struct Look {
    const char* symbol;
    Color color, fill;
};

Look look(StatusBadge::Kind kind) {
    switch (kind) {
    case StatusBadge::Kind::caution: return {"exclamationmark.triangle", Theme::caution, Theme::cautionFill};
    case StatusBadge::Kind::critical: return {"exclamationmark.octagon", Theme::critical, Theme::criticalFill};
    case StatusBadge::Kind::done: break;
    }
    return {"checkmark", Theme::success, Theme::successFill};
}

} // namespace

View StatusBadge::body(Context&) const {
    auto [symbol, color, fill] = look(kind);
    // One line at its own size: a tight row can't squeeze or wrap the badge, so a longer text
    // makes it wider.
    return HStack{
        {.spacing = 4},
        Symbol(symbol).font(Font::system(9, Weight::bold)),
        Text(text).font(ThemeFont::smallLabel).lineLimit(1),
    }
        .foreground(color)
        .padding({.horizontal = 8})
        .frame({.height = 18})
        .background(Capsule().fill(fill))
        .fixedSize();
}

} // namespace norvale

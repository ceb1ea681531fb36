/*
 * Arranges cards in a grid of columns, and dresses a card's content in padding, glass, a shadow
 * and a border. The border depends on selection, which the caller passes in, and on hover, which
 * the card keeps in its context's state.
 */
#include "ModuleCard.h"

namespace norvale {

View ModuleCardGrid::body(Context&) const {
    return AdaptiveGrid({minimumColumnWidth, maximumColumnWidth, 16}, content);
}

View ModuleCard::body(View content, Context& context) const {
    constexpr double padding = 16;
    auto isHovered = context.state(false);
    Color accent = context[modulePalette].start;
    bool isDark = context[env::colorScheme] == ColorScheme::dark;

    constexpr double cornerRadius = 14;
    RoundedRectangle shape(cornerRadius);
    // Selection wins over hover, so a selected card's border stays the same under the pointer.
    View border = isSelected  ? shape.strokeBorder(accent, 2.5)
                  : isHovered ? shape.strokeBorder(accent.opacity(0.55), 1.5)
                              : shape.strokeBorder(Theme::glassEdge);
    Frame frame{.maxWidth = infinity, .alignment = Alignment::topLeading};
    // This frame sits inside the padding: a card of 100 points needs 68 here, and one below 32
    // asks for 0 instead of a negative height.
    if (minHeight) frame.minHeight = std::max(0.0, *minHeight - 2 * padding);
    return content.frame(frame)
        .padding(padding)
        .background(
            ZStack({shadowAround(cornerRadius, Color::black.opacity(isDark ? 0.35 : 0.08), 14, 0, 10), glass(shape)}))
        .overlay(border.hitTesting(false))
        .contentShape(shape)
        .onHover([=](bool isInside) { isHovered.set(isInside); })
        .animation(Animation::easeOut(0.15), isHovered.get());
}

} // namespace norvale

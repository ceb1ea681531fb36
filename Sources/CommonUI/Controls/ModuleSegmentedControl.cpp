/*
 * Draws a row of titles in a glass capsule, with a gradient pill behind the selected one.
 * SegmentRow makes one SegmentButton per title and hands each the same row identity. A click
 * passes the index to select, and the pill moves once the owner passes in a new selection.
 */
#include "ModuleSegmentedControl.h"

#include "GlassPane.h"
#include "ModuleFocusRing.h"

namespace norvale {

namespace {

struct SegmentButton {
    std::string title;
    bool isSelected;
    // An address used as an identity; nothing here reads through it.
    const void* row;
    std::function<void()> action;

    View body(Context& context) const {
        const ModulePalette& palette = context[modulePalette];
        auto isHovered = context.state(false);
        // Selection outranks hover, because the selected title sits on the gradient and needs the
        // dark ink.
        Color color = isSelected ? Theme::deepInk : isHovered ? Theme::textPrimary : Theme::textSecondary;
        View label = Text(title)
                         .font(Font::system(12, Weight::semibold))
                         .lineLimit(1)
                         .foreground(color)
                         .padding({.horizontal = 12})
                         .frame({.height = 22})
                         .background(when(isSelected,
                                          [&] {
                                              // The pill exists behind the selected segment alone.
                                              // As the segments of a row share the name and the
                                              // row identity, it can slide from the old segment to
                                              // the new one.
                                              return Capsule()
                                                  .fill(palette.gradient())
                                                  .shadow(palette.end.opacity(0.45), 6, 0, 2)
                                                  .matchedGeometry("selection", row);
                                          }))
                         .contentShape(Capsule())
                         .modifier(ModuleFocusRing{Capsule()});
        return View(Button(label, action))
            .buttonStyle(PlainButtonStyle{})
            .onHover([=](bool isInside) { isHovered.set(isInside); })
            .accessibilitySelected(isSelected);
    }
};

} // namespace

View SegmentRow::body(Context& context) const {
    // The context keeps this byte between redraws, so its address stays the same for this row and
    // differs from that of another. Without that, the pills of two controls could be matched with
    // each other.
    const void* row = context.remember<char>().get();
    std::vector<View> segments;
    for (size_t index = 0; index < titles.size(); ++index)
        segments.push_back(
            SegmentButton{titles[index], selected == index, row, [select = select, index] { select(index); }});
    // The number of titles stands for no selection: with three titles that is 3, which differs
    // from the indexes 0 to 2, so clearing the selection is animated too.
    return HStack({.spacing = 2}, std::move(segments))
        .padding(3)
        .background(glassPane(Capsule()))
        .fixedSize()
        .animation(Animation::spring(0.3, 0.8), selected.value_or(titles.size()));
}

} // namespace norvale

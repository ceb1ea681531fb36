/*
 * Lays out the bar at the top of a window: three round buttons, then the main menu or a title,
 * over an optional background. The buttons share one hover state, and clicks go to the functions
 * that the bar was given. Whether the window is active dims the title and the buttons.
 */
#include "TitleBarView.h"

#include <Views/Views.h>

#include "Application.h"

namespace mac {
namespace {

struct WindowButton {
    Color color;
    std::string glyph, name;
    std::function<void()> action;
    bool showsGlyph, isEnabled;

    View body(Context& context) const {
        constexpr Color resting{RGBA{0, 0, 0, 0.16f}, RGBA{1, 1, 1, 0.2f}};
        // An enabled button has its color in an active window, or in an inactive one while the
        // pointer is over the group. A disabled one stays gray and shows no glyph.
        bool isLit = isEnabled && (context[env::isWindowActive] || showsGlyph);
        View mark = Symbol(glyph).font(Font::system(7, Weight::black)).foreground(Color::black.opacity(0.55));
        View face = Circle()
                        .fill(isLit ? color : resting)
                        .overlay(Circle().strokeBorder(Color::black.opacity(isLit ? 0.12 : 0), 0.5))
                        .overlay(showsGlyph && isEnabled ? mark : View())
                        .frame(12, 12);
        return Button(face, action).buttonStyle(PlainButtonStyle{}).disabled(!isEnabled).accessibilityLabel(name);
    }
};

/// Together, as the pointer over one of them shows what each of them does.
struct WindowButtons {
    TitleBarView bar;

    View body(Context& context) const {
        // Lives in the group, not in the single button, so that all three glyphs appear together.
        auto isHovered = context.state(false);
        constexpr Color red{RGBA{1.0f, 0.373f, 0.341f, 1}}, yellow{RGBA{0.996f, 0.737f, 0.18f, 1}},
            green{RGBA{0.157f, 0.784f, 0.251f, 1}};
        return HStack{
            {.spacing = 8},
            WindowButton{red, "xmark", "close button", bar.close, isHovered, true},
            WindowButton{yellow, "minus", "minimize button", bar.minimize, isHovered, bar.canMinimize},
            WindowButton{green, "plus", "zoom button", bar.zoom, isHovered, bar.isResizable},
        }
            .contentShape(Rectangle())
            .onHover([=](bool isInside) { isHovered = isInside; })
            .focusable(false);
    }
};

} // namespace

View TitleBarView::body(Context& context) const {
    constexpr Color line{RGBA{0, 0, 0, 0.1f}, RGBA{0, 0, 0, 0.5f}};
    constexpr Color surface{RGBA{0.953f, 0.953f, 0.957f, 1}, RGBA{0.196f, 0.196f, 0.208f, 1}};
    // The buttons end at 13 + 3 × 12 + 2 × 8 = 65, so a margin of 80 keeps a long title clear of
    // them.
    View name =
        hasMenus ? View() : Text(title).font(Font::system(13, Weight::bold)).lineLimit(1).padding({.horizontal = 80});
    View background =
        hasBackground ? VStack{{.spacing = 0}, surface, Rectangle().fill(line).frame({.height = 1})} : View();
    // The title is an overlay that takes no hits, so clicks on it reach the bar beneath. A double
    // click zooms only a resizable window; for others the action is empty.
    return HStack{
        {.spacing = 14},
        WindowButtons{*this},
        when(hasMenus, [] { return MenuBar(Application::mainMenu()); }),
        Spacer(0),
    }
        .padding({.leading = 13})
        .frame({.height = height, .maxWidth = infinity})
        .overlay(name.hitTesting(false).opacity(context[env::isWindowActive] ? 1 : 0.5))
        .background(background)
        .contentShape(Rectangle())
        .onTap(
            isResizable ? zoom : [] {}, 2)
        .windowDraggable();
}

} // namespace mac

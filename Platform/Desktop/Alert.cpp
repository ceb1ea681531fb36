/*
 * Builds an alert as a fixed-width column of icon, texts and stacked buttons, and hands back the
 * number of the button that answered it. The view knows nothing of the window: each button calls a
 * callback with its own index, and `runAlert` stores that index and ends its modal loop. The index
 * in `Alert::buttons` is thus order, role and result at once.
 */
#include "Alert.h"

#include <Services/Bundle.h>
#include <Views/Views.h>

#include "Modal.h"

namespace mac {
namespace {

/// As wide as the alert.
struct AlertButtonStyle {
    bool isMain;

    View body(const ButtonConfiguration& button, Context& context) const {
        View face = RoundedRectangle(7).fill(isMain ? context[env::tint] : Color::primary.opacity(0.1));
        return button.label.font(Font::system(13, Weight::medium))
            .foreground(isMain ? Color::white : Color::primary)
            .frame({.height = 28, .maxWidth = infinity})
            .background(face)
            .overlay(
                when(context[env::isFocused],
                     [&] { return RoundedRectangle(7).inset(-3).strokeBorder(context[env::tint].opacity(0.6), 3); }))
            .brightness(button.isPressed ? -0.08 : 0);
    }
};

} // namespace

View AlertView::body(Context&) const {
    std::vector<View> buttons;
    for (int i = 0; i < int(alert.buttons.size()); ++i) {
        // Copies the callback and the index, since the button keeps this closure after the loop
        // variable has moved on.
        auto press = [answer = answer, i] { answer(i); };
        const ButtonRole role = i == alert.cancelButton() ? ButtonRole::cancel : ButtonRole::none;
        View button = Button(alert.buttons[std::size_t(i)], press, role).buttonStyle(AlertButtonStyle{i == 0});
        if (i == 0) button = button.keyboardShortcut(Key::returnKey, press);
        // One button may get both keys: with the default single "OK", `cancelButton()` is 1 - 1 =
        // 0, so index 0 answers to Return and Escape.
        if (i == alert.cancelButton()) button = button.keyboardShortcut(Key::escape, press);
        buttons.push_back(button);
    }
    View warning = Symbol("exclamationmark.triangle.fill")
                       .font(Font::system(46))
                       .foreground(Color{RGBA{0.98f, 0.75f, 0.14f, 1}})
                       .accessibilityHidden();
    return VStack{
        {.spacing = 16},
        alert.isWarning ? warning : fileIcon(Bundle::main().path()).frame(56, 56),
        VStack{
            {.spacing = 8},
            Text(alert.title).font(Font::system(13, Weight::bold)),
            when(!alert.message.empty(), [&] { return Text(alert.message).font(Font::system(11)); }),
        }
            .multilineAlignment(HorizontalAlignment::center),
        VStack({.spacing = 8}, std::move(buttons)),
    }
        .padding({.horizontal = 20, .top = 20, .bottom = 18})
        .frame({.width = 268})
        .accessibility({.role = Role::dialog, .isContainer = true})
        .windowDraggable();
}

int runAlert(const Alert& alert) {
    Modal modal;
    // Preset, so that a window closed without a press gives the cancel button's number.
    int answer = alert.cancelButton();
    auto end = [&](int button) {
        answer = button;
        modal.end();
    };
    modal.run(AlertView{alert, end}, {.titleBar = TitleBar::none, .isResizable = false});
    return answer;
}

} // namespace mac

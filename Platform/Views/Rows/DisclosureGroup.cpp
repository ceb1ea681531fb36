/*
 * Builds a line whose click flips the open state, and a group that stacks this line above content
 * made only while it is open.
 */
#include "DisclosureGroup.h"

#include "Button.h"
#include "Shape.h"
#include "Stack.h"
#include "Symbol.h"
#include "TitleButtonStyle.h"

namespace mac {

View disclosureTriangle(bool isOpen) {
    // Both symbols get the same width, so the label stays in place when the state flips.
    return Symbol(isOpen ? "chevron.down" : "chevron.right")
        .font(Font::system(9, Weight::bold))
        .foreground(Color::secondary)
        .frame({.width = 12});
}

View DisclosureLabel::body(Context&) const {
    // The spacer and the rectangular content shape make the whole line clickable, gaps included.
    const View line = HStack{{.spacing = 6}, disclosureTriangle(isOpen.get()), label, Spacer(0)};
    return Button(line.contentShape(Rectangle()), [isOpen = isOpen] { isOpen.set(!isOpen.get()); })
        .buttonStyle(TitleButtonStyle{})
        .accessibility({.role = Role::button, .isExpanded = isOpen.get()});
}

View DisclosureGroup::body(Context&) const {
    return VStack{
        {.alignment = HorizontalAlignment::leading, .spacing = 6},
        DisclosureLabel{label, isOpen},
        when(isOpen.get(), content),
    };
}

} // namespace mac

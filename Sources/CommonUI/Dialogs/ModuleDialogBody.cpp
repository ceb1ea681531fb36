/*
 * Lays out a dialog of fixed width: a symbol beside the title, message and rows, and the buttons
 * below at the trailing edge. The message and the rows scroll in boxes of their own, so a long one
 * doesn't push the buttons away.
 */
#include "ModuleDialogBody.h"

#include <Text/Localized.h>

#include "BoundedScroll.h"
#include "ModuleNoticeRowList.h"
#include "ModuleTile.h"
#include "PillButtons.h"
#include "ThemeFont.h"

namespace norvale {

namespace {

constexpr auto leading = HorizontalAlignment::leading;

View texts(const ModuleNoticeText& text) {
    View message = Text(text.message).font(ThemeFont::body).foreground(Theme::textSecondary);
    return VStack{
        {.alignment = leading, .spacing = 6},
        Text(text.title).font(ThemeFont::headline.bold()).foreground(Theme::textPrimary).fixedSize(false, true),
        when(!text.message.empty(), [&] { return BoundedScroll{220, message}; }),
        when(!text.rows.empty(), [&] { return View(ModuleNoticeRowList{text.rows, 160}).padding({.top = 6}); }),
    };
}

} // namespace

View ModuleDialogBody::body(Context&) const {
    // An empty `onCancel` tells a notice from a question: this view is then left out of the row of
    // buttons.
    View cancel = when(bool(onCancel), [&] {
        return Button(localized("Cancel"), onCancel, ButtonRole::cancel).keyboardShortcut(Key::escape, onCancel);
    });
    View confirm = vividDefaultButton(confirmTitle, onConfirm);
    // Escape belongs to Cancel when there is one. Otherwise the confirm button takes it in
    // addition to Return.
    if (!onCancel) confirm = confirm.keyboardShortcut(Key::escape, onConfirm);
    return VStack{
        {.alignment = leading, .spacing = 20},
        HStack{{.alignment = VerticalAlignment::top, .spacing = 14}, ModuleTile{symbol}, texts(text)},
        HStack{{.spacing = 10}, Spacer(), cancel, confirm},
    }
        .padding(24)
        .frame({.width = 440});
}

} // namespace norvale

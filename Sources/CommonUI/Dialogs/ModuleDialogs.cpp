/*
 * Both modifiers turn their state into a `ModuleDialogBody` on a `ModuleSheet`, and close it by
 * changing the binding that brought it up.
 */
#include "ModuleDialogs.h"

#include "ModuleDialogBody.h"
#include "ModuleSheet.h"

namespace norvale {

View ModuleConfirmation::body(View screen, Context&) const {
    auto close = [isPresented = isPresented] { isPresented.set(false); };
    // The order matters: for a `ModuleItemConfirmation`, `close` clears the item that its
    // `onConfirm` still has to read.
    auto confirm = [onConfirm = onConfirm, close] {
        onConfirm();
        close();
    };
    ModuleDialogBody dialog{symbol, {texts.title, texts.message}, texts.confirmTitle, confirm, close};
    return screen.modifier(ModuleSheet{isPresented, [dialog] { return View(dialog); }});
}

View ModuleNotice::body(View screen, Context&) const {
    auto close = [item = item] { item.set(std::nullopt); };
    // The item is the only state, and the sheet is up while it has a value. Setting true does
    // nothing, as there would be no text to show.
    Binding<bool> isPresented{[item = item] { return item.get().has_value(); },
                              [close](bool isUp) {
                                  if (!isUp) close();
                              }};
    // Without an item the dialog is built from an empty text, but `isPresented` is false then.
    ModuleDialogBody dialog{symbol, item.get().value_or(ModuleNoticeText()), buttonTitle, close};
    return screen.modifier(ModuleSheet{isPresented, [dialog] { return View(dialog); }});
}

} // namespace norvale

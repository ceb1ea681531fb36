#pragma once

#include "ModuleNotice.h"
#include "Views.h"

namespace norvale {

struct ConfirmationTexts {
    std::string title, message, confirmTitle;
    bool operator==(const ConfirmationTexts&) const = default;
};

/// Asks before something is done:
///
///     .modifier(ModuleConfirmation{asksToClean, {"Clean 3 items?", "…", "Clean"}, "sparkles", [=] { clean(); }})
struct ModuleConfirmation {
    Binding<bool> isPresented;
    ConfirmationTexts texts;
    std::string symbol;
    /// Runs before the dialog closes.
    std::function<void()> onConfirm;
    View body(View screen, Context& context) const;
};

/// The same about an item, for as long as there is one; the dialog clears it.
///
///     .modifier(ModuleItemConfirmation<App>{session->appToQuit, quitTexts, "bolt", [=](auto& app) { quit(app); }})
template <class Item>
struct ModuleItemConfirmation {
    Binding<std::optional<Item>> item;
    std::function<ConfirmationTexts(const Item&)> texts;
    std::string symbol;
    std::function<void(const Item&)> onConfirm;

    View body(View screen, Context&) const {
        Binding<bool> isPresented{[item = item] { return item.get().has_value(); },
                                  [item = item](bool isUp) {
                                      if (!isUp) item.set(std::nullopt);
                                  }};
        auto current = item.get();
        auto confirm = [item = item, onConfirm = onConfirm] {
            if (auto confirmed = item.get()) onConfirm(*confirmed);
        };
        return screen.modifier(
            ModuleConfirmation{isPresented, current ? texts(*current) : ConfirmationTexts(), symbol, confirm});
    }
};

/// Tells the user about a problem or an outcome; reading it clears the item.
struct ModuleNotice {
    Binding<std::optional<ModuleNoticeText>> item;
    std::string symbol;
    std::string buttonTitle;
    View body(View screen, Context& context) const;
};

} // namespace norvale

/*
 * Words the list's summary, the outcome of a switch and the question before a removal. The
 * functions keep no state and work from the scan, item or result they are given. The session uses
 * the notice and the problem for the same outcome, and one builds on the other so that they agree.
 */
#include "LoginItemTexts.h"

#include <Text/Localized.h>

#include <algorithm>

namespace norvale {

using mac::localized;
using Result = LoginItemSwitchResult;

std::string LoginItemTexts::summary(const std::optional<LoginItemsScan>& scan) {
    // No scan is not the same as an empty one, which gives zero counts.
    if (!scan) return localized("Looking for login items…");
    // The counts overlap: an item that is both on and running adds to both. Items whose state is
    // neither on nor off count in the total alone.
    return localized("%lld items · %lld on · %lld running", scan->items.size(),
                     std::ranges::count(scan->items, LoginItemState::on, &LoginItem::state),
                     std::ranges::count(scan->items, true, &LoginItem::isRunning));
}

std::optional<std::string> LoginItemTexts::switchNotice(const LoginItem& item, bool on, Result result) {
    if (result == Result::done) return std::nullopt;
    if (result == Result::nextLogin)
        return on ? localized("%@ will start the next time you log in.", item.name)
                  : localized("%@ will stop the next time you log in.", item.name);
    // Every result other than done and nextLogin ends up here as a failure.
    return on ? localized("Norvale could not turn %@ on. Use System Settings instead.", item.name)
              : localized("Norvale could not turn %@ off. Use System Settings instead.", item.name);
}

// The message is that of switchNotice, so there is a dialog exactly when there is a notice.
std::optional<ModuleNoticeText> LoginItemTexts::switchProblem(const LoginItem& item, bool on, Result result) {
    const auto message = switchNotice(item, on, result);
    if (!message) return std::nullopt;
    // This is still the untranslated key. The name goes in when localized is called with it below.
    const char* title = result == Result::nextLogin ? "%@ changes at your next login"
                        : on                        ? "%@ was not turned on"
                                                    : "%@ was not turned off";
    return ModuleNoticeText{.title = localized(title, item.name), .message = *message, .rows = {}};
}

ConfirmationTexts LoginItemTexts::removal(const LoginItem& item) {
    return {localized("Remove \"%@\" from Open at Login?", item.name),
            localized("%@ will no longer open when you log in. Norvale cannot add it back. To add it again, click + "
                      "under Open at Login in System Settings > General > Login Items & Extensions.",
                      item.name),
            localized("Remove")};
}

} // namespace norvale

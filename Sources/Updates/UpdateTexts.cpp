/*
 * Builds the updater's alerts as plain values; showing them is left to the caller. All start from
 * one helper, and only the offer sets buttons of its own.
 */
#include "UpdateTexts.h"

#include <Text/Localized.h>

namespace norvale {

using mac::localized;

static mac::Alert alert(std::string title, std::string message) {
    return {.title = std::move(title), .message = std::move(message), .isWarning = false};
}

mac::Alert UpdateTexts::available(const std::string& appName, const UpdateItem& item, const std::string& has) {
    auto question =
        alert(localized("%@ %@ is available.", appName, item.displayVersion), localized("You have %@.", has));
    // The order is a contract: the answer is compared with `install`, which is 0, the first
    // button. Swapped, "Later" would install.
    question.buttons = {localized("Install and Relaunch"), localized("Later")};
    return question;
}

mac::Alert UpdateTexts::upToDate(const std::string& appName, const std::string& has) {
    return alert(localized("%@ is up to date.", appName), localized("%@ is the newest version.", has));
}

// Takes no error, since the details go to the delegate.
mac::Alert UpdateTexts::notChecked() {
    return alert(localized("Updates could not be checked."), localized("Try again later."));
}

mac::Alert UpdateTexts::notStarted(const std::string& appName) {
    return alert(localized("Updates could not be checked."),
                 localized("The newest version is on the %@ website.", appName));
}

mac::Alert UpdateTexts::notInstalled(const std::string& appName, const UpdateItem& item, const UpdateError& error) {
    // A system error "Permission denied" gives "The system says: Permission denied. You keep the
    // version that you have." Errors of other domains get the general sentence, without their
    // description.
    std::string reason = error.isOfSystem() ? localized("The system says: %@.", error.description)
                                            : localized("The update is incomplete or was changed.");
    return alert(localized("%@ %@ can’t be installed.", appName, item.displayVersion),
                 reason + " " + localized("You keep the version that you have."));
}

// Shown after the user agreed. The staged copy is dropped then, hence the advice to check again.
mac::Alert UpdateTexts::notNow(const std::string& appName, const UpdateItem& item) {
    return alert(
        localized("%@ %@ can’t be installed now.", appName, item.displayVersion),
        localized("Something is still being removed or put back, or a question is still open. Finish that first, "
                  "then check for updates again."));
}

} // namespace norvale

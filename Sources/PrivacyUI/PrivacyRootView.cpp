#include "PrivacyRootView.h"

#include <CommonUI/ModuleStartScreen.h>
#include <Text/Localized.h>

namespace norvale {

View PrivacyRootView::body(Context&) const {
    return ModuleStartScreen{"hand.raised",
                             localized("Privacy"),
                             localized("See the traces your browsers and recent files leave on your Mac. Passwords, "
                                       "cards and addresses are never touched."),
                             {}};
}

} // namespace norvale

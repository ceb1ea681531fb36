#include "PerformanceRootView.h"

#include <CommonUI/ModuleStartScreen.h>
#include <Text/Localized.h>

namespace norvale {

View PerformanceRootView::body(Context&) const {
    return ModuleStartScreen{"gauge.with.needle",
                             localized("Performance"),
                             localized("See what slows your Mac down and what you can do about it."),
                             {}};
}

} // namespace norvale

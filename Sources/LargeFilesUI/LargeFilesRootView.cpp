#include "LargeFilesRootView.h"

#include <CommonUI/ModuleStartScreen.h>
#include <Text/Localized.h>

namespace norvale {

View LargeFilesRootView::body(Context&) const {
    return ModuleStartScreen{"doc.badge.clock",
                             localized("Big & Forgotten"),
                             localized("Find big files you may no longer need, on your Mac and on external disks."),
                             {}};
}

} // namespace norvale

#include "DuplicatesRootView.h"

#include <CommonUI/ModuleStartScreen.h>
#include <Text/Localized.h>

namespace norvale {

View DuplicatesRootView::body(Context&) const {
    return ModuleStartScreen{
        "square.on.square",
        localized("Duplicates"),
        localized(
            "Norvale compares the contents of your files to find exact copies. Nothing is removed until you choose."),
        {}};
}

} // namespace norvale

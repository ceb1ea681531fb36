#pragma once

#include "CleanupFindings.h"

#include <CommonUI/ByteText.h>
#include <CommonUI/Views.h>
#include <Text/Localized.h>

namespace norvale {

/// How much a category holds. Nobody knows while all of it is locked.
struct CategorySize {
    const ReviewCategory& category;

    View body(Context&) const {
        if (category.items->empty()) return View(Text("–")).accessibilityLabel(localized("Not scanned"));
        return Text(ByteText::string(category.freedBytes));
    }
};

} // namespace norvale

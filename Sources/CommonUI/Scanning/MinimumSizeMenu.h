#pragma once

#include <SectionKit/MinimumSize.h>

#include "Views.h"

namespace norvale {

/// Chooses from which size on a section looks at files.
struct MinimumSizeMenu {
    const MinimumSize& size;
    /// The tooltip.
    std::string help;
    std::function<void(std::int64_t)> choose;
    View body(Context& context) const;
};

} // namespace norvale

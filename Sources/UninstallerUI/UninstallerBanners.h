#pragma once

#include "UninstallerSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// What the section can't see or remove yet, and how the user changes that.
struct UninstallerBanners {
    UninstallerSession& session;
    View body(Context&) const;

    /// Whether there is anything to say.
    static bool apply(const UninstallerSession& session);
};

} // namespace norvale

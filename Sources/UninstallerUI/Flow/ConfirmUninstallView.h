#pragma once

#include "UninstallerSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// The first page of an uninstall: what goes, and what else comes of it.
struct ConfirmUninstallView {
    UninstallerSession& session;
    View body(Context&) const;
};

} // namespace norvale

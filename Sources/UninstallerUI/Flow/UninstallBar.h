#pragma once

#include "UninstallerSession.h"

#include <CommonUI/Views.h>

namespace norvale {

/// What is marked for uninstalling, and the button that does it.
struct UninstallBar {
    UninstallerSession& session;
    View body(Context&) const;
};

/// Opens what was uninstalled lately.
struct RecentlyUninstalledButton {
    UninstallerSession& session;
    View body(Context&) const;
};

/// The bar below both tables: what is selected, what the section has to say, and the main button.
View selectionBar(const std::string& selected, View notice, UninstallerSession& session, View action);

} // namespace norvale

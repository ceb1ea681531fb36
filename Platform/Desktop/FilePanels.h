/*
 * Declares an open panel and a save panel for the service interfaces: one returns a list, the
 * other at most one string.
 */
#pragma once

#include <Services/OpenPanel.h>
#include <Services/SavePanel.h>

namespace mac {

struct WindowedOpenPanel : OpenPanel {
    std::vector<std::string> choose(const OpenPanelRequest& request) override;
};

struct WindowedSavePanel : SavePanel {
    std::optional<std::string> choose(const SavePanelRequest& request) override;
};

} // namespace mac

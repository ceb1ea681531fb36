#include "OpenPanel.h"

namespace mac {

namespace {

struct NoPanel : OpenPanel {
    std::vector<std::string> choose(const OpenPanelRequest&) override { return {}; }
};

NoPanel none;
OpenPanel* current = &none;

} // namespace

OpenPanel& OpenPanel::shared() { return *current; }
void OpenPanel::setShared(OpenPanel* panel) { current = panel ? panel : &none; }

} // namespace mac

#include "SavePanel.h"

namespace mac {

namespace {

struct NoPanel : SavePanel {
    std::optional<std::string> choose(const SavePanelRequest&) override { return {}; }
};

NoPanel none;
SavePanel* current = &none;

} // namespace

SavePanel& SavePanel::shared() { return *current; }
void SavePanel::setShared(SavePanel* panel) { current = panel ? panel : &none; }

} // namespace mac

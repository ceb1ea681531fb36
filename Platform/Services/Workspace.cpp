#include "Workspace.h"

namespace mac {

namespace {

struct NoWorkspace : Workspace {
    bool reveal(const std::vector<std::string>&) override { return false; }
    bool openURL(const std::string&) override { return false; }
    bool openFile(const std::string&) override { return false; }
};

NoWorkspace none;
Workspace* current = &none;

} // namespace

Workspace& Workspace::shared() { return *current; }
void Workspace::setShared(Workspace* workspace) { current = workspace ? workspace : &none; }

void openLoginItemsSettings() {
    Workspace::shared().openURL("x-apple.systempreferences:com.apple.LoginItems-Settings.extension");
}

} // namespace mac

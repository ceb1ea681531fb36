/*
 * Holds the windowed versions of pasteboard, alerts, panels and workspace in one heap object and
 * registers each as the shared service. The registrations are plain pointers into that object, so
 * it must live until `removeDesktopServices` has cleared them.
 */
#include "DesktopServices.h"

#include <utility>

#include <QApplication>
#include <QClipboard>

#include <Services/ErrorAlert.h>
#include <Services/OpenPanel.h>
#include <Services/Pasteboard.h>
#include <Services/SavePanel.h>
#include <Services/Workspace.h>

#include "Alert.h"
#include "FilePanels.h"
#include "Finder.h"

namespace mac {
namespace {

struct SystemPasteboard : Pasteboard {
    void setText(const std::string& text) override { QApplication::clipboard()->setText(QString::fromStdString(text)); }
    std::string text() const override { return QApplication::clipboard()->text().toStdString(); }
};

struct WindowedErrorAlert : ErrorAlert {
    void show(const std::string& problem, const std::string& advice) override {
        // Waits until the user has answered. The answer is dropped, as the default "OK" is the
        // only button.
        runAlert({.title = problem, .message = advice});
    }
};

struct Services {
    SystemPasteboard pasteboard;
    WindowedErrorAlert alert;
    WindowedOpenPanel open;
    WindowedSavePanel save;
    Finder finder;
};
/// Stays when the program ends on the spot, as it does when its screen goes: its windows can't be taken down by then.
Services* services = nullptr;

} // namespace

void installDesktopServices() {
    services = new Services;
    Pasteboard::setGeneral(&services->pasteboard);
    ErrorAlert::setShared(&services->alert);
    OpenPanel::setShared(&services->open);
    SavePanel::setShared(&services->save);
    Workspace::setShared(&services->finder);
}

void removeDesktopServices() {
    // The pointers are cleared before the object behind them is deleted.
    Pasteboard::setGeneral(nullptr);
    ErrorAlert::setShared(nullptr);
    OpenPanel::setShared(nullptr);
    SavePanel::setShared(nullptr);
    Workspace::setShared(nullptr);
    // Leaves null behind, so a second call deletes nothing.
    delete std::exchange(services, nullptr);
}

} // namespace mac

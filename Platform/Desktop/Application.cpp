#include "Application.h"

#include <algorithm>

#include <QApplication>

#include <Services/ErrorAlert.h>
#include <Services/OpenPanel.h>
#include <Services/Pasteboard.h>
#include <Services/SavePanel.h>
#include <Services/Workspace.h>
#include <Tasks/MainQueue.h>

#include "DesktopServices.h"
#include "HelpTagStyle.h"
#include "WindowFrame.h"

namespace mac {
namespace {

struct {
    ApplicationEvents events;
    MenuItems menu;
    bool isActive = false;
} app;

void stateChanged(Qt::ApplicationState state) {
    bool isActive = state == Qt::ApplicationActive;
    if (app.isActive == isActive) return;
    app.isActive = isActive;
    if (!isActive) return;
    // The settings may have been changed meanwhile.
    for (auto* frame : Window::Frame::all())
        frame->followAppearance();
    if (auto became = app.events.becameActive) became();
}

} // namespace

Application::Application(int& argc, char** argv) {
    auto* application = new QApplication(argc, argv);
    QApplication::setStyle(new HelpTagStyle);
    QApplication::setQuitOnLastWindowClosed(false);
    MainQueue::wakeWith(
        [application] { QMetaObject::invokeMethod(application, [] { MainQueue::turn(); }, Qt::QueuedConnection); });
    QObject::connect(application, &QGuiApplication::applicationStateChanged, application, stateChanged);
    installDesktopServices();
}

Application::~Application() {
    removeDesktopServices();
    MainQueue::wakeWith({});
    delete qApp;
}

void Application::setEvents(ApplicationEvents events) { app.events = std::move(events); }
void Application::setMainMenu(MenuItems menus) { app.menu = std::move(menus); }
const MenuItems& Application::mainMenu() { return app.menu; }

int Application::run() { return QApplication::exec(); }

bool Application::quit() {
    for (auto* frame : Window::Frame::all())
        if (frame->isVisible() && frame->hasSheet()) {
            QApplication::beep();
            frame->bringToFront();
            return false;
        }
    if (app.events.shouldQuit && !app.events.shouldQuit()) return false;
    finish();
    return true;
}

void Application::finish() {
    if (auto last = std::exchange(app.events.willQuit, {})) last();
    QApplication::quit();
}

void Application::lastWindowClosed() {
    if (app.events.quitsAfterLastWindow) quit();
}

void Application::activate() {
    // Bringing one to the front changes the order.
    auto frames = Window::Frame::all();
    for (auto* frame : frames)
        if (frame->isVisible()) frame->bringToFront();
}

} // namespace mac

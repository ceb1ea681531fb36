/*
 * Joins Qt's event loop with the main queue and runs the life of the program, from installing the
 * services to the last callback. State sits in one file-wide `app`, as most of the interface is
 * static. Ending takes steps: `quit` stops at an open sheet, `quitDespiteSheets` asks the app, and
 * `finish` saves window places, calls `willQuit` and leaves the loop. End signals enter at the
 * second step.
 */
#include "Application.h"

#include <algorithm>

#include <QApplication>
#include <QIcon>

#include <Services/Bundle.h>
#include <Tasks/MainQueue.h>
#include <Views/AppActivity.h>
#include <Views/AppIcon.h>

#include "CopiedText.h"
#include "DesktopServices.h"
#include "EndSignals.h"
#include "HelpTagStyle.h"
#include "WindowFrame.h"

namespace mac {
namespace {

struct {
    ApplicationEvents events;
    MenuItems menu;
    bool isActive = false, wasActive = false, isRunning = false, hasEnded = false;
    std::shared_ptr<void> endSignals;
} app;

/// What the desktop's own list of windows shows, as there is no Dock.
void showIconOnDesktop() {
    if (Picture icon = appIcon(Bundle::main().path()))
        QApplication::setWindowIcon(QIcon(QPixmap::fromImage(icon.image())));
}

Window::Frame* frameWithSheet() {
    auto& frames = Window::Frame::all();
    auto found = std::ranges::find_if(frames, [](auto* frame) { return frame->isVisible() && frame->hasSheet(); });
    return found == frames.end() ? nullptr : *found;
}

} // namespace

Application::Application(int& argc, char** argv) {
    auto* application = new QApplication(argc, argv);
    QApplication::setStyle(new HelpTagStyle);
    // Qt must not end the loop by itself, as `lastWindowClosed` decides that by
    // `quitsAfterLastWindow`.
    QApplication::setQuitOnLastWindowClosed(false);
    showIconOnDesktop();
    lookAtDesktop();
    const auto turn = [] {
        // `leaveCopiedText` runs another event loop after `run` has ended, and turns still queued
        // would otherwise be carried out there.
        if (!app.hasEnded) MainQueue::turn();
    };
    // Queued, so that the turn runs later from the event loop on the application's thread,
    // whichever thread woke it.
    MainQueue::wakeWith([=] { QMetaObject::invokeMethod(application, turn, Qt::QueuedConnection); });
    QObject::connect(application, &QGuiApplication::applicationStateChanged, application,
                     [](Qt::ApplicationState state) { setActive(state == Qt::ApplicationActive); });
    app.endSignals = onEndSignal([] { quitDespiteSheets(); });
    installDesktopServices();
}

Application::~Application() {
    // The signal watch and the wake-up function both lead to the application object, so they go
    // before it is deleted.
    app.endSignals = nullptr;
    removeDesktopServices();
    MainQueue::wakeWith({});
    delete qApp;
}

void Application::setEvents(ApplicationEvents events) { app.events = std::move(events); }
void Application::setMainMenu(MenuItems menus) { app.menu = std::move(menus); }
const MenuItems& Application::mainMenu() { return app.menu; }

int Application::run() {
    app.isRunning = true;
    const int status = QApplication::exec();
    app.hasEnded = true; // nothing else goes on while the desktop takes the text
    leaveCopiedText();
    return status;
}

bool Application::isAsking() { return frameWithSheet() != nullptr || QApplication::activeModalWidget() != nullptr; }

bool Application::quit() {
    auto* frame = frameWithSheet();
    if (!frame) return quitDespiteSheets();
    QApplication::beep();
    frame->bringToFront();
    return false;
}

bool Application::quitDespiteSheets() {
    if (app.events.shouldQuit && !app.events.shouldQuit()) return false;
    finish();
    return true;
}

void Application::finish() {
    for (auto* frame : Window::Frame::all())
        frame->savePlace();
    // Taking the callback out first means a second `finish`, even one from within `willQuit`,
    // doesn't call it again.
    if (auto last = std::exchange(app.events.willQuit, {})) last();
    // Not `quit`, which would ask the windows again.
    if (std::exchange(app.isRunning, false)) QApplication::exit();
}

void Application::lastWindowClosed() {
    if (app.events.quitsAfterLastWindow) quit();
}

void Application::setActive(bool isActive) {
    // Goes on only when the state turns from inactive to active; repeated reports and deactivation
    // end here.
    if (std::exchange(app.isActive, isActive) == isActive || !isActive) return;
    // The settings may have been changed meanwhile.
    lookAtDesktop();
    for (auto* frame : Window::Frame::all())
        frame->followAppearance();
    if (auto became = app.events.becameActive) became();
    // The first activation finds false and only sets the mark, so `noteAppActive` is called from
    // the second one on.
    if (std::exchange(app.wasActive, true)) noteAppActive();
}

void Application::activate() {
    // Bringing one to the front changes the order.
    auto frames = Window::Frame::all();
    for (auto* frame : frames)
        if (frame->isVisible()) frame->bringToFront();
}

} // namespace mac

#include "StandardActions.h"

#include <QApplication>
#include <QKeyEvent>

#include <Services/Bundle.h>
#include <Views/Views.h>

#include "Application.h"
#include "WindowFrame.h"

namespace mac::standardActions {

/// As if the keys had been pressed, so that whatever has the keyboard answers.
static void press(int key) {
    // Keys that nobody wants come back here through the menu.
    static bool isSending = false;
    QWidget* target = QApplication::focusWidget();
    if (!target || isSending) return;
    isSending = true;
    QKeyEvent event(QEvent::KeyPress, key, Qt::ControlModifier);
    QApplication::sendEvent(target, &event);
    isSending = false;
}

void cut() { press(Qt::Key_X); }
void copy() { press(Qt::Key_C); }
void paste() { press(Qt::Key_V); }
void selectAll() { press(Qt::Key_A); }

void minimize() {
    if (auto* frame = Window::Frame::active()) frame->minimize();
}
void toggleFullScreen() {
    if (auto* frame = Window::Frame::active()) frame->toggleFullScreen();
}
bool isFullScreen() {
    auto* frame = Window::Frame::active();
    return frame && frame->isFullScreen();
}

// Without a Dock, a hidden app could not be brought back: its windows are minimized instead.
void hide() {
    for (auto* frame : Window::Frame::all())
        if (frame->isVisible()) frame->minimize();
}
void hideOthers() { Application::activate(); }
void showAll() { Application::activate(); }

void showAbout() {
    auto& bundle = Bundle::main();
    std::string name = bundle.infoText("CFBundleName").value_or(QApplication::applicationName().toStdString());
    std::string version = bundle.infoText("CFBundleShortVersionString").value_or("");
    std::string build = bundle.infoText("CFBundleVersion").value_or("");
    if (build == version) build.clear();
    View content = VStack{
        {.spacing = 8},
        fileIcon(bundle.path()).frame(84, 84),
        Text(name).font(Font::system(16, Weight::bold)),
        when(!version.empty(),
             [&] {
                 return Text("Version " + version + (build.empty() ? "" : " (" + build + ")"))
                     .font(Font::system(11))
                     .foreground(Color::secondary);
             }),
        when(bundle.infoText("NSHumanReadableCopyright").has_value(),
             [&] {
                 return Text(*bundle.infoText("NSHumanReadableCopyright"))
                     .font(Font::system(10))
                     .foreground(Color::secondary);
             }),
    };
    // Goes with the application, not with the program: by then the window system has gone.
    static auto& window = *new std::unique_ptr<Window>;
    if (!window) QObject::connect(qApp, &QApplication::aboutToQuit, [] { window = nullptr; });
    window =
        std::make_unique<Window>(content.padding({.horizontal = 36, .top = 8, .bottom = 24}).frame({.minWidth = 280}),
                                 WindowOptions{.isResizable = false, .isPanel = true});
    window->show();
}

} // namespace mac::standardActions

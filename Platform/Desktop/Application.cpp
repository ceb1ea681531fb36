#include "Application.h"

#include <QApplication>

#include <Tasks/MainQueue.h>

namespace mac {

Application::Application(int& argc, char** argv) {
    // Lives as long as the program; the loop's last events may come after `main`.
    auto* application = new QApplication(argc, argv);
    QApplication::setStyle("Fusion");
    MainQueue::wakeWith(
        [application] { QMetaObject::invokeMethod(application, [] { MainQueue::turn(); }, Qt::QueuedConnection); });
}

Application::~Application() { delete qApp; }

int Application::run() { return QApplication::exec(); }

void Application::quit() { QApplication::quit(); }

} // namespace mac

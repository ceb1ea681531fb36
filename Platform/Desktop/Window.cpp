#include "Window.h"

#include <Views/HostWidget.h>

namespace mac {

Window::Window(View root, WindowOptions options) : host_(std::make_unique<HostWidget>(std::move(root))) {
    host_->setWindowTitle(QString::fromStdString(options.title));
    if (options.minimumSize) host_->setMinimumSize(int(options.minimumSize->width), int(options.minimumSize->height));
    if (options.size)
        host_->resize(int(options.size->width), int(options.size->height));
    else
        host_->adjustSize();
}

Window::~Window() = default;

void Window::show() { host_->show(); }
void Window::close() { host_->close(); }

} // namespace mac

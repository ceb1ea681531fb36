/*
 * Passes each call on to the frame that the window owns, which keeps the frame's details out of
 * the callers' sight.
 */
#include "Window.h"

#include "WindowFrame.h"

namespace mac {

Window::Window(View root, WindowOptions options) :
    frame_(std::make_unique<Frame>(std::move(root), std::move(options))) {}
// Defined here because destroying the frame needs its complete type, from WindowFrame.h.
Window::~Window() = default;

void Window::show() { frame_->bringToFront(); }
bool Window::close() { return frame_->close(); }
void Window::minimize() { frame_->minimize(); }
void Window::toggleFullScreen() { frame_->toggleFullScreen(); }

bool Window::isVisible() const { return frame_->isVisible(); }
bool Window::hasSheet() const { return frame_->hasSheet(); }
void Window::setRoot(View root) { frame_->setRoot(std::move(root)); }
void Window::setTitle(const std::string& title) { frame_->setTitle(title); }
HostWidget& Window::host() const { return frame_->host(); }

} // namespace mac

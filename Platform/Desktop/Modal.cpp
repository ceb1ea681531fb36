/*
 * Shows a window and blocks its caller in a nested event loop until `end` or closing the window
 * quits that loop.
 */
#include "Modal.h"

#include <QEventLoop>

#include "WindowFrame.h"

namespace mac {

struct Modal::State {
    QEventLoop loop;
};

std::shared_ptr<Modal::State> Modal::makeState() { return std::make_shared<State>(); }

void Modal::end() const { state_->loop.quit(); }

void Modal::run(View content, WindowOptions options) {
    auto* behind = Window::Frame::active();
    options.isPanel = true;
    // Takes the place of any `closed` handler in the options passed in.
    options.closed = [state = state_] { state->loop.quit(); };
    Window::Frame frame(std::move(content), std::move(options));
    frame.setWindowModality(Qt::ApplicationModal);
    if (behind) frame.placeOver(*behind);
    frame.bringToFront();
    state_->loop.exec();
    frame.hide();
    // The window behind may have been hidden meanwhile.
    if (behind && behind->isVisible()) behind->bringToFront();
}

} // namespace mac

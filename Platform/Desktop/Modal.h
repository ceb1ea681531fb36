#pragma once

#include <functional>
#include <memory>

#include <Views/View.h>

#include "Window.h"

namespace mac {

/// A window that the program waits for.
class Modal {
public:
    /// Ends `run`, from inside the window.
    void end() const;
    /// Shows the view in a window over the one in use, and returns after it ended or was closed.
    void run(View content, WindowOptions options);

private:
    struct State;
    std::shared_ptr<State> state_ = makeState();
    static std::shared_ptr<State> makeState();
};

} // namespace mac

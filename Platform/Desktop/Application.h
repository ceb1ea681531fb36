#pragma once

#include <functional>

namespace mac {

/// The windowed program: the window system's loop and the main queue in one. Make it first in `main`.
class Application {
public:
    Application(int& argc, char** argv);
    ~Application();

    /// Until `quit`.
    int run();
    static void quit();
};

} // namespace mac

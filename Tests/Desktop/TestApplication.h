#pragma once

#include <csignal>

#include <Desktop/Application.h>

/// Makes the one application that all tests of this program share.
inline void makeTestApplication() {
    static int count = 1;
    static char name[] = "DesktopTests";
    static char* arguments[] = {name, nullptr};
    // Never destroyed: the window system's pointer goes before it could.
    [[maybe_unused]] static auto* application = [] {
        std::signal(SIGINT, SIG_DFL); // scripts have it ignored by what they start in the background
        return new mac::Application(count, arguments);
    }();
}

#pragma once

#include "TempFolder.h"

#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <string>
#include <sys/wait.h>
#include <unistd.h>

/// An open app of one test's own, without windows. It ends with this value, or when it is asked to quit.
class TestApp {
public:
    struct Options {
        std::string identifier = "com.example.test-app";
        std::string info; ///< more keys and values of its Info.plist
        bool refusesToQuit = false;
    };

    /// `name` as in "Mail.app".
    TestApp(const TempFolder& folder, const std::string& name, const Options& options) :
        bundle(folder / name), executable(bundle + "/Contents/MacOS/Program") {
        folder.write(name + "/Contents/Info.plist", "<plist><dict><key>CFBundleIdentifier</key><string>" +
                                                        options.identifier + "</string>" + options.info +
                                                        "<key>CFBundleExecutable</key><string>Program</string>"
                                                        "</dict></plist>");
        std::filesystem::create_directories(bundle + "/Contents/MacOS");
        std::filesystem::copy_file("/bin/sleep", executable, std::filesystem::copy_options::overwrite_existing);
        pid = start(options.refusesToQuit);
    }
    ~TestApp() { end(); }
    TestApp(const TestApp&) = delete;
    TestApp& operator=(const TestApp&) = delete;

    /// Returns once nothing is left of it.
    void end() {
        if (pid == 0) return;
        ::kill(pid, SIGKILL);
        ::waitpid(pid, nullptr, 0);
        pid = 0;
    }

    std::string bundle, executable;
    pid_t pid = 0;

private:
    /// Returns once the program runs.
    pid_t start(bool refusesToQuit) const {
        int started[2];
        if (::pipe2(started, O_CLOEXEC) != 0) std::abort();
        pid_t child = ::fork();
        if (child == 0) {
            ::signal(SIGTERM, refusesToQuit ? SIG_IGN : SIG_DFL);
            ::execl(executable.c_str(), executable.c_str(), "60", nullptr);
            ::_exit(1);
        }
        ::close(started[1]);
        char byte;
        [[maybe_unused]] auto end = ::read(started[0], &byte, 1); // nothing comes: the program closed the other end
        ::close(started[0]);
        return child;
    }
};

// A program that only runs: it stands for the apps and services of the private Mac that other programs look for among
// the running ones. An app that holds "SavesBeforeQuitting" among its resources takes a while to quit when it is asked
// to; one with "AsksBeforeQuitting" stays open, since nobody answers its question.

#include <csignal>
#include <filesystem>
#include <unistd.h>

int main() {
    std::error_code error;
    const auto program = std::filesystem::read_symlink("/proc/self/exe", error);
    const auto resources = program.parent_path().parent_path() / "Resources";
    if (std::filesystem::exists(resources / "AsksBeforeQuitting", error)) std::signal(SIGTERM, SIG_IGN);
    if (std::filesystem::exists(resources / "SavesBeforeQuitting", error))
        std::signal(SIGTERM, [](int) {
            sleep(4);
            _exit(0);
        });
    while (true)
        pause();
}

// A program that only runs: it stands for the apps and services of the private Mac that other programs look for among
// the running ones. Files among an app's resources say how it behaves:
//
//   SavesBeforeQuitting   takes a while to quit when it is asked to
//   AsksBeforeQuitting    stays open, since nobody answers its question
//   HoldsMemory           uses as many megabytes as the file says
//   KeepsMacAwake         does so, and gives the file's first line as its reason

#include "../../Services/PowerAssertions.h"

#include <csignal>
#include <filesystem>
#include <fstream>
#include <sys/mman.h>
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

    std::size_t megabytes = 0;
    std::ifstream(resources / "HoldsMemory") >> megabytes;
    ::mmap(nullptr, megabytes << 20, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_POPULATE, -1, 0);

    std::optional<mac::HeldPowerAssertion> assertion;
    std::string reason;
    std::ifstream reasons(resources / "KeepsMacAwake");
    if (std::getline(reasons, reason)) assertion.emplace("PreventUserIdleSystemSleep", reason);

    while (true)
        pause();
}

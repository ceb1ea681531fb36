#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace norvale {

/// How far an uninstall has come. `stage == UninstallStage::running` works.
struct UninstallStage {
    enum Kind : std::uint8_t {
        none,
        confirming,
        stopping, ///< the services of the apps
        quitting, ///< waits for open apps
        running,  ///< moves apps to the Trash
        finished
    };

    Kind kind = none;
    std::vector<std::string> openApps; ///< their names, while quitting
    int done = 0, total = 0;           ///< apps, while running

    UninstallStage(Kind stage = none) : kind(stage) {}
    static UninstallStage quittingApps(std::vector<std::string> names) {
        UninstallStage stage = quitting;
        stage.openApps = std::move(names);
        return stage;
    }
    static UninstallStage runningWith(int done, int total) {
        UninstallStage stage = running;
        stage.done = done;
        stage.total = total;
        return stage;
    }

    bool operator==(const UninstallStage&) const = default;
    bool operator==(Kind other) const { return kind == other; }
};

} // namespace norvale

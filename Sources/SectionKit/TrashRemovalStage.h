#pragma once

#include <SafeDelete/TrashTally.h>

#include <optional>
#include <utility>

namespace norvale {

/// How far a removal has come that has a sheet of its own. The section keeps the result beside it.
struct TrashRemovalStage {
    enum Kind { none, confirming, running, finished };

    Kind kind = none;
    /// The latest report, only while running.
    std::optional<TrashRemovalProgress> progress;

    TrashRemovalStage(Kind stage = none) : kind(stage) {}
    static TrashRemovalStage runningWith(std::optional<TrashRemovalProgress> progress) {
        TrashRemovalStage stage = running;
        stage.progress = std::move(progress);
        return stage;
    }

    bool operator==(const TrashRemovalStage&) const = default;
    bool operator==(Kind other) const { return kind == other; }
};

} // namespace norvale

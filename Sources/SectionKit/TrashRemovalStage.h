#pragma once

#include <SafeDelete/TrashTally.h>

#include <optional>

namespace norvale {

/// How far a removal has come (see TrashRemovalFlow).
struct TrashRemovalStage {
    enum Kind { none, confirming, running, finished };

    Kind kind = none;
    /// The latest report, only while running.
    std::optional<TrashRemovalProgress> progress;

    TrashRemovalStage(Kind stage = none) : kind(stage) {}
    static TrashRemovalStage runningWith(const TrashRemovalProgress& progress) {
        TrashRemovalStage stage = running;
        stage.progress = progress;
        return stage;
    }

    bool operator==(const TrashRemovalStage&) const = default;
    bool operator==(Kind other) const { return kind == other; }
};

} // namespace norvale

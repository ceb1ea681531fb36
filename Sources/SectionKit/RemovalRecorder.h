#pragma once

#include <CoreKit/RecordStore.h>
#include <SafeDelete/RemovalFile.h>
#include <SafeDelete/SafeDeleter.h>

#include <memory>
#include <optional>
#include <vector>

namespace norvale {

/// Makes the history's entry of one removal. Each file is written down while it moves: a removal that is cut off,
/// however, can be put back as far as it came.
class RemovalRecorder : public std::enable_shared_from_this<RemovalRecorder> {
public:
    explicit RemovalRecorder(RecordStore<TrashRecord> history) : history_(std::move(history)) {}

    /// Writes down all that the deleter moves from now on.
    void watch(SafeDeleter& deleter);

    struct Written {
        TrashRecord record;
        std::vector<TrashRecord> history; ///< the whole list, as it now stands
        bool isWrittenDown;               ///< see RemovalFile
    };
    /// Puts the entry into the history. Nothing when no file went to the Trash. Blocks: for workers.
    std::optional<Written> finish();

    /// Does the same for removals that were killed; answers whether there were any. For workers, too.
    static bool finishKilled(const RecordStore<TrashRecord>& history);

private:
    const RecordStore<TrashRecord> history_;
    const RemovalFile::Pointer file_ = RemovalFile::beside(history_.fileURL());
    TrashRecord record_{.id = mac::Uuid::random(), .date = mac::now()};
};

} // namespace norvale

#include "LargeFileRemover.h"

#include "Log.h"

#include <Files/Path.h>

#include <fmt/format.h>

#include <map>

namespace norvale {

std::vector<TrashProblem> LargeFileRemoval::notMoved() const { return trashProblems(report); }

std::int64_t freedBytes(const std::vector<LargeFile>& files, const std::set<std::string>& movedPaths) {
    std::map<std::uint64_t, std::int64_t> movedNames;
    std::int64_t total = 0;
    for (const LargeFile& file : files)
        if (movedPaths.contains(file.path) && (!file.isHardLinked() || ++movedNames[file.fileID] == file.linkCount))
            total += file.allocatedSize;
    return total;
}

LargeFileRemoval LargeFileRemover::remove(const std::vector<LargeFile>& files, const std::string& root, bool dryRun,
                                          const std::function<void(std::size_t, std::size_t)>& progress) const {
    std::vector<DeletionRequest> requests;
    std::vector<const LargeFile*> requested;
    for (const LargeFile& file : files) {
        if (file.lock) continue;
        requests.push_back(
            {.url = file.path, .root = root, .mode = DeletionMode::trash, .expectedBytes = file.allocatedSize});
        requested.push_back(&file);
    }
    // Many programs save by putting a new file in the place of the old one. Some disks number files anew by themselves.
    const auto isStillMeant = [&](std::size_t place, const mac::FileStatus& now) {
        const LargeFile& file = *requested[place];
        // Without a date of creation the number doesn't tell: another file may have got it. A search takes the first
        // moment of 1970 for no date.
        const bool isSameFile = now.fileID == file.fileID && now.created == file.dates.created;
        const mac::Date modified = file.dates.modified.value_or(mac::Date());
        return isSameFile || (now.size == file.logicalSize && now.modified == modified);
    };
    deleter.writeJournal(fmt::format("LARGE-FILES {} files from {}{}", requests.size(), root, dryRun ? " [DRY]" : ""));

    LargeFileRemoval removal{
        deleter.deleteItems(requests, {.dryRun = dryRun, .progress = progress, .isStillMeant = isStillMeant}), {}};
    removal.record = trashRecord(removal.report);
    const std::size_t trashed = removal.record ? removal.record->files.size() : 0;
    const auto planned = std::int64_t(dryRun ? requests.size() : 0);
    Log::bigAndForgotten.info(fmt::format("Remove done: dryRun={} requested={} trashed={} problems={}", dryRun,
                                          requests.size(), trashed, std::int64_t(requests.size() - trashed) - planned));
    return removal;
}

} // namespace norvale

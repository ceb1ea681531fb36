/*
 * Adds up the allocated sizes of many paths at once, with workers that share one queue of folders.
 * run queues an entry for each path; a worker takes a folder, lists it, adds its files to the Item
 * it belongs to and queues the folders inside. An Item is done when its count of open folders
 * falls to 0, and run reads the sums after the workers have ended.
 */
#include "DiskSize.h"

#include "Log.h"

#include <FileScanKit/DirectoryLister.h>
#include <FileScanKit/HardLinkSet.h>
#include <FileScanKit/WorkQueue.h>
#include <Files/Attributes.h>
#include <Files/ErrorCodes.h>
#include <Tasks/Cancellation.h>

#include <atomic>
#include <deque>
#include <fmt/format.h>

namespace norvale {
namespace {

constexpr int workerCount = 8;

/// One of the paths to measure, while workers are at it.
struct Item {
    const std::string& path;
    std::atomic<std::int64_t> bytes = 0;
    std::atomic<bool> isComplete = true;
    std::atomic<int> foldersLeft = 1; ///< the item itself counts
    HardLinkSet hardLinks;
};

struct Folder {
    std::string path;
    Item* item;
};

class Measurement {
public:
    Measurement(const std::vector<std::string>& paths, const std::function<void(std::size_t)>& progress) :
        progress_(progress) {
        for (const std::string& path : paths)
            items_.emplace_back(path);
    }

    std::vector<MeasuredSize> run() {
        mac::CancelHandler cancelHandler([this] { queue_.cancel(); });
        std::vector<Folder> work; // the last is taken first
        // Filled from the back, so the first path ends up last and is measured first.
        for (auto item = items_.rbegin(); item != items_.rend(); ++item)
            work.push_back({item->path, &*item});
        if (!work.empty()) {
            queue_.push(std::move(work));
            queue_.runWorkers([this] { return this->work(); });
        }
        std::vector<MeasuredSize> sizes;
        // After a cancel, folders still waiting keep foldersLeft above 0, which marks the item
        // incomplete.
        for (const Item& item : items_)
            sizes.push_back({item.bytes, item.isComplete && item.foldersLeft == 0});
        return sizes;
    }

private:
    bool work() {
        DirectoryLister lister(sizeAttributes);
        while (auto folder = queue_.next()) {
            const bool isItemItself = folder->path == folder->item->path;
            // Folders queued by list are known to be folders; only the item itself may be a file.
            if (!isItemItself || isFolder(*folder->item)) list(*folder, lister);
            // The count is atomic, so just one worker sees it reach 0 and progress hears of an
            // item once.
            if (--folder->item->foldersLeft == 0 && progress_) progress_(++done_);
            queue_.finishItem();
        }
        return true;
    }

    /// Files are measured at once.
    static bool isFolder(Item& item) {
        const auto status = mac::fileStatus(item.path);
        if (!status)
            item.isComplete = false;
        else if (!status->isFolder())
            item.bytes = status->allocatedSize;
        return status && status->isFolder();
    }

    void list(const Folder& folder, DirectoryLister& lister) {
        Item& item = *folder.item;
        std::vector<Folder> inside;
        std::int64_t bytes = 0;
        // A file with several links counts once per item: two names of a 10 MB file add 10 MB, but
        // a second item holding it counts it again.
        const auto listed = lister.list(folder.path, queue_, [&](const BulkEntry& entry) {
            if (entry.error != 0)
                item.isComplete = false;
            else if (entry.isDirectory() && entry.directoryDecision() == DirectoryDecision::descend)
                inside.push_back({mac::joined(folder.path, entry.name), &item});
            else if (!entry.isDirectory() &&
                     (entry.linkCount == 1 || item.hardLinks.insert(entry.device, entry.fileID)))
                bytes += entry.allocatedSize;
        });
        if (!listed) noteUnreadable(folder, listed.error());
        item.bytes += bytes;
        // Must come before the push. With 3 folders inside, 1 becomes 4; if a worker finished one
        // of them before that, 1 would fall to 0 and the item would seem done.
        item.foldersLeft += static_cast<int>(inside.size());
        queue_.push(std::move(inside));
    }

    static void noteUnreadable(const Folder& folder, int error) {
        folder.item->isComplete = false;
        if (folder.path == folder.item->path)
            Log::uninstaller.debug(fmt::format("Size unreadable: {} ({})", folder.path, mac::errorText(error)));
    }

    const std::function<void(std::size_t)>& progress_;
    // A deque doesn't move its elements when it grows at the end: Item holds atomics and can't be
    // moved, and Folder points to it.
    std::deque<Item> items_;
    WorkQueue<Folder> queue_{workerCount};
    std::atomic<std::size_t> done_ = 0;
};

} // namespace

MeasuredSize DiskSize::measure(const std::string& path) { return measure(std::vector{path}).front(); }

std::vector<MeasuredSize> DiskSize::measure(const std::vector<std::string>& paths,
                                            const std::function<void(std::size_t)>& progress) {
    return Measurement(paths, progress).run();
}

} // namespace norvale

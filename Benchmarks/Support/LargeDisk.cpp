/*
 * Builds a tree directly, without touching a disk, by filling a TreeTally as a scan would and
 * handing it to assembleTree. The list of directories doubles as the queue: each row in turn gets
 * its files and appends its children at the end, so the tree grows level by level. Once enough
 * entries are in sight no more children are added, and the loop ends when the queue is worked off.
 * The fixed seed makes repeated calls agree.
 */
#include "LargeDisk.h"

#include <FileScanKit/TreeTally.h>
#include <algorithm>
#include <fmt/format.h>
#include <iterator>
#include <random>

namespace norvale {
namespace {

// Each pattern has one place for a number. One of them isn't ASCII, so that name searches meet
// such text too.
constexpr const char* fileNames[] = {"IMG_{}.JPG",        "Report {}.pdf", "index-{}.js",          "{}.cache",
                                     "Übersicht {}.docx", "module{}.o",    "Screenshot {}.png",    "Track {}.m4a",
                                     "message-{}.emlx",   "{}.json",       "Holiday movie {}.mov", "notes {}.txt"};

} // namespace

std::shared_ptr<const DiskTree> makeLargeDisk(int entryCount, int inOneFolder) {
    constexpr int usualFileCount = 20;
    std::mt19937 random(7);
    std::exponential_distribution<> childCount(1.0 / 5), fileCount(1.0 / usualFileCount), logSize(0.4);
    TreeTally tally(0);
    // The root must be there before the loop, which starts from row 0.
    tally.directories.push_back({.id = 0, .name = tally.addName("/Disk")});
    int fileTotal = 0;
    // The vector grows inside the loop, so it is walked by index: an iterator or reference could
    // dangle after push_back.
    for (std::size_t row = 0; row < tally.directories.size(); ++row) {
        // Children and files are appended right after this, so the present sizes are where they
        // will start. If the root finds one directory and adds four children, they are 1 to 4, and
        // those of row 1 start at 5.
        DirectoryContent content{.id = static_cast<std::int32_t>(row),
                                 .firstChild = static_cast<std::int32_t>(tally.directories.size()),
                                 .fileStart = static_cast<std::int32_t>(tally.files.size())};
        // Row 1 is the first child of the root.
        auto files = static_cast<int>(fileCount(random)) + (row == 1 ? inOneFolder : 0);
        for (int i = 0; i < files; ++i) {
            auto name = fmt::format(fmt::runtime(fileNames[random() % std::size(fileNames)]), random() % 100'000);
            // Whole blocks of 4096 bytes, two at least. A draw of 2.5 gives 2^2.5 = 5.66, cut to
            // 5, so 6 blocks or 24,576 bytes.
            auto size = (1 + static_cast<std::int64_t>(std::exp2(logSize(random)))) * 4096;
            tally.files.push_back({.name = tally.addName(name), .allocated = size, .logical = size});
            content.allocated += size;
        }
        content.fileCount = files;
        // Directories still to be finished, this one included.
        auto pending = static_cast<int>(tally.directories.size() - row);
        fileTotal += files;
        // Expects 21 more entries from each pending directory. With 3,000,000 files and 90,000
        // pending that makes 4,890,000, so a goal of 5,000,000 allows more children; 100,000
        // pending would not. The total therefore comes near entryCount without meeting it exactly.
        // The first thousand rows get one child more, so the tree can't die out early.
        if (fileTotal + (usualFileCount + 1) * pending < entryCount)
            content.childCount = static_cast<int>(childCount(random)) + (row < 1000);
        // The id must equal the row that push_back gives the directory.
        for (int i = 0; i < content.childCount; ++i)
            tally.directories.push_back({.id = content.firstChild + i,
                                         .parent = content.id,
                                         .name = tally.addName(fmt::format("Folder {}", random() % 10'000))});
        tally.contents.push_back(content);
    }
    // Read before the tally is moved away.
    auto directoryCount = tally.directories.size();
    std::vector<TreeTally> tallies;
    tallies.push_back(std::move(tally));
    return assembleTree(std::move(tallies), directoryCount, {.rootPath = "/Disk"}, mac::ContinuousClock::now());
}

} // namespace norvale

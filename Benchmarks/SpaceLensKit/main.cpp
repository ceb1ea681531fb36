/*
 * Measures scanning, listing, charting, searching and removing, and prints each figure beside its
 * limit. measureScan makes real files in memory and compares a full rescan with a bare listing by
 * system calls. measureLargeDisk needs no files for its tree, which is built directly, and
 * compares the name search with grep. A missed limit is only visible in the output, while a wrong
 * result ends the program through require.
 */
#include "Support/LargeDisk.h"
#include "Support/Limits.h"
#include "Support/Measuring.h"
#include "Support/SampleTree.h"

#include <SpaceLensKit/SpaceLensScan.h>
#include <SpaceLensKit/SpaceListing.h>
#include <SpaceLensKit/SpaceNavigation.h>
#include <SpaceLensKit/SpaceSearch.h>
#include <SpaceLensKit/SunburstLayout.h>
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <string>

// Measures Disk Anatomy beside what the machine can give, or beside the longest time that a person shouldn't notice.
namespace norvale {
namespace {

// The limit is printed, not compared. Flushing shows each figure at once, even through a pipe,
// while the next one is still being measured.
void print(const char* what, double value, const char* unit, double limit) {
    std::printf("%-58s %8.2f %-13s at most %g\n", what, value, unit, limit);
    std::fflush(stdout);
}

/// What the section holds and shows once a place is measured.
struct Map {
    // Must stay the first member: members are initialised in this order, and the other two are
    // built from the scan's tree.
    SpaceLensScan scan;
    SpaceListing listing;
    SunburstLayout chart;

    // value() throws if the scan gives no result, so a Map is always complete.
    explicit Map(const std::string& root) :
        scan(SpaceLensScanner().scan({ScanLocation::Kind::folder, root, "Sample"}).value()),
        listing(buildListing(DiskTree::root, *scan.tree)),
        chart(layoutSunburst(DiskTree::root, *scan.tree)) {}
};

void measureScan(int fileCount) {
    // A file system in memory, so that no disk's speed enters the comparison. The folder goes when
    // the function returns.
    SampleFolder folder("/dev/shm");
    makeTree(folder.path(), fileCount);
    auto root = folder.path().native();
    // Taken once the files are made, so what making them left in use isn't charged to the map.
    auto before = memoryInUse();
    // Optional, so that the map can be destroyed and built anew in the same place.
    std::optional<Map> map(root);
    auto entries = static_cast<double>(map->scan.tree->fileCount() + map->scan.tree->directoryCount());
    // The memory figures are divided by the number of entries, so a file that was missed would
    // distort them.
    require(map->scan.tree->fileCount() == fileCount, "Scan");
    // Growth since `before`, spread over files and folders: 27,000,000 bytes for 540,000 entries
    // are 50 each.
    auto held = [&] { return static_cast<double>(memoryInUse() - before) / entries; };
    std::printf("%d files in memory\n", fileCount);
    print("  memory held after a scan", held(), "bytes/entry", 64);
    // Listing and rescan alternate for ten rounds, with as many threads for the listing as a scan
    // uses by default.
    auto times = medianTimes({[&] { listEverything(root, TreeScanOptions::defaultWorkerCount()); },
                              [&] {
                                  // The old map goes first, else two would be in memory at once
                                  // and the figure after the rescans would include that.
                                  map.reset();
                                  map.emplace(root);
                              }},
                             10);
    // Compared with the first figure, this shows what repeated scans leave behind.
    print("  memory held after ten rescans", held(), "bytes/entry", 64);
    std::printf("  the kernel lists them in %.0f ms, the map is there after %.0f ms\n", times[0] * 1e3, times[1] * 1e3);
    // A ratio holds on fast and slow machines alike: if the kernel needs 500 ms, the map may take
    // 900 ms.
    print("  rescan to map, beside the kernel", times[1] / times[0], "times", 1.8);
}

/// The slowest folder to open, of the large ones and of those with many children.
double slowestFolder(const DiskTree& tree) {
    double slowest = 0;
    // The first 2000 rows are enough for a tree from makeLargeDisk, whose large folder is row 1.
    for (std::int32_t row = 0; row < std::min<std::int64_t>(2000, tree.directoryCount()); ++row) {
        // The first 20 folders get the median of five rounds, the others a single one, which keeps
        // the whole loop short.
        auto time = medianTimes({[&] {
                                    require(buildListing({row}, tree).total >= 0, "Listing");
                                    layoutSunburst({row}, tree);
                                }},
                                row < 20 ? 5 : 1);
        slowest = std::max(slowest, time[0]);
    }
    return slowest;
}

// One name a line, folders before files, as input for grep.
void writeNames(const DiskTree& tree, const std::string& path) {
    std::ofstream names(path, std::ios::binary);
    for (std::int32_t row = 0; row < tree.directoryCount(); ++row)
        names << tree.nameBytes(DiskTree::Directory{row}) << '\n';
    for (std::int32_t row = 0; row < tree.fileCount(); ++row)
        names << tree.nameBytes(DiskTree::File{row}) << '\n';
}

void measureLargeDisk(int entryCount, int inOneFolder) {
    auto tree = makeLargeDisk(entryCount, inOneFolder);
    std::printf("\n%lld entries, %d of them in one folder\n",
                static_cast<long long>(tree->fileCount() + tree->directoryCount()), inOneFolder);
    print("  opening the slowest folder, list and chart", slowestFolder(*tree) * 1e3, "ms", 50);

    // Row 1 is where makeLargeDisk puts the additional files.
    DiskTree::Directory large{1};
    // The listing must end with the entry that gathers the smaller items; std::get throws if it
    // ends with anything else.
    auto smaller = std::get<SmallerItems>(buildListing(large, *tree).entries.back());
    auto opened =
        medianTimes({[&] { require(std::ssize(smaller.items(*tree)) == smaller.count, "Smaller items"); }}, 3);
    print("  its smaller items, in their order", opened[0] * 1e3, "ms", 500);

    SampleFolder folder("/dev/shm");
    auto names = folder.path().native() + "/names";
    writeNames(*tree, names);
    // A word from one of the twelve name patterns, and a letter that is in many names.
    for (std::string query : {"holiday", "e"}) {
        // The names aren't all ASCII, so grep gets a UTF-8 locale to ignore case in, as a name
        // search would have to.
        auto grep = "LC_ALL=C.UTF-8 grep -ci '" + query + "' " + names + " > " + names + "-count";
        // grep succeeds only if a line matched. Its time includes starting a shell.
        auto times = medianTimes({[&] { require(std::system(grep.c_str()) == 0, "grep"); },
                                  [&] { require(SpaceSearch::search(query, *tree)->totalCount > 0, "Search"); }});
        std::printf("  grep -ci %s: %.0f ms\n", query.c_str(), times[0] * 1e3);
        print("  the same as a name search", times[1] * 1e3, "ms", 250);
    }

    // Removes a single file from the largest folder. The tree is const, so every round starts from
    // the same one.
    DiskTree::Removal removal{tree->directoryFiles(large).front(), large};
    auto removing = medianTimes({[&] { tree->removing({&removal, 1}); }});
    print("  the tree without one file, on a worker", removing[0] * 1e3, "ms", 500);
}

} // namespace
} // namespace norvale

int main() {
    norvale::measureScan(500'000);
    norvale::measureLargeDisk(5'000'000, 500'000);
}

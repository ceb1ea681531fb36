/*
 * Times tree and size scans of sample trees against a bare listing with equally many threads and
 * against du, then compares hashing files with hashing memory. Each tree size gives one line of
 * the table whose heading main prints first. The scans' results are checked as they are timed, so
 * a scan that misses files can't pass for a fast one.
 */
#include "Support/Limits.h"
#include "Support/Measuring.h"
#include "Support/SampleTree.h"

#include <FileScanKit/ContentHasher.h>
#include <FileScanKit/FileScanner.h>
#include <FileScanKit/TreeScanner.h>
#include <Files/Attributes.h>
#include <Tasks/Cancellation.h>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <string>
#include <thread>
#include <tuple>
#include <vector>

// Measures the scans beside what the machine can give.
namespace norvale {
namespace {

/// How long a tree scan goes on after it was cancelled half way.
double cancellingTime(const std::string& root, double scanTime) {
    // The task is shared with the scanning thread, whose scope ties the scan to it. A scan of 0.4
    // s is cancelled after 0.2 s, and the time covers both the cancel and the wait for the thread
    // to end. If the scan happens to finish before the cancel, the answer is close to zero.
    auto task = std::make_shared<mac::RunningTask>();
    std::thread scan([&] {
        mac::RunningTask::Scope scope(task);
        TreeScanner().scan(root);
    });
    std::this_thread::sleep_for(std::chrono::duration<double>(scanTime / 2));
    return seconds([&] {
        task->cancel();
        scan.join();
    });
}

void measureScans(int fileCount) {
    SampleFolder folder("/dev/shm");
    makeTree(folder.path(), fileCount);
    auto root = folder.path().native();
    auto treeThreads = TreeScanOptions::defaultWorkerCount();
    auto sizeThreads = ScanOptions().workerCount;

    std::shared_ptr<const DiskTree> tree;
    auto peak = peakMemory([&] { tree = TreeScanner().scan(root).value(); });
    require(tree->fileCount() == fileCount, "Tree scan");
    // Folders count as entries too, so both memory figures are bytes for each file or folder.
    auto entries = static_cast<double>(tree->fileCount() + tree->directoryCount());
    auto stored = static_cast<double>(tree->storageBytes()) / entries;

    // Each listing uses the thread count of the scan that follows it; otherwise the ratios would
    // compare different numbers of threads.
    auto times = medianTimes({
        [&] { listEverything(root, sizeThreads); },
        [&] { require(FileScanner().scan(root)->totals.fileCount == fileCount, "Size scan"); },
        [&] { listEverything(root, treeThreads); },
        [&] { require(TreeScanner().scan(root)->get()->fileCount() == fileCount, "Tree scan"); },
        [&] { require(std::system(("du -s '" + root + "' >/dev/null").c_str()) == 0, "du"); },
    });
    // The names follow the order of the works above, so a work added or moved there has to be
    // moved here too.
    auto [sizeLimit, size, treeLimit, treeTime, du] = std::tuple(times[0], times[1], times[2], times[3], times[4]);
    std::printf("%8d | %5.0f %5.0f %5.2f | %5.0f %5.0f %5.2f | %5.0f %5.2f %5.2f | %5.1f %5.0f | %5.1f\n", fileCount,
                sizeLimit * 1e3, size * 1e3, size / sizeLimit, treeLimit * 1e3, treeTime * 1e3, treeTime / treeLimit,
                du * 1e3, size / du, treeTime / du, stored, static_cast<double>(peak) / entries,
                cancellingTime(root, treeTime) * 1e3);
    std::fflush(stdout);
}

void measureHashing() {
    // 64 files of 4,194,304 bytes, about 268 MB together.
    constexpr std::size_t fileSize = 4 << 20, fileCount = 64;
    SampleFolder folder(std::filesystem::temp_directory_path());
    std::vector<HashRequest> requests;
    for (const auto& path : makeLargeFiles(folder.path(), fileCount, fileSize))
        requests.push_back({path, mac::fileStatus(path)->fileID, fileSize});

    ContentHasher hasher;
    auto times = medianTimes({
        [&] { hashMemory(fileCount * fileSize / static_cast<std::size_t>(hasher.workerCount), hasher.workerCount); },
        [&] { require(hasher.hash(requests, HashScope::whole)->front().digest(), "Hashing"); },
    });
    // Megabytes are millions of bytes here. With 8 workers, 0.2 s gives 268.4 / 0.2 / 8, about 168
    // MB/s for each.
    auto rate = [&](double time) { return fileCount * fileSize / 1e6 / time / hasher.workerCount; };
    std::printf("\nSHA-256, MB/s for each of %d workers: memory %.0f, files %.0f, that is %.0f%%\n", hasher.workerCount,
                rate(times[0]), rate(times[1]), 100 * rate(times[1]) / rate(times[0]));
}

} // namespace
} // namespace norvale

/// Numbers of files as arguments, instead of the usual ones.
int main(int count, char** arguments) {
    std::vector<int> sizes{100'000, 500'000, 2'000'000};
    // Any argument replaces the whole usual list instead of adding to it.
    if (count > 1) sizes.clear();
    for (int i = 1; i < count; ++i)
        sizes.push_back(std::atoi(arguments[i]));

    std::printf("Milliseconds; the limit is the kernel's for the same number of threads\n"
                "         | size scan         | tree scan         | du -s             | bytes/entry | time to\n"
                "   files | limit  scan ratio | limit  scan ratio |  time  size  tree |  tree  peak | cancel\n");
    for (int size : sizes)
        norvale::measureScans(size);
    norvale::measureHashing();
}

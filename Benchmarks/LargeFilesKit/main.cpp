#include "Support/Measuring.h"
#include "Support/SampleTree.h"

#include <FileScanKit/FileScanner.h>
#include <LargeFilesKit/LargeFileFinder.h>

#include <cstdio>

// Measures a search for large files beside a size scan of the same place: nearly all of either is the walk.
int main() {
    using namespace norvale;
    constexpr int fileCount = 500'000;
    const SampleFolder folder("/dev/shm");
    makeTree(folder.path(), fileCount);
    const std::string root = folder.path().native();
    const LargeFileFinder finder;

    const auto times = medianTimes({
        [&] { require(FileScanner().scan(root)->totals.fileCount == fileCount, "Size scan"); },
        [&] { require(finder.find(root, "/Users/nobody")->report.filesScanned == fileCount, "Search"); },
    });
    std::printf("%d small files: size scan %.0f ms, search for large files %.0f ms, %.2f times as long (limit 1.10)\n",
                fileCount, times[0] * 1e3, times[1] * 1e3, times[1] / times[0]);
}

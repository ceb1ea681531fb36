#include <gtest/gtest.h>

#include <Support/TempFolder.h>
#include <Tasks/MainQueue.h>
#include <Views/Screen.h>
#include <Views/Views.h>

using namespace mac;

TEST(FilePreview, ShowsTheLatestFileOnceAWorkerHasReadIt) {
    TempFolder folder;
    std::string first = folder.write("a.txt", "Apples"), second = folder.write("b.txt", "Pears");
    Observed<std::string> path = first;
    struct Preview {
        Observed<std::string>* path;
        View body(Context&) const { return FilePreview{*path}; }
    };
    Screen screen(Preview{&path});
    path = second;
    EXPECT_FALSE(screen.shows("Apples"));
    MainQueue::runUntil([&] { return screen.shows("Pears"); });
    path = first;
    EXPECT_FALSE(screen.shows("Pears"));
    MainQueue::runUntil([&] { return screen.shows("Apples"); });
}

/// Such as the disk of a virtual machine.
TEST(FilePreview, ReadsNoFileThatIsHugeOnPaper) {
    TempFolder folder;
    std::string disk = folder.write("disk.img", "");
    std::filesystem::resize_file(disk, 1ULL << 40);
    Screen screen(FilePreview{disk});
    MainQueue::runUntil([&] { return screen.shows("IMG document · 1.1 TB"); });
}

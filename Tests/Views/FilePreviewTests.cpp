/*
 * Puts file previews on a Screen and checks what they show. The contents arrive through the main
 * queue, so a test has to turn it with runUntil before it can expect them. The last test paints
 * the open panel into a picture and reads its pixels.
 */
#include <gtest/gtest.h>

#include <Files/Attributes.h>
#include <Support/TempFolder.h>
#include <Tasks/MainQueue.h>
#include <Views/Screen.h>
#include <Views/ViewTree.h>
#include <Views/Views.h>

#include <QImage>
#include <QPainter>

#include <fcntl.h>
#include <sys/stat.h>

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
    // No turn of the queue lies between the change and this check, so the old text has to go at
    // once and not when the new one arrives.
    EXPECT_FALSE(screen.shows("Apples"));
    MainQueue::runUntil([&] { return screen.shows("Pears"); });
    path = first;
    EXPECT_FALSE(screen.shows("Pears"));
    MainQueue::runUntil([&] { return screen.shows("Apples"); });
}

TEST(FilePreview, LeavesTheDateOfTheLastUse) {
    TempFolder folder;
    const std::string files[] = {folder.write("a.txt", "Apples"), folder.write("b.png", "no picture")};
    const timespec longAgo[2] = {{1'000'000'000, 0}, {1'000'000'000, 0}};
    for (const std::string& file : files) {
        ASSERT_EQ(::utimensat(AT_FDCWD, file.c_str(), longAgo, 0), 0);
        Screen screen(FilePreview{file});
        MainQueue::runUntil([&] { return screen.shows("Apples") || screen.shows("no picture"); });
        // Showing the file has read it, yet its access time is still the one set above.
        EXPECT_EQ(fileStatus(file)->accessed, fileDate(1'000'000'000, 0)) << file;
    }
}

/// Such as the disk of a virtual machine.
TEST(FilePreview, ReadsNoFileThatIsHugeOnPaper) {
    TempFolder folder;
    std::string disk = folder.write("disk.img", "");
    // This sets only the length: 2^40 is 1,099,511,627,776 bytes, which the preview rounds to 1.1
    // TB.
    std::filesystem::resize_file(disk, 1ULL << 40);
    Screen screen(FilePreview{disk});
    MainQueue::runUntil([&] { return screen.shows("IMG document · 1.1 TB"); });
}

TEST(FilePreview, ItsButtonsShowThatTheyHaveTheKeyboard) {
    Observed<std::optional<std::string>> shown;
    const View page = View(Color::white).filePreview(shown, {"/a.txt", "/b.txt"});
    Screen screen(page.environment(env::focusRing, Color(0xFF0000)), {400, 300});
    const auto hasRing = [&](const std::string& button) {
        QImage picture(400, 300, QImage::Format_RGB32);
        QPainter painter(&picture);
        screen.tree().paint(painter);
        const Rect frame = screen.find(button)->frame;
        // One pixel inside the left edge, at half height, lies on the ring if there is one.
        return picture.pixelColor(int(frame.x) + 1, int(frame.center().y)) == Qt::red;
    };
    shown = "/a.txt";
    ASSERT_TRUE(screen.shows("Quick Look"));
    for (const char* button : {"Close", "Previous", "Next"}) {
        // Looking before the Tab as well proves that the key brought the ring.
        EXPECT_FALSE(hasRing(button)) << button;
        screen.key(Key::tab);
        EXPECT_TRUE(hasRing(button)) << button;
    }
}

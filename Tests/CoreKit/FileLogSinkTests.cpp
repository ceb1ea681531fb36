/*
 * Writes log lines through a FileLogSink into a temporary folder and reads the file back. The
 * tests cover the form of a line, the change to a new file when the old one has grown too large, a
 * sink that is switched off, and several threads writing at once. Where lines are read back, flush
 * comes before the reading.
 */
#include <CoreKit/FileLogSink.h>
#include <Support/TempFolder.h>

#include <gmock/gmock.h>
#include <thread>
#include <vector>

namespace norvale {
namespace {

TEST(FileLogSink, WritesWholeLinesInOrder) {
    TempFolder folder;
    // The old text has no line end. The sink must add one first, or its first line would be glued
    // to "cut off".
    folder.write("Logs/Norvale/app.log", "cut off");
    FileLogSink sink(folder / "Logs/Norvale", "app.log", true);
    // A line break inside a message is followed by a tab, so a line that starts with a time is the
    // start of an entry.
    sink.write(LogLevel::debug, "delete", "first\nsecond");
    sink.write(LogLevel::error, "a [b]", "third");
    sink.flush();
    std::string time = R"([0-9]{4}-[0-9]{2}-[0-9]{2} [0-9]{2}:[0-9]{2}:[0-9]{2}\.[0-9]{3} )";
    EXPECT_THAT(folder.read("Logs/Norvale/app.log"), testing::MatchesRegex("cut off\n" + time +
                                                                           R"(\[DEBUG\] \[delete\] first)"
                                                                           "\n\tsecond\n" +
                                                                           time + R"(\[ERROR\] \[a \[b\]\] third
)"));
}

TEST(FileLogSink, KeepsOneOldGeneration) {
    // This is 5 * 1024 * 1024 bytes. A file of exactly this size stays, and one byte more moves it
    // to app.1.log, replacing "older".
    constexpr std::size_t largest = 5'242'880;
    TempFolder folder;
    folder.write("app.1.log", "older");
    folder.write("app.log", std::string(largest, 'x'));
    {
        FileLogSink sink(folder.path(), "app.log", true);
    }
    EXPECT_EQ(folder.read("app.1.log"), "older");

    folder.write("app.log", std::string(largest + 1, 'x'));
    {
        // Opening the sink is enough to change files; nothing is written here, so the new app.log
        // is empty.
        FileLogSink sink(folder.path(), "app.log", true);
    }
    EXPECT_EQ(folder.read("app.1.log").size(), largest + 1);
    EXPECT_EQ(folder.read("app.log"), "");
}

TEST(FileLogSink, MakesNothingWhenItIsOff) {
    TempFolder folder;
    FileLogSink sink(folder / "Logs", "app.log", false);
    sink.write(LogLevel::info, "app", "line");
    sink.flush();
    EXPECT_FALSE(folder.has("Logs"));
    // The address is given even though neither file nor folder exists.
    EXPECT_EQ(sink.fileURL(), folder / "Logs/app.log");
}

TEST(FileLogSink, OfATestIsNotTheSystems) {
    EXPECT_FALSE(FileLogSink::shared().fileURL().starts_with(FileLogSink::systemLogDirectory()));
}

TEST(FileLogSink, TakesLinesFromManyThreads) {
    TempFolder folder;
    FileLogSink sink(folder.path(), "app.log", true);
    {
        // The threads are joined when this block ends, so the flush below comes after the last
        // write.
        std::vector<std::jthread> threads;
        for (int thread = 0; thread < 4; ++thread)
            threads.emplace_back([&] {
                for (int line = 0; line < 250; ++line)
                    sink.write(LogLevel::info, "test", "the same line");
            });
    }
    sink.flush();
    auto text = folder.read("app.log");
    int whole = 0;
    // A line torn apart by another thread would not match, so only whole ones count towards 4 *
    // 250 = 1000. Stepping on by one keeps find from returning the same place again.
    for (std::size_t at = 0; (at = text.find(" [INFO] [test] the same line\n", at)) != std::string::npos; ++at)
        ++whole;
    EXPECT_EQ(whole, 1000);
}

} // namespace
} // namespace norvale

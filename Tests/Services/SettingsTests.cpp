/*
 * Checks that settings reach their file at once and survive damage, failed reads and simultaneous
 * changes. There is no call to save: a value set through one Settings object must be visible to
 * the next one made for the same file. The test home has to exist before Settings::standard() is
 * called, because the path is taken from it.
 */
#include <Data/PropertyList.h>
#include <Services/Settings.h>
#include <Support/TestHome.h>

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <thread>
#include <vector>

namespace {

TEST(Settings, KeepWhatWasSet) {
    TestHome home;
    auto settings = mac::Settings::standard();
    settings.setBoolean("yes", true);
    settings.setInteger("big", 1'000'000'000'000);
    settings.setNumber("half", 0.5);
    settings.setNumber("two", 2.0);
    settings.setText("name", "Ada");
    // The length is given because the text would otherwise end at its zero byte.
    settings.setData("bytes", std::string_view("\0\xff", 2));
    settings.setText("gone", "soon");
    settings.remove("gone");

    EXPECT_TRUE(settings.path().starts_with(home / "Library/Preferences/"));
    auto again = mac::Settings::standard();
    EXPECT_EQ(again.boolean("yes"), true);
    EXPECT_EQ(again.integer("big"), 1'000'000'000'000);
    EXPECT_EQ(again.number("half"), 0.5);
    // A number is returned as an integer only if nothing is lost: 2.0 gives 2, but 0.5 gives
    // nothing.
    EXPECT_EQ(again.integer("half"), std::nullopt);
    EXPECT_EQ(again.integer("two"), 2);
    EXPECT_EQ(again.text("name"), "Ada");
    EXPECT_EQ(again.integer("name"), std::nullopt);
    EXPECT_EQ(again.data("bytes"), std::string("\0\xff", 2));
    EXPECT_EQ(again.text("gone"), std::nullopt);
}

TEST(Settings, ADamagedFileIsKeptBesideTheNewOne) {
    TestHome home;
    mac::Settings settings(home.write("settings.plist", "<plist><dict><key>"));
    EXPECT_EQ(settings.text("name"), std::nullopt);
    // The first change writes a new file, and the unreadable one must be kept under another name
    // instead of being overwritten.
    settings.setText("name", "Ada");
    EXPECT_EQ(settings.text("name"), "Ada");
    EXPECT_EQ(home.read("settings.plist.damaged"), "<plist><dict><key>");
}

TEST(Settings, AFileThatCannotBeReadJustNowStays) {
    TestHome home;
    mac::Settings settings(home / "settings.plist");
    settings.setText("name", "Ada");
    rlimit before{};
    getrlimit(RLIMIT_NOFILE, &before);
    // With a soft limit of 0 no further file can be opened. The hard limit stays as it was, so
    // that the soft one can be raised again afterwards.
    rlimit none{0, before.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    // This change must be dropped: a file written without knowing the old contents would lose the
    // other settings.
    settings.setText("name", "Grace");
    setrlimit(RLIMIT_NOFILE, &before);
    EXPECT_EQ(settings.text("name"), "Ada");
}

TEST(Settings, ChangesAtTheSameTimeAreAllKept) {
    TestHome home;
    {
        // The threads are joined at the end of this block, so all changes are done before the
        // check. A change that reads the file and writes it back without a lock could lose a
        // neighbour's key.
        std::vector<std::jthread> threads;
        for (int thread = 0; thread < 8; ++thread)
            threads.emplace_back([thread] { mac::Settings::standard().setInteger(std::to_string(thread), thread); });
    }
    for (int thread = 0; thread < 8; ++thread)
        EXPECT_EQ(mac::Settings::standard().integer(std::to_string(thread)), thread);
}

} // namespace

#include <CommonUI/TrashHistoryView.h>

#include <Support/TestHome.h>
#include <Views/Screen.h>
#include <filesystem>
#include <gtest/gtest.h>

using namespace norvale;

TEST(TrashHistoryViewTest, OffersOnlyWhatIsStillPossible) {
    TestHome home;
    TrashHistoryModel model("history.json", LogChannel{"test"}, TrashNoun::item, [] { return TrashRestorer(); });
    Screen screen(TrashHistoryView{model, [] {}});
    screen.settle();
    EXPECT_TRUE(screen.shows("Items you move to the Trash here appear in this list. You can put them back while they "
                             "are in the Trash."));

    TrashRecord record{.id = mac::Uuid::random()};
    for (std::string name : {"a", "b"})
        record.files.push_back({home / name, home.write(".Trash/" + name, name), 1});
    model.add(record);
    screen.settle();
    EXPECT_TRUE(screen.find("Put Back")->words.isEnabled);

    std::filesystem::remove(record.files[0].trashed);
    model.setNotice("Something was put back.");
    screen.settle();
    EXPECT_TRUE(screen.shows("Some of these items are no longer in the Trash."));
    EXPECT_FALSE(screen.press("Put Back"));

    std::filesystem::remove(record.files[1].trashed);
    model.setNotice(std::nullopt);
    screen.settle();
    EXPECT_TRUE(screen.press("Remove from List"));
    EXPECT_TRUE(model.records().empty());
}

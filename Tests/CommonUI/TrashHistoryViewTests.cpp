/*
 * Checks that the history view offers for each record only what the state of its files allows. The
 * model finds that state out in the background, so each step changes the record or the files,
 * waits for the expected answer and only then looks at the screen. The second test clicks fast on
 * one spot while the list shrinks under the pointer.
 */
#include <CommonUI/TrashHistoryView.h>

#include <Support/TestHome.h>
#include <Views/AppActivity.h>
#include <Views/Screen.h>
#include <Views/ViewTree.h>
#include <filesystem>
#include <gtest/gtest.h>

using namespace norvale;

TEST(TrashHistoryViewTest, OffersOnlyWhatIsStillPossible) {
    TestHome home;
    // Nothing is put back in this test, so a default restorer will do.
    TrashHistoryModel model("history.json", LogChannel{"test"}, TrashNoun::item, [](auto&) { return TrashRestorer(); });
    Screen screen(TrashHistoryView{model, [] {}});
    screen.settle();
    EXPECT_TRUE(screen.shows("Items you move to the Trash here appear in this list. You can put them back while they "
                             "are in the Trash."));

    // A worker looks after the files.
    const auto settle = [&](TrashRecord::Availability::Kind expected) {
        mac::MainQueue::runUntil([&] {
            // Empty until the worker has answered. Comparing the kind also passes over an answer
            // that is left from the step before.
            const auto seen = model.availability(model.records().front());
            return seen && seen->kind == expected;
        });
        screen.settle();
    };
    using enum TrashRecord::Availability::Kind;

    TrashRecord record{.id = mac::Uuid::random()};
    for (std::string name : {"a", "b"})
        record.files.push_back({home / name, home.write(".Trash/" + name, name), 1});
    model.add(record);
    settle(inTrash);
    EXPECT_TRUE(screen.find("Put Back")->words.isEnabled);

    record.files[0].trashed = "/Volumes/Elsewhere/.Trashes/501/a";
    // The id is the same, so this replaces the entry and doesn't add a second one.
    model.add(record);
    settle(diskMissing);
    EXPECT_TRUE(screen.shows("The disk “Elsewhere” isn't connected."));
    // One file on a missing disk is enough to block the whole record, though the other is still in
    // the Trash.
    EXPECT_FALSE(screen.press("Put Back"));

    record.files[0].trashed = home / ".Trash/a";
    model.add(record);
    std::filesystem::remove(record.files[0].trashed);
    settle(partial);
    EXPECT_TRUE(screen.shows("Some of these items are no longer in the Trash."));
    EXPECT_FALSE(screen.press("Put Back"));

    std::filesystem::remove(record.files[1].trashed);
    // The model wasn't told that the file went. The app becoming active is what makes it look
    // again.
    noteAppActive();
    settle(gone);
    EXPECT_TRUE(screen.press("Remove from List"));
    mac::MainQueue::runUntil([&] { return model.records().empty(); });
}

TEST(TrashHistoryViewTest, QuickClicksRemoveOneEntryAfterTheOther) {
    TestHome home;
    TrashHistoryModel model("history.json", LogChannel{"test"}, TrashNoun::file, [](auto&) { return TrashRestorer(); });
    // These files are never written, so each record has only "Remove from List" to offer.
    for (std::string name : {"a", "b", "c"})
        model.add({.id = mac::Uuid::random(), .files = {{home / name, home / (".Trash/" + name), 1}}});
    Screen screen(TrashHistoryView{model, [] {}});
    // Waits for all three answers, since a row can still change until its own has come.
    mac::MainQueue::runUntil([&] {
        return std::ranges::all_of(model.records(),
                                   [&](auto& record) { return model.availability(record).has_value(); });
    });
    screen.settle();
    // Taken once and kept: after each removal the next entry must have moved up to this very spot.
    const mac::Point at = screen.find("Remove from List")->frame.center();
    for (int click = 1; click <= 3; ++click) {
        // The click count goes up to 3, as in a fast triple click, yet each press has to work as a
        // click of its own.
        screen.tree().pointerPressed({.location = at, .clicks = click});
        screen.tree().pointerReleased({.location = at, .clicks = click});
        mac::MainQueue::runUntil([&] { return int(model.records().size()) == 3 - click; });
        EXPECT_EQ(model.records().size(), std::size_t(3 - click));
        // Lays the shorter list out before the next click.
        screen.settle();
    }
}

/*
 * Shows the outcome of a move to the Trash on a Screen and looks for the exact texts. A table
 * covers removals without a history record, and a second loop covers one removal whose record is
 * either whole or has shrunk since. Both use the same history model.
 */
#include <CommonUI/TrashRemovalViews.h>

#include <Support/TestHome.h>
#include <Views/Screen.h>
#include <gtest/gtest.h>

using namespace norvale;

TEST(TrashResultViewTest, SaysWhatWasMovedAndWhatWasNot) {
    TestHome home;
    TrashHistoryModel trash("history.json", LogChannel{"test"}, TrashNoun::file, [](auto&) { return TrashRestorer(); });
    struct {
        TrashRemoval removal;
        std::vector<std::string> texts;
    } cases[] = {
        {{.dryRun = true, .handledPaths = {"/a"}, .freedBytes = 2000},
         {"Dry run: 1 copy would be moved", "2 kB will be freed when you empty the Trash."}},
        {{.handledPaths = {"/a"}, .freedBytes = 2000}, {"Moved 1 copy to the Trash"}}, // and put back since
        {{.problems = {{"a.txt", "It is in use."}, {"b.txt", "It is gone."}}, .notTriedCount = 3},
         {"Nothing was moved", "Stopped. 3 checked copies were not moved.", "Not moved", "a.txt: It is in use.",
          "b.txt: It is gone."}},
    };
    for (const auto& [removal, texts] : cases) {
        // The record is null in this loop, so Put Back is never expected, and the note on freed
        // space only for a dry run.
        Screen screen(TrashResultView{removal, TrashNoun::copy, nullptr, trash, [] {}}, {440, 400});
        for (const auto& text : texts)
            EXPECT_TRUE(screen.shows(text)) << text;
        EXPECT_EQ(screen.shows("Not moved"), !removal.problems.empty());
        EXPECT_FALSE(screen.shows("Put Back"));
        EXPECT_EQ(screen.shows("2 kB will be freed when you empty the Trash."), removal.dryRun);
    }

    const TrashRecord moved{.files = {{"/a"}, {"/b"}}}, rest{.files = {{"/b"}}};
    const TrashRemoval removal{.handledPaths = {"/a", "/b"}, .freedBytes = 2000, .record = moved};
    for (const TrashRecord* record : {&moved, &rest}) {
        Screen screen(TrashResultView{removal, TrashNoun::copy, record, trash, [] {}}, {440, 400});
        EXPECT_TRUE(screen.shows("Put Back"));
        // rest no longer holds /a, so the 2000 bytes counted for both files do not apply any more
        // and the note has to go.
        EXPECT_EQ(screen.shows("2 kB will be freed when you empty the Trash."), record == &moved);
    }
}

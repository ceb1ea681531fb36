/*
 * Puts sheets up and takes them down by changing the Observed values that they are bound to, and
 * checks what can be seen, pressed or typed meanwhile. The callbacks write to a log, so its text
 * proves both what ran and in which order. The Sheets tests switch motion off and see a sheet come
 * and go at once. The SheetQueue tests that watch a sheet slide leave motion on and wait on the
 * main queue for a phase: up, leaving or none. Where the keyboard goes back to after a sheet is
 * checked in both groups.
 */
#include <gtest/gtest.h>

#include <Tasks/MainQueue.h>
#include <Views/List.h>
#include <Views/Screen.h>
#include <Views/SheetQueue.h>
#include <Views/ViewTree.h>
#include <Views/Views.h>
#include <Views/WindowLayers.h>

using namespace mac;

namespace {

struct Session {
    Observed<bool> confirms;
    Observed<std::optional<std::string>> notice;
    Observed<bool> hasSection = true;
    std::string log;
};

// Each action is given twice, to the button and to its key, so Escape does what "Cancel" does and
// Return what "Clean" does.
View dialog(const std::string& title, std::function<void()> confirm, std::function<void()> cancel) {
    return VStack({Text(title), Button("Cancel", cancel).keyboardShortcut(Key::escape, cancel),
                   Button("Clean", confirm).keyboardShortcut(Key::returnKey, confirm)});
}

struct Section {
    Session& session;

    View body(Context&) const {
        // The closures below copy this pointer, so the session has to outlive the screen.
        auto* s = &session;
        auto confirmation = [=] {
            return dialog(
                "Clean now?",
                [=] {
                    // The value is read before it is cleared. A confirmation that arrives after
                    // the sheet was already told to go would log "clean too late".
                    s->log += s->confirms ? "clean " : "clean too late ";
                    s->confirms = false;
                },
                [=] { s->confirms = false; });
        };
        auto notice = [=](const std::string& text) {
            return VStack({Text(text), Button("OK", [=] { s->notice = std::nullopt; })});
        };
        return VStack({Text("Section"), Button("Scan", [=] { s->log += "scan "; })})
            .keyboardShortcut(Key::returnKey, [=] { s->log += "behind "; })
            .sheet(session.confirms, confirmation, [=] { s->log += "dismissed "; })
            .sheet(session.notice, notice, [=] { s->log += "read "; });
    }
};

struct Sheets : testing::Test {
    Session session;
    // Declared after the session that it shows, so it is destroyed first. With reduced motion a
    // sheet does not slide, and the tests need not wait for it.
    Screen screen{
        View(when(true, [this] { return Root{session}; })), {800, 600}, Environment().with(env::reduceMotion, true)};

    struct Root {
        Session& session;
        // Without the section, the view that presents the sheets leaves the tree as well.
        View body(Context&) const { return session.hasSection ? View(Section{session}) : View(Text("Elsewhere")); }
    };
    bool isUp() {
        // The sheet follows its value only once the tree has been updated.
        screen.settle();
        return screen.tree().layers().sheets->isUp();
    }
};

struct PreviewedFile {
    Observed<std::optional<std::string>> previewed;
    Observed<bool> isAsking;
    std::string log;
    // The button is what holds the keyboard in these tests: "film" in the log means that Space has
    // reached it.
    Screen screen{Button("Film", [this] { log += "film "; })
                      .filePreview(previewed)
                      .sheet(isAsking, [] { return View(Text("Move it?")); }),
                  {800, 600},
                  Environment().with(env::reduceMotion, true)};
};

} // namespace

TEST_F(Sheets, NothingBehindASheetIsReached) {
    EXPECT_TRUE(screen.press("Scan"));
    session.confirms = true;
    ASSERT_TRUE(screen.shows("Clean now?"));
    EXPECT_EQ(screen.find("Clean now?")->words.role, Role::dialog) << "named by its title";
    EXPECT_TRUE(isUp());
    EXPECT_FALSE(screen.press("Scan"));
    // Return is bound on the page too. The log has "clean" and no "behind", so just the sheet has
    // taken it, and "dismissed" follows the action that closed it.
    screen.key(Key::returnKey);
    EXPECT_FALSE(isUp());
    EXPECT_TRUE(screen.press("Scan"));
    EXPECT_EQ(session.log, "scan clean dismissed scan ");
}

TEST_F(Sheets, OneLiesAboveThePreviewOfTheFileThatItAsksAbout) {
    PreviewedFile file;
    auto& list = file.screen;
    list.key(Key::tab);
    file.previewed = "/film.mov";
    ASSERT_TRUE(list.shows("Quick Look"));
    file.isAsking = true;
    ASSERT_TRUE(list.shows("Move it?"));
    // "Close" belongs to the preview, which now lies behind the sheet.
    EXPECT_FALSE(list.press("Close"));
    // The preview goes first, from beneath the sheet. The keyboard then has to return to the
    // button, past both of them.
    file.previewed = std::nullopt;
    list.settle();
    file.isAsking = false;
    list.settle();
    list.key(Key::space);
    EXPECT_EQ(file.log, "film ") << "the keyboard is where it was before both";
}

TEST_F(Sheets, OneDoesNotGiveTheKeyboardToWhatHadItBeforeAnEarlierPreview) {
    PreviewedFile file;
    auto& list = file.screen;
    list.key(Key::tab);
    for (auto path : {std::optional<std::string>("/film.mov"), std::optional<std::string>()}) {
        file.previewed = path;
        list.settle();
    }
    // The preview has come and gone and given the keyboard back. Now nothing has it, and the sheet
    // must restore just that, not the button remembered for the preview.
    list.tree().focus(nullptr);
    for (bool isUp : {true, false}) {
        file.isAsking = isUp;
        list.settle();
    }
    list.key(Key::space);
    EXPECT_EQ(file.log, "");
}

TEST_F(Sheets, OneGivesTheKeyboardToTheListOfARowThatHasGone) {
    struct Files {
        Observed<std::vector<std::string>> names = std::vector<std::string>{"Film", "Song"};
        Observed<std::set<std::string>> selection;
        Observed<bool> isAsking;
    } files;
    struct Page {
        Files& files;
        View body(Context&) const {
            auto row = [](const std::string& name) { return Button(name, [] {}); };
            return View(List<std::string>(files.selection).rows(files.names, std::identity(), row))
                .sheet(files.isAsking, [] { return View(Text("Move it?")); });
        }
    };
    Screen list(Page{files}, {800, 600}, Environment().with(env::reduceMotion, true));
    // Tab reaches the list, Down selects "Film", and the second Tab moves on to the button inside
    // that row.
    for (Key key : {Key::tab, Key::down, Key::tab})
        list.key(key);
    files.isAsking = true;
    list.settle();
    // The button that had the keyboard goes while the sheet is up, so there is nothing left to
    // give it back to but the list around it.
    files.names = std::vector<std::string>{"Song"};
    list.settle();
    files.isAsking = false;
    list.settle();
    list.key(Key::down);
    EXPECT_EQ(*files.selection, std::set<std::string>{"Song"});
}

TEST_F(Sheets, EscapePressesCancel) {
    session.confirms = true;
    screen.settle();
    screen.key(Key::escape);
    EXPECT_FALSE(isUp());
    // "Cancel" logs nothing of its own, and the end of the sheet is logged once.
    EXPECT_EQ(session.log, "dismissed ");
}

TEST_F(Sheets, TheNextOneWaits) {
    session.confirms = true;
    screen.settle();
    // The notice is set while the confirmation is up, so it waits until that has gone.
    session.notice = "Two items were skipped.";
    EXPECT_TRUE(screen.shows("Clean now?"));
    EXPECT_FALSE(screen.shows("Two items were skipped."));
    screen.press("Cancel");
    EXPECT_TRUE(screen.shows("Two items were skipped."));
    session.notice = "Three items were skipped.";
    EXPECT_TRUE(screen.shows("Three items were skipped.")) << "a changed notice changes its texts in place";
    // No "read" yet: the new text has changed the sheet that was up and not replaced it.
    EXPECT_EQ(session.log, "dismissed ");
    screen.press("OK");
    EXPECT_FALSE(isUp());
    EXPECT_EQ(session.log, "dismissed read ");
}

TEST_F(Sheets, OneThatIsHigherThanTheWindowScrolls) {
    // The binding is constant, so this sheet stays up whatever is pressed.
    Screen low(
        Text("Content").sheet(
            Binding<bool>::constant(true),
            [] { return View(VStack({Text("Title"), View(Color::red).frame(300, 400), Button("Done", [] {})})); }),
        {600, 300}, Environment().with(env::reduceMotion, true));
    EXPECT_GE(low.find("Title")->frame.y, 28) << "below the title bar";
    // The block of 400 points alone is higher than the window, so "Done" begins below the lower
    // edge of 300 and comes into sight by scrolling.
    EXPECT_GT(low.find("Done")->frame.y, 300);
    low.tree().scrolled({300, 150}, {0, 400});
    EXPECT_LT(low.find("Done")->frame.bottom(), 300);
}

TEST_F(Sheets, OneThatIsNearlyAsHighAsTheWindowLeavesTheTitleBarFree) {
    // Below the title bar 500 - 28 = 472 points are left. 440 and 465 fit, 490 does not, and the
    // panel has to stay between 28 and 500 in each case.
    for (double height : {440, 465, 490}) {
        const auto sheet = [height] { return Text("Title").frame(300, height); };
        Screen low(Text("Content").sheet(Binding<bool>::constant(true), sheet), {600, 500},
                   Environment().with(env::reduceMotion, true));
        const Rect panel = low.find("Title")->frame;
        EXPECT_GE(panel.y, 28) << height;
        EXPECT_LE(panel.bottom(), 500) << height;
    }
}

TEST_F(Sheets, TearingAViewDownIsNoDismissal) {
    session.confirms = true;
    EXPECT_TRUE(isUp());
    session.hasSection = false;
    EXPECT_TRUE(screen.shows("Elsewhere"));
    EXPECT_FALSE(isUp());
    // The value is not touched and the callback does not run, so the sheet comes up again as soon
    // as the section is back.
    EXPECT_TRUE(session.confirms);
    EXPECT_EQ(session.log, "");
    session.hasSection = true;
    EXPECT_TRUE(screen.shows("Clean now?")) << "it is back with its view";
}

TEST(SheetQueue, KeepsItsTextsWhileItSlidesAway) {
    Session session;
    // Motion is left on here, so the sheet passes through the phase in which it slides away.
    Screen screen(Section{session});
    session.notice = "Two items were skipped.";
    screen.settle();
    screen.press("OK");
    auto& sheets = *screen.tree().layers().sheets;
    EXPECT_EQ(sheets.phase(), SheetQueue::Phase::leaving);
    // The sheet still has content to draw, although its notice is already empty.
    EXPECT_FALSE(sheets.content().isNothing());
    EXPECT_FALSE(screen.shows("Two items were skipped.")) << "seen, but no longer there to be used";
    EXPECT_TRUE(screen.press("Scan"));
    MainQueue::runUntil([&] { return sheets.phase() == SheetQueue::Phase::none; });
    // "Scan" was pressed while the sheet was sliding, and "read" comes after it: the callback has
    // not run at the press on "OK".
    EXPECT_EQ(session.log, "scan read ");
}

TEST(SheetQueue, TakesNoKeysWhileItSlidesAway) {
    Session session;
    Screen screen(Section{session});
    // Puts the keyboard on "Scan". The second Tab, below, moves it about inside the sheet.
    screen.key(Key::tab);
    session.confirms = true;
    screen.settle();
    screen.key(Key::tab);
    screen.key(Key::escape);
    ASSERT_EQ(screen.tree().layers().sheets->phase(), SheetQueue::Phase::leaving);
    // The sheet is still in sight, but Return already goes to the page.
    screen.key(Key::returnKey);
    EXPECT_EQ(session.log, "behind ");
    screen.key(Key::space);
    EXPECT_EQ(session.log, "behind scan ") << "the keyboard is back where it was";

    // Asks again before the old sheet has gone, so the queue has to finish with that one and bring
    // up the next.
    session.confirms = true;
    MainQueue::runUntil([&] { return screen.tree().layers().sheets->phase() == SheetQueue::Phase::up; });
    session.log.clear();
    screen.key(Key::returnKey);
    screen.key(Key::returnKey);
    // The first Return confirms in the new sheet; the second comes while that slides away and
    // reaches the page.
    EXPECT_EQ(session.log, "clean behind ");
}

TEST(SheetQueue, ASecondQuickReturnDoesNotConfirmWhatTheFirstOpened) {
    Session session;
    Screen screen(Section{session});
    screen.key(Key::returnKey);
    session.confirms = true;
    MainQueue::runUntil([&] { return screen.tree().layers().sheets->phase() == SheetQueue::Phase::up; });
    // With true as its second argument, the key neither confirms nor goes through to the page. The
    // plain Return after it confirms.
    screen.tree().keyPressed({Key::returnKey, {}}, true);
    EXPECT_EQ(session.log, "behind ");
    screen.key(Key::returnKey);
    EXPECT_EQ(session.log, "behind clean ");
}

TEST(SheetQueue, ALeavingSheetIsNotBuiltAgain) {
    struct Removal {
        Observed<int>* files;
        std::string* log;
        View body(Context& context) const {
            // This state starts anew with each new sheet, so the text shows whether the old one
            // was kept.
            auto isDone = context.state(false);
            return VStack({Text(isDone ? "Done" : "Move " + std::to_string(*files) + " files?"),
                           Button("Move", [=] { isDone = true; })})
                .onAppear([log = log] { *log += "appeared "; });
        }
    };
    struct Page {
        Observed<bool>* isAsking;
        Observed<int>* files;
        std::string* log;
        View body(Context&) const {
            // Copies the Page, that is its three pointers, so the closure does not depend on the
            // Page that made it.
            return Text("Page").sheet(*isAsking, [*this] { return View(Removal{files, log}); });
        }
    };
    Observed<bool> isAsking = true;
    Observed<int> files = 3;
    std::string log;
    Screen screen(Page{&isAsking, &files, &log});
    screen.press("Move");
    EXPECT_TRUE(screen.shows("Done"));
    auto& sheets = *screen.tree().layers().sheets;
    auto textsInSheet = [&] {
        // What is drawn, though out of reach.
        std::string texts;
        // A std::function, since the lambda has to call itself by name for the children.
        std::function<void(const Element&)> collect = [&](const Element& element) {
            auto* words = element.accessibility();
            if (words && words->role == Role::text) texts += words->label.value_or("") + " ";
            for (auto& child : element.children())
                collect(*child);
        };
        collect(screen.tree().root());
        return texts;
    };
    std::string shown = textsInSheet();
    // Both values change before the next update. If the leaving sheet were built again, it could
    // take up the new number, begin with a new state or appear a second time.
    isAsking = false;
    files = 0;
    screen.settle();
    ASSERT_EQ(sheets.phase(), SheetQueue::Phase::leaving);
    EXPECT_EQ(textsInSheet(), shown);
    EXPECT_EQ(log, "appeared ");

    isAsking = true;
    // The old sheet has to leave before the next comes up, and the next begins with isDone false
    // and the number 0.
    MainQueue::runUntil([&] { return sheets.phase() == SheetQueue::Phase::up; });
    EXPECT_TRUE(screen.shows("Move 0 files?")) << "the next one is new";
}

TEST(SheetQueue, GoesWithItsWindow) {
    std::weak_ptr<SheetQueue> sheets;
    {
        Screen screen(Text("Content").sheet(Binding<bool>::constant(true), [] { return View(Text("Really?")); }));
        EXPECT_TRUE(screen.shows("Really?"));
        // A weak pointer does not keep the queue alive. It has expired once the screen is
        // destroyed, so nothing else still owns the queue, nor does it own itself through its
        // content.
        sheets = screen.tree().layers().sheets;
    }
    EXPECT_TRUE(sheets.expired());
}

TEST(SheetQueue, ASheetInheritsFromItsPresenterAndCanShowOneItself) {
    struct Inner {
        View body(Context& context) const {
            auto isAsking = context.state(false);
            return VStack({Text(context[env::tint] == Color::red ? "Red" : "Other"),
                           Button("More", [=] { isAsking = true; })})
                .sheet(isAsking, [] { return View(Text("Really?")); });
        }
    };
    // The tint is set around the view that presents the sheet, and it has to reach Inner although
    // that is drawn in the layer of the sheets.
    Screen screen(Text("Content").sheet(Binding<bool>::constant(true), [] { return View(Inner{}); }).tint(Color::red));
    EXPECT_TRUE(screen.shows("Red"));
    screen.press("More");
    EXPECT_TRUE(screen.shows("Really?"));
    // The inner sheet lies above the one that opened it, whose button is now out of reach.
    EXPECT_FALSE(screen.press("More"));
}

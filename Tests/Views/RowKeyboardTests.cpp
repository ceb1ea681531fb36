/*
 * Drives lists through a Screen with keys and clicks, then reads back the selection, the ticked
 * boxes, a log and the accessibility words. The tests follow who holds the keyboard: the list
 * itself, a control inside a row, or a button after the list. Boxes holds the names, selection,
 * ticks and log outside the screen, so what a key did can be compared afterwards. The keys build
 * on one another: what Space does depends on where the Tabs and arrows before it led.
 */
#include <Views/List.h>
#include <Views/Outline.h>
#include <Views/Screen.h>
#include <Views/Table.h>
#include <Views/TypedLetters.h>
#include <Views/ViewTree.h>
#include <Views/Views.h>

#include <gtest/gtest.h>

#include <QImage>
#include <QPainter>

using namespace mac;

namespace {

using Names = std::vector<std::string>;

// Counts from zero, so numbered(100) ends with "file 99".
Names numbered(int count) {
    Names result;
    for (int i = 0; i < count; ++i)
        result.push_back("file " + std::to_string(i));
    return result;
}

/// Rows with a box each, as those of files to remove.
struct Boxes {
    Observed<Names> names = Observed<Names>(numbered(100));
    // Ticks and selection are kept apart, which lets a test tell whether Space reached the box of
    // a row or the list.
    Observed<std::set<std::string>> ticked, selection;
    std::string log;

    auto row() {
        // The closures keep this, so a Boxes has to outlive the Screen that shows its rows. The
        // tests declare it first, and it is destroyed last.
        return [this](const std::string& name) {
            auto box = Toggle(
                "Check", {[this, name] { return ticked->contains(name); },
                          [this, name](bool isOn) {
                              // insert returns a pair and erase a count; the casts to void give
                              // both branches of the conditional one type.
                              ticked.edit([&](auto& all) { isOn ? (void)all.insert(name) : (void)all.erase(name); });
                          }});
            return HStack({box, Text(name)});
        };
    }
    RowActions<std::string> actions() {
        // "open" reads the first id and needs a set that is not empty. "preview" writes the size,
        // so a call without any row is visible in the log too.
        return {.primary = [this](const auto& ids) { log += "open " + *ids.begin() + " "; },
                .preview = [this](const auto& ids) { log += "preview " + std::to_string(ids.size()) + " "; }};
    }
};

TEST(RowKeyboard, SpaceBelongsToTheFocusedControlThenToThePreview) {
    Boxes boxes;
    Screen screen(
        List<std::string>(boxes.selection).rows(boxes.names, std::identity(), boxes.row()).actions(boxes.actions()),
        {300, 300});
    screen.key({Key::tab});
    // Nothing is selected yet, so the preview gets an empty set and logs "preview 0". The two
    // Downs then select "file 0" and "file 1", and Return opens the latter.
    screen.key({Key::space});
    screen.key({Key::down});
    screen.key({Key::down});
    screen.key({Key::space});
    screen.key({Key::returnKey});
    EXPECT_EQ(boxes.log, "preview 0 preview 1 open file 1 ");
    // The controls of the selected row come next; arrows take the keyboard along, also out of sight.
    screen.key({Key::tab});
    // The box has the keyboard now, so Space ticks it and the log gets no further "preview".
    screen.key({Key::space});
    EXPECT_EQ(*boxes.ticked, std::set<std::string>{"file 1"});
    // End selects the last of the 100 rows and takes the keyboard from the box of "file 1" to that
    // of "file 99", which the next Space ticks.
    screen.key({Key::end});
    EXPECT_EQ(*boxes.selection, std::set<std::string>{"file 99"});
    screen.key({Key::space});
    EXPECT_EQ(*boxes.ticked, (std::set<std::string>{"file 1", "file 99"}));
    EXPECT_EQ(boxes.log, "preview 0 preview 1 open file 1 ");
}

TEST(RowKeyboard, ReachesEveryControlOfAListWithoutSelection) {
    Boxes boxes;
    Screen screen(VStack({View(List<std::string>().rows(boxes.names, std::identity(), boxes.row())),
                          Button("After", [&] { boxes.log += "after "; })}),
                  {300, 300});
    // Without a selection the list is no stop of its own. The 31 Tabs, 0 to 30, go from box to box
    // and end on that of "file 30", which has to be scrolled into sight.
    for (int i = 0; i <= 30; ++i)
        screen.key({Key::tab});
    screen.key({Key::space});
    EXPECT_EQ(*boxes.ticked, std::set<std::string>{"file 30"});
    EXPECT_TRUE(screen.shows("file 30"));
    screen.key({Key::pageDown});
    screen.key({Key::up});
    EXPECT_FALSE(screen.shows("file 20"));
    // What has the keyboard keeps it while it is scrolled away.
    screen.key({Key::end});
    // End has moved the keyboard to the box of "file 99". The list stops at "file 0" however far
    // it is told to scroll, and Space still ticks "file 99", now out of sight.
    screen.tree().scrolled({100, 100}, {0, -1e6});
    EXPECT_TRUE(screen.shows("file 0"));
    screen.key({Key::space});
    EXPECT_EQ(*boxes.ticked, (std::set<std::string>{"file 30", "file 99"}));
    // "file 99" is the last row, so the next stop is the button below the list.
    screen.key({Key::tab});
    screen.key({Key::space});
    EXPECT_EQ(boxes.log, "after ");
}

TEST(RowKeyboard, ScreenReadersHearWhatTheRowsAreAndWhoseTheirControlsAre) {
    Boxes boxes;
    auto whole = [](const std::string& name) { return HStack({Text(name), Text("3 MB")}).accessibilityElement(); };
    auto locked = [](const std::string& name) {
        return HStack({Text(name), View(Symbol("lock.fill")).help("In use")});
    };
    // The height of 4000 has room for the 100 rows with boxes and the two after them, so "film"
    // and "song" are found without scrolling.
    Screen screen(List<std::string>(boxes.selection)
                      .accessibilityLabel("Files")
                      .rows(boxes.names, std::identity(), boxes.row())
                      .rows(Names{"film"}, std::identity(), whole)
                      .rows(Names{"song"}, std::identity(), locked),
                  {300, 4000});
    EXPECT_EQ(screen.find("Files")->words.role, Role::list);
    // The boxes share the name "Check"; the hint tells them apart by the name of their row.
    EXPECT_EQ(screen.find("Check")->words.hint, "file 0");
    ASSERT_TRUE(screen.shows("film, 3 MB"));
    EXPECT_EQ(screen.find("film, 3 MB")->words.role, Role::row);
    // The help text of the lock becomes the hint of its row.
    EXPECT_EQ(screen.find("song")->words.hint, "In use");

    auto withButton = [](const std::string& name) {
        return HStack({Text(name), Text("3 MB"), Button("Move " + name, [] {})});
    };
    Screen unselectable(List<std::string>().rows(Names{"film"}, std::identity(), withButton));
    // The hint leaves out "film", which the label of the button already says, and keeps the rest
    // of the row.
    EXPECT_EQ(unselectable.find("Move film")->words.hint, "3 MB");
}

TEST(RowKeyboard, ItsRingShowsAfterAKeyAndNotAfterAClick) {
    Boxes boxes;
    Screen screen(List<std::string>(boxes.selection).rows(boxes.names, std::identity(), boxes.row()), {300, 300});
    // The ring is one more piece in the drawing. One row is selected whenever this counts, so the
    // selection itself makes no difference to the number.
    auto drawings = [&] { return screen.tree().drawing().content.size(); };
    screen.click("file 1");
    const std::size_t without = drawings();
    screen.key({Key::up});
    EXPECT_EQ(drawings(), without + 1);
    screen.click("file 1");
    EXPECT_EQ(drawings(), without);
}

TEST(RowKeyboard, TypedLettersGoToTheNextNameThatBeginsWithThem) {
    const Names names{"Archive", "Backup", "banana", "Élan", "Beta", "elm"};
    auto all = [](std::size_t) { return true; };
    auto type = [&](const std::string& letters, std::optional<std::size_t> from) {
        // Each call starts with no letters typed and feeds them one at a time; the row found for
        // one letter is where the search for the next begins.
        TypedLetters typed;
        for (char letter : letters)
            from =
                typed.type(std::string(1, letter), {names.size(), [&](std::size_t i) { return names[i]; }, all}, from);
        return from ? names[*from] : "";
    };
    EXPECT_EQ(type("b", {}), "Backup");
    // "b" and "ba" both fit "Backup"; the "n" moves on to "banana".
    EXPECT_EQ(type("ban", {}), "banana");
    // A repeated letter steps on: the first "b" finds "Backup", the second "banana".
    EXPECT_EQ(type("bb", {}), "banana");
    // Row 4 is "Beta", the last name with a "b", so the search goes on past the end and round to
    // "Backup".
    EXPECT_EQ(type("b", 4), "Backup");
    // Neither case nor accent counts, so "Élan" in row 3 comes before "elm" in row 5.
    EXPECT_EQ(type("el", {}), "Élan");
    EXPECT_EQ(type("x", {}), "");

    Observed<std::optional<std::string>> selection;
    Screen screen(List<std::string>(selection).rows(names, std::identity(), [](auto& name) { return Text(name); }));
    screen.click("Archive");
    screen.key({'e', {}}, "e");
    EXPECT_EQ(**selection, "Élan");
}

TEST(RowKeyboard, AMenuFromAKeyIsForTheSelectedRows) {
    Boxes boxes;
    // Begins with a name that no row has, so an empty set afterwards proves that the menu was
    // asked for with nothing selected.
    std::set<std::string> shownFor{"nothing yet"};
    Screen screen(List<std::string>(boxes.selection)
                      .rows(boxes.names, std::identity(), boxes.row())
                      .actions({.contextMenu =
                                    [&](const auto& ids) {
                                        shownFor = ids;
                                        return std::vector<MenuItem>();
                                    }}),
                  {300, 300});
    screen.key({Key::tab});
    screen.key({Key::menu});
    EXPECT_EQ(shownFor, std::set<std::string>());
    screen.key({Key::down});
    screen.key({Key::down, {.shift = true}});
    screen.key({Key::menu});
    EXPECT_EQ(shownFor, (std::set<std::string>{"file 0", "file 1"}));
}

TEST(RowMenu, ShowsWhichUnselectedRowItIsAbout) {
    Boxes boxes;
    View list = List<std::string>(boxes.selection)
                    .rows(boxes.names, std::identity(), boxes.row())
                    .actions({.contextMenu = [](const auto&) { return std::vector{MenuItem{.title = "Copy"}}; }});
    Screen screen(list.environment(env::focusRing, Color(RGBA{1, 0, 0, 1})), {300, 300});
    const auto hasRing = [&] {
        QImage picture(300, 300, QImage::Format_RGB32);
        picture.fill(Qt::white);
        QPainter painter(&picture);
        screen.tree().paint(painter);
        // The scan crosses the last 20 pixels at the height of the row, where the right side of
        // the ring passes. The comparison is exact, so a red blended with white does not count.
        const int row = int(screen.find("file 1")->frame.y) + 8;
        for (int x = 280; x < 300; ++x)
            if (picture.pixelColor(x, row) == Qt::red) return true;
        return false;
    };
    const Rect row = screen.find("file 1")->frame;
    const Point at{row.x + 5, row.y + 5};
    EXPECT_FALSE(hasRing());
    // The row under the pointer is not selected. The ring marks it while the menu is up, and
    // Escape takes it away again.
    screen.tree().contextMenu({.location = at, .windowLocation = at});
    screen.settle();
    EXPECT_TRUE(hasRing());
    screen.key(Key::escape);
    EXPECT_FALSE(hasRing());
}

TEST(RowKeyboard, GoesToTheRowsThatTakeThePlaceOfOthers) {
    Boxes boxes;
    Observed<bool> isSearching = true;
    struct Root {
        Boxes& boxes;
        Observed<bool>& isSearching;
        View body(Context&) const {
            auto results = RowActions<std::string>{.primary = [this](const auto&) { isSearching = false; }};
            auto rows = List<std::string>(boxes.selection).rows(boxes.names, std::identity(), boxes.row());
            // During the search the list lies inside a stack, afterwards it is the whole body. It
            // has another place in the tree then, and the keyboard has to find its way there.
            if (isSearching) return VStack({Text("Results"), std::move(rows).actions(results)});
            return std::move(rows).actions(boxes.actions());
        }
    };
    Screen screen(Root{boxes, isSearching}, {300, 300});
    screen.key({Key::tab});
    screen.key({Key::down});
    // Return on "file 0" ends the search. The selection lives in boxes and outlasts the change, so
    // the next Down goes on to "file 1", and Return there runs the actions of the new list.
    screen.key({Key::returnKey});
    screen.key({Key::down});
    screen.key({Key::returnKey});
    EXPECT_EQ(boxes.log, "open file 1 ");
}

TEST(DisclosureGroup, FoldsItsRowsAway) {
    Observed<bool> isOpen = false;
    struct Root {
        Observed<bool>& isOpen;
        View body(Context&) const {
            auto row = [](const std::string& name) { return Text(name); };
            return List<std::string>()
                .rows(Names{"removable"}, std::identity(), row)
                .group(Text("Stays on your Mac (2)"), isOpen, Names{"a", "b"}, std::identity(), row);
        }
    };
    Screen screen(Root{isOpen}, {300, 300});
    EXPECT_FALSE(screen.shows("b"));
    EXPECT_EQ(screen.find("Stays on your Mac (2)")->words.isExpanded, false);
    // The rows are plain texts and take no keyboard, so the first Tab reaches the heading of the
    // group and Space opens it.
    screen.key({Key::tab});
    screen.key({Key::space});
    EXPECT_TRUE(screen.shows("b"));
    screen.click("Stays on your Mac (2)");
    EXPECT_FALSE(screen.shows("b"));
}

} // namespace

/*
 * Opens menus by press, click and key and checks what their items do. The fixture offers one list
 * of items both as a button's menu and as the context menu of a row, and its items write into a
 * shared log or set a shared size. The last two tests build menus of their own, for scrolling and
 * for counting copies.
 */
#include <gtest/gtest.h>

#include <QLineEdit>

#include <Views/Screen.h>
#include <Views/ViewTree.h>
#include <Views/Views.h>

using namespace mac;

namespace {

// The log and the size come before the screen, whose menus refer to them, so they are made first
// and destroyed last.
struct MenuTest : testing::Test {
    std::string log;
    Observed<int> size{100};

    // The list starts with a separator, has two in a row and holds a disabled item, so that the
    // tests cross all of these.
    std::vector<MenuItem> items() {
        auto write = [this](const char* word) { return [this, word] { log += word; }; };
        return {MenuItem::separator(),
                {"Open", write("open ")},
                {.title = "Move", .action = write("move "), .isEnabled = false},
                MenuItem::separator(),
                MenuItem::separator(),
                MenuItem::submenu("Larger Than", {MenuItem::choices<int>(size, {{50, "50 MB"}, {100, "100 MB"}})}),
                {.title = "Close", .action = write("close "), .shortcut = KeyChord('w', {.command = true})}};
    }
    Screen screen{
        VStack({Menu("Actions", [this] { return items(); }), Text("Row").contextMenu([this] { return items(); })})};
};

} // namespace

TEST_F(MenuTest, OpensAndRunsItsItems) {
    EXPECT_TRUE(screen.press("Actions"));
    // The refused press leaves the menu open, or "Open" could not be pressed next.
    EXPECT_FALSE(screen.press("Move"));
    EXPECT_TRUE(screen.press("Open"));
    EXPECT_FALSE(screen.shows("Open")) << "choosing closes the menu";
    screen.click("Actions");
    screen.click("Close");
    EXPECT_EQ(log, "open close ");
}

TEST_F(MenuTest, ChoosesFromASubmenu) {
    screen.press("Actions");
    screen.press("Larger Than");
    EXPECT_EQ(screen.find("100 MB")->words.isChecked, true);
    screen.press("50 MB");
    EXPECT_EQ(size, 50);
}

TEST_F(MenuTest, FollowsTheKeyboard) {
    screen.press("Actions");
    // The first Down passes the leading separator and stops at "Open", the second at "Larger
    // Than". Right enters the submenu at its first choice, 50 MB.
    screen.key(Key::down);
    screen.key(Key::down); // over the disabled item and the separator
    screen.key(Key::right);
    screen.key(Key::returnKey);
    EXPECT_EQ(size, 50);
    screen.press("Actions");
    screen.key(Key::escape);
    EXPECT_FALSE(screen.shows("Open"));
    EXPECT_EQ(log, "");
}

TEST_F(MenuTest, ArrowsLeadToTheNextMenuOfABar) {
    Screen bar(MenuBar([this] {
        return std::vector{MenuItem::submenu("File", items()), MenuItem::submenu("Edit", {{"Copy", [] {}}}),
                           MenuItem::submenu("Help", {{"Search", [] {}}})};
    }));
    bar.press("File");
    bar.key(Key::right);
    EXPECT_TRUE(bar.shows("Copy"));
    // From "Edit" the first Right leads to "Help" and the second around the end to "File". Left
    // goes back around to "Help".
    bar.key(Key::right);
    bar.key(Key::right);
    EXPECT_TRUE(bar.shows("Open"));
    bar.key(Key::left);
    EXPECT_TRUE(bar.shows("Search"));
}

TEST_F(MenuTest, OpensWhereTheOtherButtonIsPressed) {
    Point at = screen.find("Row")->frame.center();
    EXPECT_TRUE(screen.tree().contextMenu({.location = at, .windowLocation = at}));
    EXPECT_TRUE(screen.press("Open"));
    EXPECT_EQ(log, "open ");
}

TEST_F(MenuTest, OpensAtWhatHasTheKeyboard) {
    Screen page(VStack({Button("Other", [] {}), Button("Row", [] {}).contextMenu([this] { return items(); })}));
    page.key(Key::tab);
    page.key(Key::menu);
    // The keyboard is on "Other", which has no menu, so the row's must not open.
    EXPECT_FALSE(page.shows("Open"));
    page.key(Key::tab);
    for (KeyChord keys : {KeyChord(Key::menu), KeyChord(Key::returnKey, {.control = true})}) {
        page.key(keys);
        // The menu opens with nothing chosen, so one Down is needed to reach "Open".
        page.key(Key::down);
        page.key(Key::returnKey);
    }
    EXPECT_EQ(log, "open open ");
}

TEST_F(MenuTest, LeavesTheSelectionThatItsItemsAreAbout) {
    Observed<std::string> name = std::string("Holiday.pdf");
    Screen page(TextField("Name", name));
    auto* line = qobject_cast<QLineEdit*>(page.find("Name")->widget);
    ASSERT_TRUE(line);
    page.click("Name");
    line->setSelection(0, 3);
    showMenu(page.tree(), {{"Cut", [&] { line->cut(); }}}, {10, 10});
    // The open menu takes this key. In the field it would replace the selected "Hol", and "Cut"
    // would find nothing selected.
    page.key({U'x', {}}, "x");
    page.press("Cut");
    EXPECT_EQ(*name, "iday.pdf");
    page.key({U'x', {}}, "x");
    EXPECT_EQ(*name, "xiday.pdf") << "the keyboard is still there";
}

TEST_F(MenuTest, ShortcutsWorkWhileItIsClosed) {
    // The chord has to match with its modifiers: the same letter without command runs nothing.
    EXPECT_TRUE(runMenuShortcut(items(), {KeyChord('w', {.command = true})}));
    EXPECT_FALSE(runMenuShortcut(items(), {KeyChord('w', {})}));
    EXPECT_EQ(log, "close ");
}

TEST(Menu, ScrollsWhenTheWindowIsTooLow) {
    std::vector<MenuItem> items;
    int chosen = 0;
    for (int i = 1; i <= 30; ++i)
        items.push_back({.title = "Item " + std::to_string(i), .action = [&chosen, i] { chosen = i; }});
    Screen screen(Menu("All", [&] { return items; }), {300, 200});
    screen.press("All");
    EXPECT_GE(screen.find("Item 1")->frame.y, 0);
    // With nothing chosen yet, Up goes to the last item and scrolls it into the window.
    screen.key(Key::up);
    Rect last = screen.find("Item 30")->frame;
    EXPECT_LE(last.bottom(), 200);
    // Item 28 ends up exactly where item 30 was, so these 44 points are two items of 22 each.
    screen.tree().scrolled(last.center(), {0, -44});
    EXPECT_EQ(screen.find("Item 28")->frame, last);
    screen.click("Item 28");
    EXPECT_EQ(chosen, 28);
}

TEST(Menu, DrawingCopiesNothingThatItsItemsHold) {
    // An action that counts its copies. All copies share one counter by reference, so none goes
    // uncounted.
    struct Paths {
        int& copies;
        Paths(int& counted) : copies(counted) {}
        Paths(const Paths& other) : copies(other.copies) { ++copies; }
        void operator()() const {}
    };
    int copies = 0;
    Screen screen(Menu("File", [&] { return std::vector<MenuItem>{{"Open", Paths(copies)}, {"Close", [] {}}}; }));
    screen.press("File");
    // Building and opening the menu may copy. From here on the count has to stand still.
    const int copiesToOpen = copies;
    screen.key(Key::down);
    screen.key(Key::down);
    // The selection did move to the second item, so the menu had something new to draw.
    EXPECT_EQ(screen.find("Close")->words.isSelected, true);
    EXPECT_EQ(copies, copiesToOpen);
}

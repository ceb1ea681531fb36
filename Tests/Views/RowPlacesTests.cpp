/*
 * Checks where rows lie after a list, table or outline is scrolled, changed, resized or paged.
 * Place puts rows of two heights into a window 300 points high, and its top() tells where a row is
 * now, so the tests can compare positions before and after a change. The tables are checked for a
 * scroll position kept by the caller, sideways scrolling, sections and dragged widths. The outline
 * test works without a screen and writes the rows of an OutlineTree as text, one dot for each
 * level.
 */
#include <Views/List.h>
#include <Views/Outline.h>
#include <Views/Screen.h>
#include <Views/Table.h>
#include <Views/ViewTree.h>
#include <Views/Views.h>

#include <gtest/gtest.h>

using namespace mac;

namespace {

using Names = std::vector<std::string>;

// Both ends are included: names(1, 3) gives three names, and a first number above the last gives
// none.
Names names(int first, int last) {
    Names result;
    for (int number = first; number <= last; ++number)
        result.push_back("file " + std::to_string(number));
    return result;
}

/// Rows of 30 or 50 points, in a list that is 300 points high.
struct Place {
    Observed<Names> names;
    Observed<std::optional<std::string>> selection;
    Observed<int> level = 0;

    struct Root {
        Place& place;
        View body(Context&) const {
            auto row = [](const std::string& name) {
                // The code of the last character decides: '1' is 49, odd, and gives 24 points,
                // while '0' is 48 and gives 44. Files with odd numbers therefore have the lower
                // rows.
                return Text(name).frame({.height = name.back() % 2 ? 24.0 : 44.0});
            };
            return List<std::string>(place.selection)
                .rows(place.names, std::identity(), row)
                .scrolling({.centersWhen = std::uint64_t(*place.level)});
        }
    };

    explicit Place(Names all) : names(std::move(all)), screen(Root{*this}, {300, 300}) {}
    double top(const std::string& name) {
        auto* node = screen.find(name);
        // A row that is not built has no node. The tests expect places far above -1000, so a
        // missing row fails their check instead of being read through a null pointer.
        return node ? node->frame.y : -1000;
    }

    // Declared last, so it is built after the values that Root reads and destroyed before them.
    // Root keeps a reference to this Place, which therefore must not be copied or moved.
    Screen screen;
};

TEST(RowPlaces, AChosenRowComesIntoSight) {
    Place place(names(1, 20'000));
    place.selection = "file 15000";
    EXPECT_TRUE(place.screen.shows("file 15000"));
    place.screen.key({Key::down});
    // The key has to go on from the chosen row and not begin at the top.
    EXPECT_FALSE(place.selection->has_value() && **place.selection == "file 1");
    place.level = 1;
    EXPECT_NEAR(place.top("file 15000"), 150, 30);
    place.selection = "file 20000";
    const double bottom = place.top("file 20000") + place.screen.find("file 20000")->frame.height;
    // With its lower edge between 270 and 300, the last row lies against the end of the list.
    EXPECT_LE(bottom, 300);
    EXPECT_GT(bottom, 270);
}

TEST(RowPlaces, RowsStayWhereTheyAreWhenOthersComeAndGo) {
    Place place(names(1000, 3000));
    auto& tree = place.screen.tree();
    // 40 turns of 37 points make 1480. Two neighbouring rows measure 30 + 50, so the 40 rows
    // before "file 1040" take 1600 and it lies about 120 points below the top edge.
    for (int i = 0; i < 40; ++i)
        tree.scrolled({100, 100}, {0, 37});
    place.screen.settle();
    const std::string seen = "file 1040";
    const double before = place.top(seen);
    ASSERT_GT(before, 0);
    // Above, among them, and below.
    place.names.edit([](Names& all) { std::ranges::move(names(1, 500), std::inserter(all, all.begin())); });
    // The 500 rows put in above take 250 x 30 + 250 x 50 = 20,000 points, and the list has to move
    // on by as much for this row to stay.
    EXPECT_NEAR(place.top(seen), before, 1);
    place.names.edit([](Names& all) { std::erase_if(all, [](auto& name) { return name.ends_with("7"); }); });
    // "file 1037" may go from between the top edge and the row that is watched. It is 30 points
    // high, which the tolerance of 40 allows for.
    EXPECT_NEAR(place.top(seen), before, 40);
    // A wheel turned upwards moves what is seen by just that, whatever the rows above measure.
    const double now = place.top(seen);
    tree.scrolled({100, 100}, {0, -10});
    EXPECT_NEAR(place.top(seen), now + 10, 1);
    // At the top, new rows are seen.
    tree.scrolled({100, 100}, {0, -1e6});
    place.names.edit([](Names& all) { all.insert(all.begin(), "new"); });
    EXPECT_TRUE(place.screen.shows("new"));
}

TEST(RowPlaces, TheEndIsTheEndWhateverTheRowsMeasure) {
    Place place(names(1, 500));
    // The rows take about 20,000 points, so this asks for far more than there is. The list has to
    // stop with the lower edge of its last row at 300.
    place.screen.tree().scrolled({100, 100}, {0, 1e6});
    EXPECT_TRUE(place.screen.shows("file 500"));
    EXPECT_NEAR(place.top("file 500") + place.screen.find("file 500")->frame.height, 300, 1);
}

TEST(RowPlaces, TheCallerCanKeepThePlace) {
    Point kept{0, 2400};
    Observed<Names> all(names(1, 1000));
    auto table = [&] {
        return View(Table<std::string, std::string>(all, std::identity())
                        .column({.title = "Name"}, [](const std::string& name) { return Text(name); })
                        .scrolling({.place = Binding<Point>([&] { return kept; }, [&](Point now) { kept = now; })}));
    };
    Screen screen(table(), {300, 300});
    // Rows are 24 points high here: 2400 / 24 = 100 rows are passed, and "file 101" comes first.
    // The 240 points below move on by ten more.
    EXPECT_TRUE(screen.shows("file 101"));
    screen.tree().scrolled({100, 100}, {0, 240});
    screen.settle();
    EXPECT_EQ(kept, (Point{0, 2640}));
    // The new table on a new screen has only kept to go by, and 2640 / 24 = 110 rows lie above
    // "file 111".
    EXPECT_TRUE(Screen(table(), {300, 300}).shows("file 111"));
}

TEST(Table, ScrollsSidewaysWhenItsColumnsDontFit) {
    Observed<Names> all(names(1, 3));
    auto cell = [](const char* start) {
        return [start](const std::string& name) { return Text(start + name).lineLimit(1); };
    };
    Screen screen(Table<std::string, std::string>(all, std::identity())
                      .column({.title = "First", .minWidth = 200}, cell("a "))
                      .column({.title = "Second", .minWidth = 200}, cell("b ")),
                  {300, 200});
    const double title = screen.find("Second")->frame.x;
    EXPECT_GT(title, 200);
    // Two columns of at least 200 do not fit into 300. Of the 500 points asked for, 148 are left
    // to scroll, and the cells have to move along with their titles.
    screen.tree().scrolled({100, 100}, {500, 0});
    EXPECT_NEAR(screen.find("Second")->frame.x, title - 148, 0.5);
    EXPECT_NEAR(screen.find("b file 1")->frame.x, screen.find("Second")->frame.x, 0.5);
    // Both columns fit into 900, so the sideways offset has to go, or "First" would stay beyond
    // the left edge.
    screen.tree().resize({900, 200});
    EXPECT_GT(screen.find("First")->frame.x, 0);
}

TEST(Table, ShowsSectionsWithRows) {
    using Section = TableSection<std::string>;
    Observed<std::set<std::string>> selection;
    Screen screen(
        Table<std::string, std::string>(
            std::vector<Section>{{"Open at Login", Names{"a"}}, {"Empty", Names{}}, {"Background", Names{"b"}}},
            std::identity(), selection)
            .column({.title = "Name"}, [](const std::string& name) { return Text(name); }),
        {300, 300});
    EXPECT_TRUE(screen.shows("Background"));
    // A section without rows does not show its title either.
    EXPECT_FALSE(screen.shows("Empty"));
    screen.click("a");
    // Down passes over the title "Background" to the next row.
    screen.key({Key::down});
    EXPECT_EQ(*selection, std::set<std::string>{"b"});
}

TEST(Table, KeepsDraggedWidthsWhenATitleChanges) {
    TableWidths widths;
    widths.setColumns({{.title = "Name"}, {.title = "Checked 1"}});
    widths.fitting(412);
    widths.resize(0, 80);
    widths.endResizing();
    const auto dragged = widths.fitting(412);
    widths.setColumns({{.title = "Name"}, {.title = "Checked 2"}});
    // Only a title differs, so the columns count as the same and keep what was dragged.
    EXPECT_EQ(widths.fitting(412), dragged);
    widths.setColumns({{.title = "Name"}, {.title = "Checked 2", .width = 50}});
    // A fixed width in the new definition wins over the dragged one.
    EXPECT_EQ(widths.fitting(412).back(), 50);
}

TEST(ScrollBar, TurnsAPageWhenItsTrackIsClicked) {
    Place place(names(1, 200));
    auto click = [&](double y) {
        place.screen.tree().pointerPressed({.location = {295, y}});
        place.screen.tree().pointerReleased({.location = {295, y}});
    };
    // Rows 1 to 7 take 4 x 30 + 3 x 50 = 270 points, so a page of about 300 hides "file 1" and
    // leaves "file 8" in sight. The click at 3 is above the knob and turns back.
    click(280);
    EXPECT_FALSE(place.screen.shows("file 1"));
    EXPECT_TRUE(place.screen.shows("file 8"));
    click(3);
    EXPECT_TRUE(place.screen.shows("file 1"));
    // The clicks belong to the bar and select no row.
    EXPECT_FALSE(place.selection->has_value());
}

/// 500 folders with 1,000 files each.
struct Entry {
    int number;
    std::string name() const { return (number < 500 ? "folder " : "file ") + std::to_string(number); }
};
using Entries = std::shared_ptr<const std::vector<Entry>>;

Entries entries(int first, int count) {
    std::vector<Entry> made;
    for (int i = 0; i < count; ++i)
        made.push_back({first + i});
    return std::make_shared<const std::vector<Entry>>(std::move(made));
}

TEST(OutlineTree, FindsRowsByNumberWhateverIsOpenedAndClosed) {
    const Entries top = entries(0, 4), inner = entries(500, 3), deep = entries(600, 2);
    // Entries 0, 1 and 2 share one list of children and 501 has its own. A null pointer marks an
    // entry that cannot be opened.
    const OutlineTree<Entry, int>::Source source{
        &Entry::number, [&](const Entry& entry) {
            return entry.number < 3 ? inner : entry.number == 501 ? deep : nullptr;
        }};
    OutlineTree<Entry, int> tree;
    // The hint is the number of the row that is opened, as counted before the update.
    auto rows = [&](std::set<int> open, std::optional<std::size_t> hint = {}) {
        tree.update(top, open, source, hint);
        std::string text;
        for (std::size_t i = 0; i < tree.count(); ++i)
            text += std::string(std::size_t(tree.row(i).depth), '.') + std::to_string(tree.row(i).item.number) + " ";
        return text;
    };
    EXPECT_EQ(rows({}), "0 1 2 3 ");
    EXPECT_EQ(rows({1}, 1), "0 1 .500 .501 .502 2 3 ");
    EXPECT_EQ(rows({1, 501}, 3), "0 1 .500 .501 ..600 ..601 .502 2 3 ");
    // Row 5 is 601, inside 501 in row 3; row 6 is 502, inside 1 in row 1; row 7 is 2, which lies
    // at the top and has no parent.
    EXPECT_EQ(tree.parent(5), 3u);
    EXPECT_EQ(tree.parent(6), 1u);
    EXPECT_EQ(tree.parent(7), std::nullopt);
    // 501 is still in the set, but the folder around it is closed, so neither it nor its children
    // are rows.
    EXPECT_EQ(rows({501}), "0 1 2 3 ");
    // What is open inside comes back with its folder, also where nobody says which row it was.
    EXPECT_EQ(rows({1, 501}), "0 1 .500 .501 ..600 ..601 .502 2 3 ");
    // 3 is in the set too, but has no children to show.
    EXPECT_EQ(rows({0, 3}), "0 .500 .501 .502 1 2 3 ");
}

} // namespace

/*
 * Exercises the parts below the row views, such as row heights, column widths and sorting, and
 * then lists, tables and outlines on a Screen. The screen tests change an Observed value or send a
 * click or key, and read back the selection, the order or the texts in sight. Rows are known by
 * the name of their file, not by their number, so selection and state have to follow a row when
 * others come, go or change places. FileTable is shared by the tests for sorting and for dragging
 * column edges.
 */
#include <Views/List.h>
#include <Views/Outline.h>
#include <Views/RowHeights.h>
#include <Views/Screen.h>
#include <Views/SortRows.h>
#include <Views/Table.h>
#include <Views/ViewTree.h>
#include <Views/Views.h>

#include <gtest/gtest.h>

#include <ctime>

using namespace mac;

namespace {

struct File {
    std::string name;
    int size = 0;
};

// The size of a file equals its number, and "file 0" has size 0.
std::vector<File> files(int count) {
    std::vector<File> result;
    for (int i = 0; i < count; ++i)
        result.push_back({"file " + std::to_string(i), i});
    return result;
}

TEST(RowHeights, FindsPlacesAfterHeightsChanged) {
    RowHeights heights;
    heights.reset(1000, 10);
    heights.setHeight(3, 25);
    heights.setHeight(999, 5);
    double top = 0;
    // top is the sum of the heights before row: row 4 begins at 3 x 10 + 25 = 55. A place on an
    // edge belongs to the row that begins there, and the place one point above it to the row
    // before.
    for (std::size_t row = 0; row < heights.count(); ++row) {
        ASSERT_DOUBLE_EQ(heights.top(row), top);
        ASSERT_EQ(heights.rowAt(top), row);
        top += heights.height(row);
        ASSERT_EQ(heights.rowAt(top - 1), row);
    }
    EXPECT_DOUBLE_EQ(heights.total(), top);
    // A place beyond the end gives the last row, not a number past it.
    EXPECT_EQ(heights.rowAt(1e9), 999u);
}

TEST(TableColumns, ShrinkBySharesAndGrowToTheirLimits) {
    std::vector<TableColumn> columns = {{.width = 22}, {.minWidth = 100}, {.minWidth = 50, .maxWidth = 90}};
    // The fixed column keeps its 22, so 225 are left for columns that wanted 300. Both shrink to
    // three quarters: 150 and 75.
    EXPECT_EQ(fitColumns(columns, {22, 200, 100}, 247), (std::vector<double>{22, 150, 75}));
    // The 78 points left are less than the two least widths together, so the columns stop at 100
    // and 50 and overhang.
    EXPECT_EQ(fitColumns(columns, {22, 200, 80}, 100), (std::vector<double>{22, 100, 50}));
    // 320 points are left for 280. The last column stops at its limit of 90 and the other takes
    // the rest, 230.
    EXPECT_EQ(fitColumns(columns, {22, 200, 80}, 342), (std::vector<double>{22, 230, 90}));
}

TEST(List, SelectsWithClicksAndKeysAndSkipsHeaders) {
    Observed<std::set<std::string>> selection;
    Observed<std::vector<File>> items(files(10));
    auto row = [](const File& file) { return Text(file.name); };
    Screen screen(List<std::string>(selection).header(Text("Files")).rows(items, &File::name, row), {300, 400});
    EXPECT_TRUE(screen.click("file 2"));
    EXPECT_EQ(*selection, std::set<std::string>{"file 2"});
    screen.key({Key::down, {.shift = true}});
    EXPECT_EQ(*selection, (std::set<std::string>{"file 2", "file 3"}));
    screen.key({Key::home});
    EXPECT_EQ(*selection, std::set<std::string>{"file 0"});
    // A header is no row: the click neither selects anything nor clears the selection.
    screen.click("Files");
    EXPECT_EQ(*selection, std::set<std::string>{"file 0"});
    screen.key({'a', {.command = true}});
    EXPECT_EQ(selection->size(), 10u);
    // A key that comes before the shorter list was drawn finds only rows that are there.
    items = files(5);
    screen.key({Key::end});
    EXPECT_EQ(*selection, std::set<std::string>{"file 4"});
    screen.key({'a', {.command = true}});
    // Rows that go keep their ids selected.
    items = files(3);
    screen.settle();
    EXPECT_EQ(selection->size(), 5u);
}

struct Counter {
    View body(Context& context) const {
        // The state belongs to the place of this view in the tree, not to the Counter, which is
        // made anew whenever its row is built.
        auto count = context.state(0);
        return Button("count " + std::to_string(*count), [=] { count.set(*count + 1); });
    }
};

TEST(List, KeysGoOnFromTheSelectedRowAfterSorting) {
    Observed<std::optional<std::string>> selection;
    Observed<std::vector<File>> items(files(6));
    Screen screen(
        List<std::string>(selection).rows(items, &File::name, [](const File& file) { return Text(file.name); }),
        {300, 400});
    screen.click("file 1");
    items.edit([](std::vector<File>& all) { std::ranges::reverse(all); });
    // The order is now 5, 4, 3, 2, 1, 0, so "file 0" follows "file 1". Going on from the old row
    // number 1 would select "file 3".
    screen.key({Key::down});
    EXPECT_EQ(**selection, "file 0");
}

TEST(List, StateInsideARowSurvivesWhatChangesAround) {
    Observed<std::vector<File>> items(files(5));
    Screen screen(
        [&] {
            struct Root {
                Observed<std::vector<File>>* items;
                View body(Context&) const {
                    return List<std::string>().rows(*items, &File::name, [](const File&) { return Counter{}; });
                }
            };
            return Root{&items};
        }(),
        {300, 400});
    ASSERT_TRUE(screen.press("count 0"));
    EXPECT_TRUE(screen.shows("count 1"));
    // Root reads the items, so the change builds the list anew. The row of "file 0" keeps its name
    // and with it the count of 1.
    items = files(6);
    EXPECT_TRUE(screen.shows("count 1"));
}

struct FileTable {
    // Pointers, since body reads the values again at each build; the test owns them and has to
    // keep them longer than the screen.
    Observed<std::vector<File>>* items;
    Observed<std::optional<std::string>>* selection;
    Observed<SortOrder>* order;
    View body(Context&) const {
        return Table<File, std::string>(*items, &File::name, *selection)
            .column({.title = "Name", .sortKey = "name"}, [](const File& file) { return Text(file.name); })
            .column({.title = "Size", .idealWidth = 60, .sortKey = "size"},
                    [](const File& file) { return Text(std::to_string(file.size)); })
            .sorted(*order);
    }
};

TEST(Table, BuildsVisibleRowsOnlyAndSortsByItsHeader) {
    Observed<std::vector<File>> items(files(100'000));
    Observed<std::optional<std::string>> selection;
    Observed<SortOrder> order;
    auto begin = std::clock(); // the time that this program works: others may hold it up
    Screen screen(FileTable{&items, &selection, &order}, {600, 400});
    // Building 100,000 rows would take far longer than building the few that fit into 400 points.
    EXPECT_LT(std::clock() - begin, CLOCKS_PER_SEC);
    EXPECT_TRUE(screen.shows("file 5"));
    EXPECT_FALSE(screen.shows("file 50"));
    // Rows are 24 points high, so this puts "file 50" at the top.
    screen.tree().scrolled({100, 100}, {0, 50 * 24});
    EXPECT_TRUE(screen.shows("file 50"));
    EXPECT_TRUE(screen.click("file 50"));
    screen.key({Key::end});
    EXPECT_EQ(**selection, "file 99999");
    EXPECT_TRUE(screen.shows("file 99999"));
    EXPECT_TRUE(screen.press("Size"));
    EXPECT_EQ(*order, (SortOrder{{"size", true}}));
    screen.press("Size");
    screen.press("Name");
    // The second press on "Size" turned its direction round. "Name" then goes to the front, and
    // "size" stays behind it, still descending, to order equal names.
    EXPECT_EQ(*order, (SortOrder{{"name", true}, {"size", false}}));
}

TEST(SortRows, KnowsEachColumn) {
    auto items = files(3);
    const std::vector<SortValue<File>> columns{{"name", &File::name}};
    sortRows(items, {{"name", false}}, columns);
    EXPECT_EQ(items.front().name, "file 2");
    // A sort key without a column throws instead of leaving the rows as they are.
    EXPECT_THROW(sortRows(items, {{"size"}}, columns), std::logic_error);
}

TEST(Table, ColumnsFollowTheEdgeThatIsDragged) {
    Observed<std::vector<File>> items(files(3));
    Observed<std::optional<std::string>> selection;
    Observed<SortOrder> order;
    Screen screen(FileTable{&items, &selection, &order}, {600, 400});
    // The edge to drag lies just before the title that follows it. It is looked up again for each
    // drag, as the one before has moved it.
    auto edge = [&] { return screen.find("Size")->frame.origin() + Point{-6, 10}; };
    for (double by : {-50.0, 30.0}) {
        Point from = edge();
        screen.tree().pointerPressed({.location = from});
        screen.tree().pointerMoved(from + Point{by / 2, 0});
        // The table is laid out anew in the middle of the drag. The distance has to count from
        // where the button went down: for -50 the moves go to -25 and -50, and adding them up
        // would give -75.
        screen.settle();
        screen.tree().pointerMoved(from + Point{by, 0});
        screen.tree().pointerReleased({.location = from + Point{by, 0}});
        screen.settle();
        EXPECT_NEAR(edge().x, from.x + by, 0.5);
    }
}

TEST(Outline, OpensRowsByClickAndKey) {
    Observed<std::set<std::string>> open;
    Observed<std::optional<std::string>> selection;
    using Items = std::shared_ptr<const std::vector<File>>;
    auto make = [](std::vector<File> list) { return std::make_shared<const std::vector<File>>(std::move(list)); };
    struct Root {
        Items top, inside;
        Observed<std::set<std::string>>* open;
        Observed<std::optional<std::string>>* selection;
        View body(Context&) const {
            // The size only tells folders from leaves here: 1 gets the inner list, 0 a null
            // pointer, which means that there is nothing to open.
            return Outline<File, std::string>(
                       top, &File::name, [inner = inside](const File& file) { return file.size ? inner : nullptr; },
                       *open, *selection)
                .column({.title = "Name"}, [](const File& file) { return Text(file.name); });
        }
    };
    Screen screen(Root{make({{"folder", 1}, {"leaf", 0}}), make({{"inner", 0}}), &open, &selection}, {400, 300});
    EXPECT_FALSE(screen.shows("inner"));
    EXPECT_TRUE(screen.press("Open"));
    EXPECT_TRUE(screen.shows("inner"));
    EXPECT_EQ(screen.find("folder")->words.isExpanded, true);
    screen.click("folder");
    // The click has selected the folder and given the list the keyboard. Left closes the selected
    // row and Right opens it again, which the set of open names has to show.
    screen.key({Key::left});
    EXPECT_FALSE(screen.shows("inner"));
    screen.key({Key::right});
    EXPECT_EQ(*open, std::set<std::string>{"folder"});
}

} // namespace

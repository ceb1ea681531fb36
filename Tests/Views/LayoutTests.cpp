/*
 * Lays out small pages in windows of known size and compares the frames of their elements, found
 * by label. Boxes and fillers stand in for real content, so most numbers follow from plain sums,
 * while texts are compared with each other because their size depends on the font. Where a layout
 * depends on a press or on the window, the test changes that and looks again.
 */
#include <gtest/gtest.h>

#include <Views/Screen.h>
#include <Views/ViewTree.h>
#include <Views/Views.h>

using namespace mac;

namespace {

/// A box that wants 40 × 20 points and says where it lies.
View box(const char* name, double width = 40, double height = 20) {
    return View(Color::red).frame(width, height).accessibility({.role = Role::image, .label = name});
}
// Without a frame of its own it takes all the room it is offered.
View filler(const char* name) { return View(Color::blue).accessibility({.role = Role::image, .label = name}); }

// One row of the table below: a page and where its element "a" has to lie.
struct Case {
    const char* name;
    View view;
    /// Of the thing called "a", in a window of 200 × 100 points.
    Rect expected;
};

} // namespace

// More sums from the table: the padded box is 60 × 30 and starts at (70, 35), so 20 leading and 10
// top put "a" at (90, 45). An offset moves only the picture: the row of two boxes starts at 60,
// "a" shows at 65, and "b" stays where it was. Half the scale about the middle takes 10 from the
// left and 5 from the top, which gives (90, 45).
TEST(Layout, PlacesViews) {
    // Content smaller than the window is centred: a box alone lies at (200 − 40) / 2 = 80 and (100
    // − 20) / 2 = 40. Two boxes with a spacing of 10 are 90 wide and start at 55, so the second
    // lies at 55 + 40 + 10 = 105.
    const Case cases[] = {
        {"alone in the middle", box("a"), {80, 40, 40, 20}},
        {"after a neighbour", HStack({.spacing = 10}, {box("b"), box("a")}), {105, 40, 40, 20}},
        {"below a neighbour", VStack({.spacing = 4}, {box("b"), box("a")}), {80, 52, 40, 20}},
        {"pushed to the end", HStack({.spacing = 0}, {Spacer(0), box("a")}), {160, 40, 40, 20}},
        {"what is left", HStack({.spacing = 0}, {box("b"), filler("a")}), {40, 0, 160, 100}},
        {"shared evenly", HStack({.spacing = 0}, {filler("b"), filler("a")}), {100, 0, 100, 100}},
        {"higher priority first",
         HStack({.spacing = 0}, {filler("b").frame({.minWidth = 30}), filler("a").layoutPriority(1)}),
         {30, 0, 170, 100}},
        {"padding", box("a").padding({.top = 10, .leading = 20}), {90, 45, 40, 20}},
        {"fills and aligns",
         box("a").frame({.maxWidth = infinity, .maxHeight = infinity, .alignment = Alignment::bottomTrailing}),
         {160, 80, 40, 20}},
        {"at least",
         filler("a")
             .frame({.width = 10})
             .frame({.minWidth = 50, .alignment = Alignment::leading})
             .fixedSize(true, false),
         {75, 0, 10, 100}},
        {"background takes the size of the content", box("b").padding(5).background(filler("a")), {75, 35, 50, 30}},
        {"overlay in a corner", box("b").overlay(box("a", 10, 10), Alignment::topTrailing), {110, 40, 10, 10}},
        {"nothing takes no room",
         HStack({.spacing = 10}, {View(), box("a"), when(false, [] { return Text("x"); })}),
         {80, 40, 40, 20}},
        {"a group's views are neighbours", HStack({.spacing = 10}, {Group({box("b"), box("a")})}), {105, 40, 40, 20}},
        {"in proportion", filler("a").aspectRatio(1), {50, 0, 100, 100}},
        {"moved, not laid out", HStack({.spacing = 0}, {box("a").offset(5, -5), box("b")}), {65, 35, 40, 20}},
        {"scaled about its middle", box("a").scale(0.5), {90, 45, 20, 10}},
        {"scrolled content starts at the top", ScrollArea(box("a", 40, 300)), {80, 0, 40, 300}},
        {"or shows its end",
         ScrollArea({.axis = Axis::horizontal, .showsEnd = true}, box("a", 300)),
         {-100, 40, 300, 20}},
    };
    for (auto& test : cases) {
        Screen screen(test.view, {200, 100});
        auto* node = screen.find("a");
        ASSERT_TRUE(node) << test.name;
        auto& r = node->frame;
        EXPECT_EQ(r, test.expected) << test.name << ": " << r.x << " " << r.y << " " << r.width << " " << r.height;
    }
}

TEST(Layout, TextWrapsTruncatesAndKeepsItsSize) {
    std::string sentence = "Caches that apps build again by themselves when they need them.";
    // A text is found by the whole sentence even where it is cut off, so one helper measures every
    // variant.
    auto sizeOf = [&](View view, Size window = {150, 200}) {
        Screen screen(view, window);
        return screen.find(sentence)->frame;
    };
    Rect wrapped = sizeOf(Text(sentence)), one = sizeOf(Text(sentence).lineLimit(1));
    Rect whole = sizeOf(Text(sentence).fixedSize());
    EXPECT_GE(wrapped.height, 3 * one.height);
    EXPECT_LE(wrapped.width, 150);
    EXPECT_LE(one.width, 150);
    // A fixed size ignores the window, so the text is more than twice as wide as the 150 points
    // there.
    EXPECT_GT(whole.width, 300);
    EXPECT_EQ(whole.height, one.height);
    // With 0.8 of its width the line fits once it is scaled to about 0.8, which is above the least
    // scale of 0.7.
    Rect smaller = sizeOf(Text(sentence).lineLimit(1).minimumScale(0.7), {0.8 * whole.width, 100});
    EXPECT_LT(smaller.height, one.height) << "before it is cut off";
    // Beside something flexible a text still gets the room that it needs.
    EXPECT_EQ(sizeOf(HStack({Text(sentence).lineLimit(1), Spacer()}), {800, 100}).width, whole.width);
}

TEST(Layout, DigitsOfEqualWidthDontShake) {
    auto width = [](const char* digits) {
        Screen screen(Text(digits).monospacedDigits());
        return screen.find(digits)->frame.width;
    };
    // In many fonts a 1 is narrower than an 8, so without equal digits these two would differ.
    EXPECT_EQ(width("11:11"), width("08:48"));
}

TEST(Layout, OffersTheFirstLayoutThatFits) {
    auto view = FirstThatFits({HStack({box("wide", 150), box("too", 150)}), box("narrow")});
    // The two wide boxes need at least 300 points, which 200 can't hold and 400 can.
    EXPECT_FALSE(Screen(view, {200, 100}).shows("wide"));
    EXPECT_TRUE(Screen(view, {200, 100}).shows("narrow"));
    EXPECT_TRUE(Screen(view, {400, 100}).shows("wide"));
}

TEST(Layout, WhatStandsInPlaceOfRowsLeavesTheTitlesOfALowTableFree) {
    for (double height : {90, 110, 170, 400}) {
        Screen table(ContentUnavailable::search("roof"), {500, height});
        const Rect title = table.find("No Results for “roof”")->frame;
        EXPECT_GE(title.y, 26) << height;
        EXPECT_LE(table.find("Check the spelling or try a new search.")->frame.bottom(), height) << height;
    }
}

TEST(Layout, ATextStandsAboveButtonsThatLeaveItTooLittleRoom) {
    struct Bar {
        View body(Context& context) const {
            // The state outlives a rebuild of the body, so the press below can make the text
            // longer.
            auto isLong = context.state(false);
            return BesideOrAbove(box("text", isLong ? 190 : 40), Button("Check", [=] { isLong = true; }));
        }
    };
    Screen screen(Bar{}, {200, 100});
    const Rect button = screen.find("Check")->frame;
    // There is room for both: the text is at the left edge, centred in the height at (100 − 20) /
    // 2.
    EXPECT_EQ(screen.find("text")->frame, Rect(0, 40, 40, 20));
    EXPECT_NEAR(button.right(), 200, 1); // texts are wide by whole pixels
    // The keyboard presses the button, and the text grows to 190. That leaves 10 of 200 points, so
    // it moves above the button, which keeps its place from the left.
    screen.key(Key::tab);
    screen.key(Key::space);
    EXPECT_LE(screen.find("text")->frame.bottom(), screen.find("Check")->frame.y);
    EXPECT_EQ(screen.find("Check")->frame.x, button.x);
    EXPECT_TRUE(screen.tree().focusedElement()) << "the keyboard stays on the button that made the text longer";
}

TEST(Layout, PanesShareWhatThoseAtTheirLimitLeave) {
    auto pane = [](const char* name) { return Drawing([](Canvas&, Size) {}).accessibilityLabel(name); };
    // The fixed pane takes 200 of 1000. Half of the other 800 would be 400, but the small pane
    // stops at 250, so the large one gets 550.
    Screen screen(SplitView({.showsDividers = false}, {{.content = pane("fixed"), .minimum = 200, .maximum = 200},
                                                       {.content = pane("small"), .minimum = 100, .maximum = 250},
                                                       {.content = pane("large"), .minimum = 100}}),
                  {1000, 100});
    EXPECT_EQ(screen.find("fixed")->frame.width, 200);
    EXPECT_EQ(screen.find("small")->frame.width, 250);
    EXPECT_EQ(screen.find("large")->frame.width, 550);
}

TEST(Layout, ManyStacksInsideEachOtherStayQuick) {
    View nested = Text("deep");
    // If each level measured its content just twice, 60 levels would come to 2^60 measurements,
    // more than 10^18.
    for (int depth = 0; depth < 60; ++depth)
        nested = depth % 2 ? View(HStack({nested, Spacer()})) : View(VStack({nested}));
    // Without remembered sizes this would take longer than anyone lives.
    EXPECT_TRUE(Screen(nested).shows("deep"));
}

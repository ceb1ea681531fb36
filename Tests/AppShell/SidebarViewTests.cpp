/*
 * Drives the sidebar on a simulated screen and checks how it works with the window's model. Clicks
 * and keys go from the screen through the sidebar's callback to the model, whose current section
 * the next drawing reads again. Other tests ask the sidebar for its title size directly, or
 * measure drawn titles through the accessibility tree.
 */
#include <AppShell/MainWindowModel.h>
#include <AppShell/SidebarView.h>
#include <CoreKit/LogRecorder.h>
#include <Views/Screen.h>
#include <Views/TextWidth.h>
#include <Views/ViewTree.h>

#include <gmock/gmock.h>

namespace norvale {
namespace {

// Refers to the model instead of copying it, so the model must outlive the screen.
struct Shown {
    MainWindowModel& model;
    View body(Context&) const {
        return SidebarView{model.sections, model.section(), [&shown = model](AppSection to) { shown.show(to); }};
    }
};

TEST(Sidebar, ClicksAndArrowKeysSwitchSections) {
    // Made before the model, so that it also catches the line for the section shown at the start.
    LogRecorder log;
    MainWindowModel model({AppSection::cleanup, AppSection::maintenance, AppSection::privacy});
    Screen screen(Shown{model}, {220, 690});
    screen.key(Key::down); // has no keyboard yet
    ASSERT_TRUE(screen.press("Maintenance"));
    // A second press on the same section adds no line to the log.
    ASSERT_TRUE(screen.press("Maintenance"));
    for (int i = 0; i < 3; ++i)
        screen.key(Key::down); // ends at the last
    // The first of the three presses goes from maintenance to privacy; the other two change and
    // log nothing.
    EXPECT_EQ(model.section(), AppSection::privacy);
    screen.key(Key::up);
    EXPECT_THAT(log.lines(),
                testing::ElementsAre("[INFO] [ui] Show section: cleanup", "[INFO] [ui] Show section: maintenance",
                                     "[INFO] [ui] Show section: privacy", "[INFO] [ui] Show section: maintenance"));
}

TEST(Sidebar, WithoutTheHelperThereIsNoMaintenance) {
    MainWindowModel model(visibleSections(false));
    // A section that isn't in the list is ignored, and the current one stays.
    model.show(AppSection::maintenance);
    EXPECT_EQ(model.section(), AppSection::cleanup);
    EXPECT_EQ(std::ranges::count(model.sections, AppSection::maintenance), 0);
}

TEST(Sidebar, TitlesShrinkUntilTheLongestWordFits) {
    EXPECT_EQ(SidebarView::titleFontSize({"Disk"}, 100, 196), 24);
    double small = SidebarView::titleFontSize({"Disk", "Great Maintenance"}, 100, 196);
    EXPECT_LT(small, 24);
    EXPECT_GE(small, 10);
    EXPECT_EQ(SidebarView::titleFontSize({"An-endless-word-that-never-fits-anywhere-at-all"}, 44, 196), 10);
}

TEST(Sidebar, NoTitleBreaksInsideAWordAtAnyHeight) {
    constexpr double width = 196;
    for (double row = 44; row < 260; ++row) {
        double size = SidebarView::titleFontSize({"Maintenance", "Big & Forgotten"}, row, width);
        // The room left for the title beside three gaps and the icon-sized part. For a row of 100
        // that is 196 - 3 * 14 - 60 = 94, and for a row of 44 it is 196 - 3 * 10 - 28 = 138.
        double room = width - 3 * std::clamp(0.16 * row, 10.0, 14.0) - std::clamp(0.6 * row, 28.0, 60.0);
        EXPECT_LE(textWidth("Maintenance", Font::system(size, Weight::heavy, FontDesign::rounded)), room) << row;
        EXPECT_GE(size, 12) << row;
    }
}

/// How high that text is drawn.
double heightOf(const std::string& text, const Element& element) {
    // A match ends the search in this branch; otherwise the tallest match below counts, and 0
    // means that the text was not found.
    auto* words = element.accessibility();
    if (words && words->role == Role::text && words->label == text) return element.frame().height;
    double height = 0;
    for (auto& child : element.children())
        height = std::max(height, heightOf(text, *child));
    return height;
}

TEST(Sidebar, TitlesDontJumpWhenTheyAreSelected) {
    MainWindowModel model(visibleSections(true));
    for (double height = 600; height < 1300; height += 50) {
        Screen screen(Shown{model}, {220, height});
        for (AppSection section : model.sections) {
            // Showing cleanup first leaves the other titles unselected for the first measurement.
            model.show(AppSection::cleanup);
            screen.settle();
            const double before = heightOf(titleOf(section), screen.tree().root());
            model.show(section);
            screen.settle();
            EXPECT_EQ(heightOf(titleOf(section), screen.tree().root()), before) << titleOf(section) << " in " << height;
        }
    }
}

} // namespace
} // namespace norvale

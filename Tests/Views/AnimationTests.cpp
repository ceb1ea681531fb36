/*
 * Steps a view tree through given times and checks what it draws while something moves, grows or
 * fades. A test changes an `Observed` value, calls `settle` to bring the tree up to date, then
 * asks `drawnAt` for later times. The animation counts from the time the tree had reached before
 * the change.
 */
#include <gtest/gtest.h>

#include <Views/Screen.h>
#include <Views/ViewTree.h>
#include <Views/Views.h>

using namespace mac;

namespace {

/// A square that sits at one of two ends, marked by a highlight that is drawn behind the chosen one.
struct Switch {
    Observed<int>* chosen;

    View body(Context& context) const {
        // The address of a remembered byte names the group; it stays the same when body runs
        // again.
        const void* group = context.remember<char>().get();
        auto end = [&](int number) {
            // Clear ends leave the red highlight as the single item drawn, as drawnAt needs.
            return View(Color::clear).frame(50, 50).background(when(number == chosen->get(), [&] {
                return View(Color::red).matchedGeometry("chosen", group);
            }));
        };
        return HStack({.spacing = 0}, {end(0), end(1)}).animation(Animation::linear(1), chosen->get());
    }
};

/// Where the only thing drawn stands at a time.
Rect drawnAt(Screen& screen, double time) {
    screen.tree().advance(time);
    auto& items = screen.tree().drawing().content;
    // No item or several give an empty rectangle, which the fading test takes as gone.
    return items.size() == 1 ? items.front().bounds : Rect{};
}

} // namespace

TEST(Animation, MovesWhatHasANamesakeElsewhere) {
    Observed<int> chosen = 0;
    Screen screen(Switch{&chosen}, {100, 50});
    EXPECT_EQ(drawnAt(screen, 10).x, 0);
    chosen = 1;
    screen.settle();
    EXPECT_EQ(drawnAt(screen, 10).x, 0);
    // Half of the one second covers half of the 50 between the ends.
    EXPECT_NEAR(drawnAt(screen, 10.5).x, 25, 0.01);
    EXPECT_EQ(drawnAt(screen, 11).x, 50);
    EXPECT_EQ(screen.tree().drawing().framesPerSecond, 0);
}

TEST(Animation, TrimmedOutlinesGrow) {
    struct Edge {
        Observed<double>& part;
        View body(Context&) const {
            return Rectangle().trim(0, part).stroke(Color::red, 1).animation(Animation::linear(1), part.get());
        }
    };
    // The outline is 4 * 100 = 400 long: 0.05 is 20, 0.25 is 100, and halfway 0.15 is 60. The
    // tolerance leaves room for the stroke's width.
    Observed<double> part = 0.05;
    Screen screen(Edge{part}, {100, 100});
    EXPECT_NEAR(drawnAt(screen, 10).width, 20, 4);
    part = 0.25;
    screen.settle();
    EXPECT_NEAR(drawnAt(screen, 10.5).width, 60, 4);
    EXPECT_NEAR(drawnAt(screen, 11).width, 100, 4);
}

TEST(Animation, ReducedMotionChangesAtOnce) {
    Observed<int> chosen = 0;
    Screen screen(Switch{&chosen}, {100, 50}, Environment().with(env::reduceMotion, true));
    chosen = 1;
    screen.settle();
    // Time 0, with no step forward, already shows the far end.
    EXPECT_EQ(drawnAt(screen, 0).x, 50);
}

TEST(Animation, FadesOutWhatGivesWay) {
    Observed<bool> isShown = true;
    struct Fading {
        Observed<bool>* isShown;
        View body(Context&) const {
            return ZStack({when(isShown->get(), [] { return View(Color::red).id("red"); })
                               .transition(Transition::opacity)})
                .animation(Animation::linear(1), isShown->get());
        }
    };
    Screen screen(Fading{&isShown}, {100, 50});
    EXPECT_EQ(screen.tree().drawing().content.size(), 1u);
    isShown = false;
    screen.settle();
    // Time starts at 0 here, so 0.5 is mid-fade and 1.1 is past the one second.
    EXPECT_FALSE(drawnAt(screen, 0.5).isEmpty());
    EXPECT_TRUE(drawnAt(screen, 1.1).isEmpty());
    EXPECT_EQ(screen.tree().drawing().framesPerSecond, 0);
}

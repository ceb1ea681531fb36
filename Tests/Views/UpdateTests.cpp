/*
 * Checks how changes of Observed values reach the view tree: when bodies run again, in which order
 * reactions and painting follow, which state survives and what is repainted. The small views point
 * to values that the test owns, so these must outlive the screen. A test assigns new values, lets
 * the main queue turn or the screen settle, and then looks at the labels, a log or the repaint
 * hook. Assignments made before the same turn are handled together, so where a turn stands between
 * them is part of what is tested.
 */
#include <gtest/gtest.h>

#include <Tasks/MainQueue.h>
#include <Tasks/Observed.h>
#include <Views/AppActivity.h>
#include <Views/Screen.h>
#include <Views/ViewTree.h>
#include <Views/Views.h>

using namespace mac;

namespace {

struct Session {
    Observed<int> count = 0;
    Observed<std::string> phase = std::string("idle");
};

// Reads both phase and count in its body, so a change of either asks for a new one. With a log it
// also records each run of the body and each change of phase, in the order they happen.
struct CounterView {
    Session* session;
    std::vector<std::string>* log = nullptr;

    View body(Context&) const {
        // Captures the log pointer by value instead of this, so the reaction that copies note does
        // not depend on the view value still existing.
        auto note = [log = log](const std::string& text) {
            if (log) log->push_back(text);
        };
        note("body " + session->phase.get());
        return Text(session->phase.get() + " " + std::to_string(session->count.get()))
            .onChange(session->phase.get(),
                      [note](const std::string& before, const std::string& now) { note(before + " to " + now); });
    }
};

} // namespace

TEST(Update, RedrawsOnceForAllThatChangedTogetherAndOnlyForRealChanges) {
    Session session;
    Screen screen(CounterView{&session});
    int before = screen.tree().updateCount();

    session.count = 1;
    session.count = 2;
    session.phase = std::string("scanning");
    MainQueue::turn();
    // Three assignments to two values make one update, and the text shows the last count, 2.
    EXPECT_EQ(screen.tree().updateCount(), before + 1);
    EXPECT_TRUE(screen.shows("scanning 2"));

    // Assigning the value it already has must not cause an update.
    session.count = 2;
    MainQueue::turn();
    EXPECT_EQ(screen.tree().updateCount(), before + 1);
}

TEST(Update, ReactsToWhatWasDrawnAfterTheNewBodyAndBeforePainting) {
    Session session;
    std::vector<std::string> log;
    Screen screen(CounterView{&session, &log});
    screen.tree().window.repaint = [&](auto&) { log.push_back("paint"); };
    // Drops the "body idle" that the first drawing logged, so that only what follows is compared.
    log.clear();

    // A phase that passes within one turn is never seen.
    session.phase = std::string("loaded");
    session.phase = std::string("idle");
    MainQueue::turn();
    // The body did run, but the phase equals the one drawn before, so there is no reaction, and
    // the same text leaves nothing to paint.
    EXPECT_EQ(log, std::vector<std::string>{"body idle"});

    log.clear();
    session.phase = std::string("scanning");
    MainQueue::turn();
    EXPECT_EQ(log, (std::vector<std::string>{"body scanning", "idle to scanning", "paint"}));
}

TEST(Update, ShowsWhatReactionsChangeInTheSamePicture) {
    Session session;
    struct Clamped {
        Session* session;
        View body(Context&) const {
            return Text(std::to_string(session->count.get())).onChange(session->count.get(), [s = session](int now) {
                if (now > 10) s->count = 10;
            });
        }
    };
    Screen screen(Clamped{&session});
    std::vector<std::string> painted;
    screen.tree().window.repaint = [&](auto&) {
        for (auto& node : accessibleNodes(screen.tree().root()))
            painted.push_back(*node.words.label);
    };
    // The body first builds "50", the reaction sets the count to 10, and the body runs again with
    // "10" before anything is painted. The second reaction gets 10, which is not above the limit,
    // so it ends there.
    session.count = 50;
    screen.settle();
    EXPECT_EQ(painted, std::vector<std::string>{"10"});
}

TEST(State, BelongsToItsPlaceOrItsId) {
    struct Row {
        std::string name;
        View body(Context& context) const {
            // The 0 is only the starting value. Later bodies at the same place or id get what was
            // last set.
            auto taps = context.state(0);
            return Button(name + " " + std::to_string(taps), [=] { taps.set(taps + 1); });
        }
    };
    struct Rows {
        Observed<std::vector<std::string>>* names;
        View body(Context&) const {
            return VStack({ForEach(names->get(), std::identity(), [](auto& name) { return Row{name}; })});
        }
    };
    Observed<std::vector<std::string>> names = std::vector<std::string>{"a", "b", "b"};
    Screen screen(Rows{&names});
    EXPECT_TRUE(screen.press("b 0"));
    // Two rows share the id "b". The press reaches the first of them, and the other still shows 0,
    // so equal ids do not share state.
    EXPECT_EQ(screen.labels(), (std::vector<std::string>{"a 0", "b 1", "b 0"}));

    // Rows keep their state when they move and lose it when they go.
    names = std::vector<std::string>{"b", "a"};
    EXPECT_EQ(screen.labels(), (std::vector<std::string>{"b 1", "a 0"}));
    names = std::vector<std::string>{"a"};
    // The tree has to see the list without "b" once. Without this, both assignments would fall
    // together, "b" would never have been gone, and it would keep its 1.
    screen.settle();
    names = std::vector<std::string>{"a", "b"};
    EXPECT_EQ(screen.labels(), (std::vector<std::string>{"a 0", "b 0"}));
}

TEST(State, LivesInWhatIsBuiltFromItsSize) {
    struct Tapped {
        View body(Context& context) const {
            auto taps = context.state(0);
            return Button("taps " + std::to_string(taps), [=] { taps.set(taps + 1); });
        }
    };
    Observed<int> other = 0;
    struct Outer {
        Observed<int>* other;
        View body(Context&) const {
            return VStack({Text(std::to_string(other->get())), GeometryReader([](Size) { return Tapped{}; })});
        }
    };
    Screen screen(Outer{&other});
    EXPECT_TRUE(screen.press("taps 0"));
    // Runs the outer body again, which hands over a new reader and a new Tapped. The 1 from the
    // press must survive, as it belongs to the place and not to the view value.
    other = 7;
    EXPECT_EQ(screen.labels(), (std::vector<std::string>{"7", "taps 1"}));
}

TEST(Life, AppearsDisappearsAndCancelsItsTask) {
    std::vector<std::string> log;
    Observed<bool> isShown = true;
    struct Outer {
        Observed<bool>* isShown;
        std::vector<std::string>* log;
        View body(Context&) const {
            return when(isShown->get(), [log = log] {
                return Text("here")
                    .onAppear([log] { log->push_back("appeared"); })
                    .onDisappear([log] { log->push_back("disappeared"); })
                    .task([log]() -> Task<void> {
                        CancelHandler handler([log] { log->push_back("cancelled"); });
                        // Cancelling ends the hour's sleep early and the coroutine goes on after
                        // it, so the next line has to ask which of the two happened.
                        co_await sleepFor(std::chrono::hours(1));
                        log->push_back(isCancelled() ? "ended early" : "ended");
                    });
            });
        }
    };
    Screen screen(Outer{&isShown, &log});
    EXPECT_EQ(log, std::vector<std::string>{"appeared"});
    isShown = false;
    // Cancelling and resuming the task may take further turns, so this waits for all four entries.
    // Their order is not part of the expectation, hence the sort.
    MainQueue::runUntil([&] { return log.size() >= 4; });
    std::ranges::sort(log);
    EXPECT_EQ(log, (std::vector<std::string>{"appeared", "cancelled", "disappeared", "ended early"}));
}

TEST(Life, HearsThatTheAppBecameActiveWhileItIsShown) {
    Observed<bool> isShown = false;
    int heard = 0;
    struct Outer {
        Observed<bool>* isShown;
        int* heard;
        View body(Context&) const {
            return when(isShown->get(), [heard = heard] { return Text("here").onAppActive([heard] { ++*heard; }); });
        }
    };
    Screen screen(Outer{&isShown, &heard});
    auto comeBack = [&] {
        noteAppActive();
        screen.settle();
        return heard;
    };
    EXPECT_EQ(comeBack(), 0);
    isShown = true;
    screen.settle();
    // Appearing is not becoming active, and the activation noted while the text was hidden is not
    // delivered late.
    EXPECT_EQ(heard, 0);
    EXPECT_EQ(comeBack(), 1);
    EXPECT_EQ(comeBack(), 2);
    isShown = false;
    screen.settle();
    EXPECT_EQ(comeBack(), 2);
}

TEST(Drawing, RepaintsOnlyWhatLooksDifferent) {
    Observed<int> count = 0;
    struct Two {
        Observed<int>* count;
        View body(Context&) const {
            return HStack({.spacing = 0},
                          {Text(std::to_string(count->get())).frame(100, 100), View(Color::red).frame(100, 100)});
        }
    };
    // The two squares fill the screen exactly, with the text on the left and red from x = 100 on.
    Screen screen(Two{&count}, {200, 100});
    std::vector<Rect> changed;
    screen.tree().window.repaint = [&](auto& rects) { changed = rects; };
    count = 1;
    screen.settle();
    ASSERT_FALSE(changed.empty());
    // A rectangle that reaches 100 would touch the red half, whose look has not changed.
    for (auto& rect : changed)
        EXPECT_LT(rect.right(), 100);
}

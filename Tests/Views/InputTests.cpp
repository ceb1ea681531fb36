/*
 * Builds small pages on a Screen, sends them clicks, keys and raw pointer events, and compares
 * what the handlers wrote into a log or counter. Screen's click, press and key find their target
 * by its label or by the keyboard's place, while its tree takes events at exact points. Changes to
 * an Observed value reach the page when it is next brought up to date, which some tests use to
 * change a control in the middle of a click. The values that handlers refer to are declared before
 * the Screen, so they outlive it.
 */
#include <gtest/gtest.h>

#include <QClipboard>
#include <QGuiApplication>

#include <Tasks/MainQueue.h>
#include <Views/Screen.h>
#include <Views/Table.h>
#include <Views/ViewTree.h>
#include <Views/Views.h>

using namespace mac;

TEST(Accessibility, OffersWhatAPersonSees) {
    int pressed = 0;
    Screen screen(VStack({
        Button(HStack({Symbol("trash"), Text("Clean")}), [&] { ++pressed; }),
        Button("Off", [&] { ++pressed; }).disabled(),
        Symbol("lock.fill").accessibilityLabel("Locked"),
        Text("Secret").accessibilityHidden(),
        HStack({Text("12"), Text("percent")})
            .accessibility({.role = Role::progress, .label = "Scan", .value = "12 percent", .isWhole = true}),
        Toggle("Select", Binding<bool>::constant(true)).accessibilityIdentifier("select-all"),
    }));
    // The labels come in the order of the page. The hidden text is missing, the trash symbol adds
    // nothing to "Clean", and the whole element "Scan" stands for the two texts inside it.
    EXPECT_EQ(screen.labels(), (std::vector<std::string>{"Clean", "Off", "Locked", "Scan", "Select"}));
    EXPECT_EQ(screen.find("Scan")->words.value, "12 percent");
    // The toggle is found by its identifier here, though its label is "Select".
    EXPECT_EQ(screen.find("select-all")->words.isChecked, true);
    EXPECT_TRUE(screen.press("Clean"));
    EXPECT_FALSE(screen.press("Off"));
    EXPECT_FALSE(screen.click("Off"));
    // Neither the press nor the click on the disabled button counted.
    EXPECT_EQ(pressed, 1);
}

TEST(Pointer, TheInnermostAnswers) {
    std::string log;
    View inner = Text("Row").onTap([&] { log += "double "; }, 2).onTap([&] { log += "single "; });
    Screen screen(
        VStack({inner, Button("Button", [&] { log += "button "; })}).padding(20).contentShape(Rectangle()).onTap([&] {
            log += "card ";
        }));
    // The first click of the two runs the single tap at once, without waiting for a second. The
    // second click then runs only the double tap, and the card around the row hears of neither.
    screen.click("Row", 2);
    screen.click("Button");
    EXPECT_EQ(log, "single double button ");
    // Ten points up and left of the row is still inside the padding of 20, so the point belongs to
    // the card and to nothing within it.
    screen.tree().pointerPressed({.location = screen.find("Row")->frame.origin() - Point{10, 10}});
    screen.tree().pointerReleased({.location = screen.find("Row")->frame.origin() - Point{10, 10}});
    EXPECT_EQ(log, "single double button card ");
}

TEST(Pointer, ADragIsNoClick) {
    std::string log;
    Screen screen(
        Button("Card", [&] { log += "click "; })
            .onDrag({.changed =
                         [&](const DragValue& drag) { log += "by " + std::to_string(int(drag.translation().x)) + " "; },
                     .ended = [&](const DragValue&) { log += "end"; }}));
    Point at = screen.find("Card")->frame.center();
    screen.tree().pointerPressed({.location = at});
    screen.settle();
    // Two points are too few for a drag, so this move logs nothing. The next one reports the way
    // from where the button went down, 8 and not 6, and the release then ends the drag instead of
    // clicking.
    screen.tree().pointerMoved(at + Point{2, 0});
    screen.tree().pointerMoved(at + Point{8, 0});
    screen.tree().pointerReleased({.location = at + Point{8, 0}});
    EXPECT_EQ(log, "by 8 end");
}

TEST(Pointer, MovesTheWindowWhereNothingElseFollowsIt) {
    int moves = 0;
    // A drag without handlers is enough to keep the pointer from the window, so the divider needs
    // no callbacks for this.
    Screen screen(VStack({.spacing = 0}, {Text("Divider").onDrag({}), Text("Heading")}).windowDraggable());
    // The tree calls this function to move its window, so the test can count the calls.
    screen.tree().window.move = [&] { ++moves; };
    screen.click("Divider");
    EXPECT_EQ(moves, 0);
    screen.click("Heading");
    EXPECT_EQ(moves, 1);
}

TEST(Pointer, AButtonIsPressedInsideItsShape) {
    int pressed = 0;
    Screen screen(
        Button(Text("Orb").frame(100, 100).contentShape(Circle()), [&] { ++pressed; }).buttonStyle(PlainButtonStyle{}));
    Rect orb = screen.find("Orb")->frame;
    // The circle has a radius of 50 around (50, 50). The point (4, 4) is about 65 away from there
    // and misses it, while (50, 4) is 46 away and hits.
    for (Point at : {orb.origin() + Point{4, 4}, orb.origin() + Point{50, 4}}) {
        screen.tree().pointerPressed({.location = at});
        screen.tree().pointerReleased({.location = at});
    }
    EXPECT_EQ(pressed, 1) << "not in the corner";
}

TEST(Pointer, ADoubleClickDoesNotReachWhatTheFirstClickBrought) {
    Observed<bool> isScanning = false;
    std::string log;
    struct Page {
        Observed<bool>* isScanning;
        std::string* log;
        View body(Context&) const {
            // The handlers copy both pointers rather than refer to the Page, so they don't depend
            // on how long that one lives.
            auto set = [s = isScanning, log = log](bool to) {
                return [=] {
                    *log += to ? "scan " : "stop ";
                    *s = to;
                };
            };
            // Its own id makes Stop another button than Scan, although it takes the same place on
            // the page.
            View button = *isScanning ? View(Button("Stop", set(false))).id("stop") : View(Button("Scan", set(true)));
            return button.padding(30).contentShape(Rectangle()).onTap([log = log] { *log += "card "; });
        }
    };
    Screen screen(Page{&isScanning, &log});
    // The first click replaces Scan with Stop under the pointer. The second and third belong to
    // the same series, so they neither stop the scan nor fall through to the card.
    screen.click("Scan", 3);
    EXPECT_EQ(log, "scan ") << "nor is what lies behind it meant";
    // A new series of clicks does reach the button.
    screen.click("Stop");
    EXPECT_EQ(log, "scan stop ");
}

TEST(Pointer, WhatWaitsForAPanelOutlivesTheViewsAroundIt) {
    struct Page {
        Observed<int>& builds;
        Observed<std::set<std::string>>& selection;
        std::string& log;
        View body(Context&) const {
            // Each build of the page makes a new request that only its own handlers hold. The
            // handler watches it through a weak pointer, which expires if the closure is destroyed
            // while it still runs. Raising the count that the body reads causes the rebuild, and
            // the turn of the queue lets it happen in the middle of the handler.
            auto ask = [&builds = builds, &log = log, request = std::make_shared<int>(builds.get())] {
                std::weak_ptr needed = request;
                builds = builds + 1;
                MainQueue::turn(); // as a panel does while it is open
                log += needed.expired() ? "lost " : "kept ";
            };
            auto files = Table<std::string, std::string>(std::vector<std::string>{"File"}, std::identity(), selection)
                             .column({.title = "Name"}, [](const std::string& name) { return Text(name); })
                             .actions({.primary = [ask](const auto&) { ask(); }});
            return VStack({Button("Save", ask), View(files).padding(20)});
        }
    };
    Observed<int> builds = 0;
    Observed<std::set<std::string>> selection;
    std::string log;
    Screen screen(Page{builds, selection, log});
    screen.click("Save");
    screen.click("File", 2);
    // The double click left "File" selected, so Return runs the primary action of the table. With
    // the button and the double click that makes three times "kept".
    screen.key(Key::returnKey);
    EXPECT_EQ(log, "kept kept kept ");
}

TEST(Pointer, QuickClicksGoOnToTheNextOfTheSameKind) {
    using Entries = std::vector<std::string>;
    struct Page {
        Observed<Entries>& entries;
        View body(Context&) const {
            return VStack({ForEach(entries.get(), std::identity(),
                                   [&all = entries](const std::string& entry) {
                                       // The entry is copied, as the handler goes on to erase it
                                       // from the list.
                                       auto remove = [&all, entry] {
                                           all.edit([&](auto& e) { std::erase(e, entry); });
                                       };
                                       // Equal widths, and a list that is aligned at the top,
                                       // bring the next button under a pointer that rests. The
                                       // name of the series tells which buttons a run of clicks
                                       // may go on to.
                                       return View(Button(Text(entry).frame({.width = 80}), remove))
                                           .environment(env::clickSeries, entry.starts_with("old") ? "Remove" : "");
                                   })})
                .frame({.maxHeight = infinity, .alignment = Alignment::top});
        }
    };
    Observed<Entries> entries = Entries{"old 1", "old 2", "new", "old 3"};
    Screen screen(Page{entries});
    // The first click removes "old 1" and the second "old 2", which has moved up. Then "new" lies
    // under the pointer with an empty series, so the other three clicks do nothing and "old 3" is
    // never reached.
    screen.click("old 1", 5);
    EXPECT_EQ(*entries, (Entries{"new", "old 3"})) << "and to no other button";
}

TEST(Pointer, ADisabledControlTakesTheClickAndHearsThatItEnded) {
    struct Lit {
        View body(const ButtonConfiguration& button, Context&) const {
            return Text(button.isPressed ? "Pressed" : "Resting").frame(100, 40);
        }
    };
    Observed<bool> isBusy = false;
    std::string log;
    struct Page {
        Observed<bool>* isBusy;
        std::string* log;
        View body(Context&) const {
            auto note = [log = log](const char* text) { return [=] { *log += text; }; };
            return View(Button("Box", note("box ")))
                .buttonStyle(Lit{})
                .onHover([log = log](bool isInside) { *log += isInside ? "in " : "out "; })
                .disabled(*isBusy)
                .padding(30)
                .contentShape(Rectangle())
                .onTap(note("card "));
        }
    };
    Screen screen(Page{&isBusy, &log});
    Point at = screen.find("Resting")->frame.center();
    screen.tree().pointerMoved(at);
    screen.tree().pointerPressed({.location = at});
    EXPECT_TRUE(screen.shows("Pressed"));
    // The control is disabled between press and release. That ends the hover with one "out", and
    // the release runs neither the button nor the card.
    isBusy = true;
    screen.settle();
    screen.tree().pointerReleased({.location = at});
    EXPECT_EQ(log, "in out ");
    // A disabled control still covers the card, so this click goes to nobody.
    screen.click("Resting");
    EXPECT_EQ(log, "in out ");
    isBusy = false;
    // Had the button missed the release while it was disabled, it would come back as "Pressed".
    EXPECT_TRUE(screen.shows("Resting"));
    screen.click("Resting");
    EXPECT_EQ(log, "in out in box ");
}

TEST(Pointer, HoverEntersAndLeavesOnce) {
    std::string log;
    Screen screen(Text("Here").onHover([&](bool isInside) { log += isInside ? "in " : "out "; }));
    Point at = screen.find("Here")->frame.center();
    // The first two points lie on the text and the last two far beside it, so one of each pair
    // brings no further call.
    for (double step : {0.0, 1.0, 200.0, 300.0})
        screen.tree().pointerMoved(at + Point{step, 0});
    EXPECT_EQ(log, "in out ");
}

TEST(Keyboard, TabReachesEnabledControlsAndSpacePresses) {
    std::string log;
    struct Focusable {
        std::string name;
        std::string* log;
        View body(Context&) const {
            return Button(name, [name = name, log = log] { *log += name + " "; });
        }
    };
    Screen screen(
        VStack({Focusable{"a", &log}, View(Focusable{"b", &log}).disabled(), View(Focusable{"hidden", &log}).hidden(),
                View(Focusable{"window button", &log}).focusable(false), Focusable{"c", &log}})
            .keyboardShortcut({U'f', {.command = true}}, [&] { log += "find "; })
            .keyboardShortcut(Key::escape, [&] { log += "escape "; }));
    // Tab goes from "a" to "c", past the disabled, the hidden and the unfocusable one, and the
    // third Tab starts again at "a".
    for (int i = 0; i < 3; ++i) {
        screen.key(Key::tab);
        screen.key(Key::space);
    }
    screen.key({U'f', {.command = true}});
    screen.key(Key::escape);
    EXPECT_EQ(log, "a c a find escape ");
}

TEST(Keyboard, SpacePressesAControlWhateverItDoesAroundIt) {
    struct Page {
        Observed<std::optional<std::string>>& shown;
        Observed<int>& presses;
        View body(Context&) const {
            // Space toggles the preview here, and any other key is passed on by returning false.
            // The button inside gets the key first, so its press keeps this handler from running.
            auto preview = [&path = shown](const KeyEvent& event) {
                if (event.chord != KeyChord(Key::space)) return false;
                path = path.get() ? std::nullopt : std::optional("/a.txt");
                return true;
            };
            // One press before the loop and one in each of its five rounds make 6, so the button
            // is disabled just before the last check.
            return Button("Check", [&count = presses] { count = count + 1; })
                .disabled(presses == 6)
                .onKey(preview)
                .filePreview(shown, {"/a.txt", "/b.txt"});
        }
    };
    Observed<std::optional<std::string>> shown;
    Observed<int> presses = 0;
    Screen screen(Page{shown, presses});
    screen.key(Key::tab);
    screen.key(Key::space);
    EXPECT_EQ(presses, 1);

    // An open preview closes first, also with the keyboard on one of its three buttons or back on the control.
    for (int tabs = 0; tabs <= 4; ++tabs) {
        shown = "/a.txt";
        ASSERT_TRUE(screen.shows("Quick Look"));
        for (int i = 0; i < tabs; ++i)
            screen.key(Key::tab);
        screen.key(Key::space);
        EXPECT_FALSE(screen.shows("Quick Look")) << tabs;
        // The Space that closes the preview presses nothing. In the first round the count stays at
        // 1 here and becomes 2 with the next Space.
        EXPECT_EQ(presses, 1 + tabs);
        screen.key(Key::space);
        EXPECT_EQ(presses, 2 + tabs) << "the control has the keyboard again";
    }
    // If the disabled button let the key go, the handler around it would open the preview.
    screen.key(Key::space);
    EXPECT_FALSE(screen.shows("Quick Look")) << "a control that was disabled meanwhile keeps it";
}

TEST(Keyboard, ItsPlaceIsSeenOnlyInTheWindowInUse) {
    struct Named {
        View body(const ButtonConfiguration&, Context& context) const {
            return Text(context[env::isFocused] ? "ring" : "no ring");
        }
    };
    Screen screen(View(Button("a", [] {})).buttonStyle(Named{}));
    screen.key(Key::tab);
    EXPECT_TRUE(screen.shows("ring"));
    // The first environment is kept so that it can be put back. The ring then returns without
    // another Tab, which shows that only its display depended on the window.
    const Environment inUse = screen.tree().environment();
    screen.tree().setEnvironment(inUse.with(env::isWindowActive, false));
    EXPECT_TRUE(screen.shows("no ring"));
    screen.tree().setEnvironment(inUse);
    EXPECT_TRUE(screen.shows("ring"));
}

TEST(Keyboard, AControlThatWasDisabledOrFoldedAwayAnswersNoKey) {
    Observed<bool> isOut = false, isBusy = false;
    int pressed = 0;
    struct Page {
        Observed<bool>*isOut, *isBusy;
        int* pressed;
        View body(Context&) const {
            struct Ring {
                View body(const ButtonConfiguration&, Context& context) const {
                    return Text(context[env::isFocused] ? "Ring" : "Plain");
                }
            };
            View button = Button("Clean", [count = pressed] { ++*count; }).buttonStyle(Ring{}).disabled(*isBusy);
            return SplitView({}, {{.content = button, .minimum = 100, .maximum = 100, .isCollapsed = *isOut},
                                  {.content = Text("Rest")}});
        }
    };
    Screen screen(Page{&isOut, &isBusy, &pressed});
    // Sends both keys that press a button and returns how many arrived, from 0 to 2, setting the
    // count back for the next call. Settling first brings a change of the flags to the page before
    // the keys come.
    auto press = [&] {
        screen.settle();
        screen.key(Key::space);
        screen.key(Key::returnKey);
        return std::exchange(pressed, 0);
    };
    screen.key(Key::tab);
    EXPECT_TRUE(screen.shows("Ring"));
    EXPECT_EQ(press(), 2);
    isBusy = true;
    EXPECT_TRUE(screen.shows("Plain"));
    EXPECT_EQ(press(), 0);
    isBusy = false;
    // No Tab was needed: the button kept its place while it was disabled.
    EXPECT_EQ(press(), 2);
    isOut = true;
    EXPECT_EQ(press(), 0);
    EXPECT_EQ(screen.labels(), std::vector<std::string>{"Rest"});
}

TEST(Scrolling, StopsAtTheEndsAndShowsWhatHasTheKeyboard) {
    std::vector<View> rows;
    for (int i = 0; i < 50; ++i)
        rows.push_back(Button("Row " + std::to_string(i), [] {}));
    Screen screen(ScrollArea(VStack(rows)), {200, 100});
    auto top = [&](const char* name) { return screen.find(name)->frame.y; };
    EXPECT_EQ(top("Row 0"), 0);
    // The result says whether anything moved. Scrolling by 30 puts the first row 30 above the
    // window.
    EXPECT_TRUE(screen.tree().scrolled({100, 50}, {0, 30}));
    EXPECT_EQ(top("Row 0"), -30);
    // Far more than the 30 points there are, so the content stops at its start. From there the
    // next call has nothing to move and returns false.
    screen.tree().scrolled({100, 50}, {0, -500});
    EXPECT_EQ(top("Row 0"), 0);
    EXPECT_FALSE(screen.tree().scrolled({100, 50}, {0, -10}));

    // Going backwards with nothing focused yet leads to the last row, which lies far below the 100
    // points of the window until the area scrolls to it.
    screen.tree().focusNext(true);
    EXPECT_GE(top("Row 49"), 0);
    EXPECT_LE(top("Row 49"), 100);
}

TEST(Text, CanBeMarkedAndCopied) {
    std::string opened;
    // Joined texts are one element, so the label below holds the words of both.
    Text text = Text("Error 5 in ") + Text::markdown("[Help](help:5)");
    Screen screen(text.textSelectable().environment(env::openURL, [&](const std::string& url) { opened = url; }));
    auto* node = screen.find("Error 5 in Help");
    ASSERT_TRUE(node);
    Rect area = node->frame;
    screen.tree().pointerPressed({.location = {area.x, area.center().y}});
    // "Error 5" is 7 of 15 characters, or 0.467 of them, so 0.47 of the width ends the selection
    // about there.
    screen.tree().pointerMoved({area.x + area.width * 0.47, area.center().y});
    screen.tree().pointerReleased({.location = {area.x + area.width * 0.47, area.center().y}});
    screen.key({U'c', {.command = true}});
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "Error 5");

    // Eight points before the right edge is on "Help". Pressing and releasing without a move
    // follows the link.
    Point link{area.right() - 8, area.center().y};
    screen.tree().pointerPressed({.location = link});
    screen.tree().pointerReleased({.location = link});
    EXPECT_EQ(opened, "help:5");
}

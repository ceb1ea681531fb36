/*
 * Checks windows against the real window system: closing and quitting, signals, places on screens,
 * full screen, cursors, accessibility, fields, scroll bars and menu shortcuts. The tests share one
 * application for the whole program, so the handlers they give it have to be taken back before
 * their captured variables are used again. Tests set up the fixture's options first and then
 * construct a Window from them. Input goes straight to the host widget or its view tree; settle()
 * then runs posted work, while waitFor() waits for what the window system does in its own time.
 */
#include <gtest/gtest.h>

#include <csignal>

#include <QAccessible>
#include <QApplication>
#include <QDeadlineTimer>
#include <QLineEdit>
#include <QMouseEvent>
#include <QScreen>
#include <QtTest/qtestspontaneevent.h>

#include <Desktop/Application.h>
#include <Desktop/Modal.h>
#include <Desktop/Window.h>
#include <Services/Settings.h>
#include <Support/TestHome.h>
#include <Tasks/MainQueue.h>
#include <Views/HostWidget.h>
#include <Views/ViewTree.h>
#include <Views/Views.h>

#include "TestApplication.h"

using namespace mac;

namespace {

// Gives each test fresh options, a log and content with a sheet that opens while isAsking is true.
// Handlers append words to the log, so comparing it checks both which of them ran and in what
// order.
struct WindowTest : testing::Test {
    static void SetUpTestSuite() { makeTestApplication(); }
    void settle() {
        for (int i = 0; i < 5; ++i)
            MainQueue::turn();
    }
    // Handles events in slices of up to 50 ms until the condition holds or 20 seconds are over.
    // The condition is asked once more at the end, so a change made by the last slice still
    // counts.
    static bool waitFor(const std::function<bool()>& isTrue) {
        for (QDeadlineTimer end(20'000); !isTrue() && !end.hasExpired();)
            QApplication::processEvents(QEventLoop::AllEvents, 50);
        return isTrue();
    }
    static void send(Window& window, QEvent::Type type, QPointF at) {
        // On a release the button is no longer among those held down, though it is still the one
        // that caused the event.
        const bool isHeld = type != QEvent::MouseButtonRelease;
        QMouseEvent event(type, at, window.host().mapToGlobal(at), Qt::LeftButton,
                          isHeld ? Qt::LeftButton : Qt::NoButton, Qt::NoModifier);
        QSpontaneKeyEvent::setSpontaneous(&event); // from the window system
        // Delivers the event before returning, so its direct effects can be checked on the next
        // line.
        qApp->notify(&window.host(), &event);
    }
    // The handlers capture the fixture and locals of the test by reference, but the application
    // lives on. Without this, the next test's windows could call into variables that are gone.
    ~WindowTest() override { Application::setEvents({}); }

    Observed<bool> isAsking;
    std::string log;
    WindowOptions options{.size = Size{400, 300}};
    View content = Text("Content").sheet(isAsking, [] { return Text("Sure?"); });
};

} // namespace

TEST_F(WindowTest, AnOpenSheetRefusesToCloseAndToQuit) {
    Application::forceReducedMotion(true);
    Application::setEvents({.willQuit = [&] { log += "quit "; }});
    options.closed = [&] { log += "closed "; };
    Window window(content, options);
    window.show();
    isAsking = true;
    settle();
    EXPECT_TRUE(window.hasSheet());
    // With the sheet open both calls must refuse before anything is announced, which is why the
    // log is still empty below.
    EXPECT_FALSE(window.close());
    EXPECT_FALSE(Application::quit());
    EXPECT_TRUE(window.isVisible());
    EXPECT_EQ(log, "");

    isAsking = false;
    settle();
    EXPECT_TRUE(window.close());
    EXPECT_EQ(log, "closed quit ") << "the last window takes the app with it";
}

TEST_F(WindowTest, TheAppAsksWhileASheetOrAPanelIsOpen) {
    Window window(content, options);
    window.show();
    EXPECT_FALSE(Application::isAsking());
    isAsking = true;
    settle();
    EXPECT_TRUE(Application::isAsking());
    isAsking = false;
    settle();
    EXPECT_FALSE(Application::isAsking());

    Modal panel;
    bool isAskingInPanel = false;
    // Has to be posted before run(), which doesn't return until end() is called. The check
    // therefore runs from inside the panel's own loop, while the captured locals are still alive.
    MainQueue::post([&] {
        isAskingInPanel = Application::isAsking();
        panel.end();
    });
    panel.run(Text("Which folder?"), {});
    EXPECT_TRUE(isAskingInPanel);
    EXPECT_FALSE(Application::isAsking());
}

TEST_F(WindowTest, ASignalEndsTheAppAsQuitDoesWhateverSheetIsOpen) {
    bool isReady = false;
    Application::setEvents({.shouldQuit =
                                [&] {
                                    log += "asked ";
                                    return isReady;
                                },
                            .willQuit = [&] { log += "quit "; }});
    Window window(content, options);
    window.show();
    isAsking = true;
    settle();
    ASSERT_TRUE(window.hasSheet());
    // By default this signal would end the test program, so getting to the next line already shows
    // that the application handles it. The answer is looked for only after events have been
    // processed.
    std::raise(SIGINT);
    QApplication::processEvents();
    EXPECT_EQ(log, "asked ");
    // Unlike quit(), which an open sheet blocks, a signal still gets as far as shouldQuit. The
    // first one is turned down by false; the second, of another kind, takes the same way and now
    // ends in willQuit.
    isReady = true;
    std::raise(SIGTERM);
    QApplication::processEvents();
    EXPECT_EQ(log, "asked asked quit ");
}

TEST_F(WindowTest, TheAppEndsWithTheWindowThatHasItsMenus) {
    Application::setEvents({.willQuit = [&] { log += "quit "; }});
    Application::setMainMenu([] { return std::vector<MenuItem>{}; });
    Window other(content, options);
    // Set between the two constructions, so that only the second window is made with the main
    // menu.
    options.hasMainMenu = true;
    Window main(content, options);
    other.show();
    main.show();
    EXPECT_TRUE(other.close());
    EXPECT_EQ(log, "");
    // Shown again so that main isn't the last window when it closes. The quit that follows can
    // then only come from its having the menus.
    other.show();
    EXPECT_TRUE(main.close());
    EXPECT_EQ(log, "quit ");
}

TEST_F(WindowTest, ComingBackFromAnotherAppsWindowMakesTheAppActive) {
    Window window(content, options);
    window.show();
    QApplication::processEvents();
    // Set after the first window has been shown, so that its own activation isn't logged. Only the
    // return from the other app's window may add a word.
    Application::setEvents({.becameActive = [&] { log += "active "; }});
    options.isOfOtherApp = true;
    Window finder(content, options);
    finder.show();
    QApplication::processEvents();
    EXPECT_EQ(log, "");
    window.show();
    QApplication::processEvents();
    EXPECT_EQ(log, "active ");
}

TEST_F(WindowTest, ClosingAndQuittingCanBePutOff) {
    bool isReady = false;
    // Both questions read isReady anew at each call, so changing the one variable later lets the
    // window and the application go.
    options.shouldClose = [&] { return isReady; };
    Application::setEvents({.shouldQuit = [&] { return isReady; }, .willQuit = [&] { log += "quit "; }});
    Window window(content, options);
    window.show();
    EXPECT_FALSE(window.close());
    EXPECT_FALSE(Application::quit());
    isReady = true;
    // The window is still open here: quitting has to get past its shouldClose as well as the
    // application's shouldQuit.
    EXPECT_TRUE(Application::quit());
    EXPECT_EQ(log, "quit ");
}

TEST_F(WindowTest, ANewWindowLeavesTheOneBelowInSight) {
    Window first(content, options), second(content, options);
    first.show();
    second.show();
    // Compares the top left corners on the screen. Two windows with the same options would
    // otherwise cover each other exactly.
    EXPECT_NE(first.host().mapToGlobal(QPoint()), second.host().mapToGlobal(QPoint()));
}

TEST_F(WindowTest, IsNeverForcedToBeLargerThanTheScreen) {
    const QSize room = QGuiApplication::primaryScreen()->availableSize();
    // The minimum is too large as well, by 200 across and 100 down, so even a minimum size has to
    // give way to the room on the screen.
    options.size = options.minimumSize = Size{room.width() + 200.0, room.height() + 100.0};
    Window window(content, options);
    window.show();
    EXPECT_EQ(window.host().size(), room);
}

TEST_F(WindowTest, OpensOnItsOwnScreenAndNoLargerThanThat) {
    if (QGuiApplication::screens().size() < 2) GTEST_SKIP() << "ctest starts this with two screens";
    TestHome home;
    options.autosaveName = "Main";
    // The saved text holds the window's x, y, width and height, then the origin and name of its
    // screen. "right" was at 0 and is now at 800, so 50 becomes 850. The screen "gone" is missing,
    // so the window is pulled back until it ends at 800: 300 + 500. The third is cut to the 1200
    // by 899 its screen offers. The last reaches from 500 to 1100, across the border at 800, and
    // stays as it is.
    const std::pair<const char*, QRect> places[] = {
        {"50 60 500 400 0 0 right", {850, 60, 500, 400}}, // which has moved since
        {"2050 60 500 400 2000 0 gone", {300, 60, 500, 400}},
        {"850 60 3000 2000 800 0 right", {800, 0, 1200, 899}},
        {"500 60 600 400 0 0 left", {500, 60, 600, 400}}, // it may touch both
    };
    for (const auto& [saved, place] : places) {
        // Written before the window is made, and again in each round, so that the place left by
        // the previous window doesn't count.
        Settings::standard().setText("NSWindow Frame Main", saved);
        Window window(content, options);
        window.show();
        EXPECT_TRUE(waitFor([&] { return window.host().window()->geometry() == place; })) << saved;
    }
}

/// The window system may leave a window at another size when the desktop's scale changes.
TEST_F(WindowTest, TakesItsSavedPlaceAgainWhenTheScreenChanges) {
    TestHome home;
    options.autosaveName = "Main";
    Window window(content, options);
    window.show();
    auto* frame = window.host().window();
    const QRect place(50, 60, 500, 400);
    // Compares only the window's own four numbers; what follows them describes the screen and
    // differs between machines.
    auto isSaved = [] {
        return Settings::standard().text("NSWindow Frame Main").value_or("").starts_with("50 60 500 400 ");
    };
    frame->setGeometry(place);
    ASSERT_TRUE(waitFor(isSaved));
    // Plays the window system: a size nobody chose, followed at once by the screen's signal. No
    // events are processed in between, so the window has no quiet moment in which this size could
    // pass for the user's choice.
    frame->resize(250, 200);
    Q_EMIT frame->screen()->availableGeometryChanged(frame->screen()->availableGeometry());
    frame->close();
    // Closing mustn't save the 250 by 200 either, or the next show() would bring back the wrong
    // size.
    EXPECT_TRUE(isSaved());
    window.show();
    EXPECT_TRUE(waitFor([&] { return frame->geometry() == place; }));
}

TEST_F(WindowTest, TheGreenButtonLeavesFullScreen) {
    Window window(content, options);
    window.show();
    QApplication::processEvents();
    auto* frame = window.host().window();
    window.toggleFullScreen();
    ASSERT_TRUE(frame->isFullScreen());
    // The button belongs to the view tree and isn't a widget of its own, so it is found by its
    // accessible label and pressed as a screen reader would.
    for (const AccessibleNode& node : accessibleNodes(window.host().tree().root()))
        if (node.words.label == "zoom button") node.words.press();
    // No state at all: the window must be neither full screen nor left maximized.
    EXPECT_EQ(frame->windowState(), Qt::WindowNoState);
}

TEST_F(WindowTest, ItsRoundCornersCanBeTakenHoldOf) {
    Window window(content, options);
    window.show();
    auto cursorAt = [&](QPointF at) {
        QMouseEvent event(QEvent::MouseMove, at, window.host().mapToGlobal(at), Qt::NoButton, {}, {});
        QSpontaneKeyEvent::setSpontaneous(&event);
        qApp->notify(&window.host(), &event);
        return window.host().cursor().shape();
    };
    // The window is 400 by 300. These points lie 2 or 3 pixels from one side and about 14 from the
    // next, at the top left and bottom right, which share one diagonal cursor.
    for (const QPointF corner : {QPointF(2, 14), QPointF(14, 2), QPointF(397, 285), QPointF(385, 297)})
        EXPECT_EQ(cursorAt(corner), Qt::SizeFDiagCursor);
    EXPECT_EQ(cursorAt({397, 14}), Qt::SizeBDiagCursor);
    // At 17 pixels from the corner only the near side counts, so the cursor changes from diagonal
    // to straight. The corner's reach along a side thus ends between 14 and 17.
    EXPECT_EQ(cursorAt({2, 17}), Qt::SizeHorCursor);
    EXPECT_EQ(cursorAt({17, 2}), Qt::SizeVerCursor);
    // As far along as the corner points, but near neither side, so it belongs to the content.
    EXPECT_EQ(cursorAt({14, 14}), Qt::ArrowCursor);
}

TEST_F(WindowTest, TellsScreenReadersWhatHasTheKeyboardAndWhatItsHelpTagSays) {
    Observed<std::string> name;
    Window window(VStack({Button("Scan", [] {}).help("Looks for <junk> & more"), Button("Clean", [] {}),
                          TextField("Name", name)}),
                  options);
    window.show();
    QApplication::processEvents();
    auto& tree = window.host().tree();
    auto* reader = QAccessible::queryAccessibleInterface(&window.host());
    std::vector<std::string> heard;
    for (int i = 0; i < 3; ++i) {
        tree.focusNext();
        settle();
        auto* focused = reader->focusChild();
        ASSERT_TRUE(focused);
        EXPECT_TRUE(focused->state().focused);
        heard.push_back(focused->text(QAccessible::Name).toStdString());
        if (i == 0) {
            // The angle brackets and the ampersand must arrive as written, neither escaped nor
            // taken for markup.
            EXPECT_EQ(focused->text(QAccessible::Description), "Looks for <junk> & more");
            // Puts the pointer on the button that has a help tag. The text belongs to the button
            // alone, so the window's own description has to stay empty below.
            tree.pointerMoved({double(focused->rect().center().x()), double(focused->rect().center().y())});
        }
        EXPECT_EQ(reader->text(QAccessible::Description), "");
        // Only the item may claim the focus. If the host claimed it too, a reader would find two
        // focused things.
        EXPECT_FALSE(reader->state().focused);
    }
    EXPECT_EQ(heard, (std::vector<std::string>{"Scan", "Clean", "Name"}));
}

TEST_F(WindowTest, AScreenReaderPressesNothingThatHasGone) {
    struct Page {
        Observed<int>& presses;
        View body(Context&) const {
            if (presses > 0) return Text("Done");
            return Button("Remove", [&presses = presses] { presses = presses + 1; });
        }
    };
    Observed<int> presses = 0;
    Window window(Page{presses}, options);
    window.show();
    QApplication::processEvents();
    // Kept across the change on purpose, as a screen reader may hold on to an item after the view
    // has dropped it.
    auto* button = QAccessible::queryAccessibleInterface(&window.host())->child(0);
    ASSERT_EQ(button->text(QAccessible::Name), "Remove");
    // The first press replaces the button by "Done". A second one that still got through would
    // raise the count to 2.
    for (int i = 0; i < 2; ++i)
        button->actionInterface()->doAction(QAccessibleActionInterface::pressAction());
    settle();
    EXPECT_EQ(presses, 1);
}

TEST_F(WindowTest, AFieldThatGoesLeavesItsKeysToTheWindow) {
    struct Page {
        const Observed<bool>& isSearching;
        Observed<std::string>& text;
        View body(Context&) const { return isSearching ? View(TextField("Search", text)) : View(Text("Found")); }
    };
    Observed<bool> isSearching = true;
    Observed<std::string> text;
    Window window(Page{isSearching, text}, options);
    window.show();
    QApplication::processEvents();
    auto& tree = window.host().tree();
    tree.focusNext();
    // A text field has the keyboard in a widget of its own, so focus has really left the host
    // before the field is taken away.
    ASSERT_NE(QApplication::focusWidget(), &window.host());

    const auto heard = accessibleNodes(tree.root()); // a screen reader may still know the field
    isSearching = false;
    settle();
    EXPECT_EQ(QApplication::focusWidget(), &window.host());
    // Nothing is compared afterwards: pressing a field that no longer exists just has to return
    // without touching it.
    heard.front().words.press();
}

TEST_F(WindowTest, AClickElsewhereLeavesWhatIsMarkedInAField) {
    Observed<std::string> name = std::string("report");
    Window window(VStack({TextField("Name", name), Button("Edit", [&] { log += "edit "; })}), options);
    window.show();
    QApplication::processEvents();
    window.host().tree().focusNext();
    auto* field = dynamic_cast<QLineEdit*>(QApplication::focusWidget());
    // Moving to the field by keyboard marks its whole text, which the test needs as its starting
    // point.
    ASSERT_TRUE(field && field->hasSelectedText());
    auto edit = [&] {
        // Nodes come in the order of the stack, so 0 is the field and 1 the button.
        const Point center = accessibleNodes(window.host().tree().root())[1].frame.center();
        return QPointF(center.x, center.y);
    };
    const QPointF button = edit();
    send(window, QEvent::MouseButtonPress, button);
    send(window, QEvent::MouseButtonRelease, button);
    EXPECT_EQ(log, "edit ");
    // The button did its work, yet the field still has its selection, so an action can use what is
    // marked.
    EXPECT_EQ(field->selectedText(), "report");
}

TEST_F(WindowTest, AScrollBarAtTheEdgeScrolls) {
    Window window(ScrollArea(Text("Top").frame({.width = 400, .height = 3000, .alignment = Alignment::top})), options);
    window.show();
    QApplication::processEvents();
    auto top = [&] { return accessibleNodes(window.host().tree().root()).front().children.front().frame.y; };
    const double before = top();
    // Only 3 pixels from the right side of a window 400 wide, where the pointer could also take
    // hold of the window's edge. The scroll bar has to win there.
    const QPointF thumb(397, 60);
    send(window, QEvent::MouseButtonPress, thumb);
    send(window, QEvent::MouseMove, thumb + QPointF(0, 40));
    send(window, QEvent::MouseButtonRelease, thumb + QPointF(0, 40));
    settle();
    // The content is ten times as high as the window, so 40 pixels on the bar stand for roughly
    // 400 of content. Asking for more than 100 leaves room for the exact length of the track.
    EXPECT_LT(top(), before - 100);
}

TEST_F(WindowTest, MenuShortcutsWorkInEveryWindow) {
    Application::setMainMenu([&] {
        return std::vector<MenuItem>{MenuItem::submenu(
            "File", {{.title = "Go", .action = [&] { log += "go "; }, .shortcut = KeyChord('g', {.command = true})}})};
    });
    Window window(content, options);
    // The result tells whether the key was used. The window isn't even shown, and the same letter
    // without the command key must be left to others.
    EXPECT_TRUE(window.host().otherKeys({KeyChord('g', {.command = true})}));
    EXPECT_FALSE(window.host().otherKeys({KeyChord('g', {})}));
    EXPECT_EQ(log, "go ");

    Modal panel;
    MainQueue::post([&] {
        EXPECT_FALSE(window.host().otherKeys({KeyChord('g', {.command = true})}));
        panel.end();
    });
    panel.run(Text("Which folder?"), {});
    EXPECT_EQ(log, "go ") << "nothing happens behind an open panel";
    // The fixture's destructor takes back only the events. The menu's action captures the log, so
    // it must be removed here before the fixture goes.
    Application::setMainMenu({});
}

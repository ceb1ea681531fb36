/*
 * Drives a live window with key presses and compares what Qt's accessibility interface reports
 * about the item in focus: its name, role, state and identity. Spoken owns the window and shows it
 * at once; key() hands a press to the view tree and lets the main queue run, and item() and name()
 * then ask the host widget for its focus child. The application must exist before a Spoken is
 * built, which the suite's setup takes care of. Observed values belong to each test and are
 * changed from outside to see how the focus follows.
 */
#include <gtest/gtest.h>

#include <QAccessible>
#include <QApplication>

#include <Desktop/Alert.h>
#include <Desktop/Application.h>
#include <Desktop/Window.h>
#include <Tasks/MainQueue.h>
#include <Views/HostWidget.h>
#include <Views/ViewTree.h>
#include <Views/Views.h>

#include "TestApplication.h"

using namespace mac;

namespace {

/// A window as a screen reader finds it: it speaks what has the keyboard.
struct Spoken {
    explicit Spoken(View content) : window(std::move(content), {.size = Size{400, 300}}) {
        window.show();
        QApplication::processEvents();
        settle();
    }
    // Turns the queue a fixed five times, because work done in one turn may post more for the
    // next. It doesn't check that the queue is empty, so a longer chain of posted work would need
    // more turns.
    static void settle() {
        for (int i = 0; i < 5; ++i)
            MainQueue::turn();
    }
    void key(Key key) {
        window.host().tree().keyPressed({KeyChord(key), {}});
        settle();
    }
    QAccessibleInterface* item() {
        settle();
        return QAccessible::queryAccessibleInterface(&window.host())->focusChild();
    }
    // Without an item in focus this gives "nothing", so that a lost focus fails a comparison
    // instead of following a null pointer.
    std::string name() { return item() ? item()->text(QAccessible::Name).toStdString() : "nothing"; }

    Window window;
};

struct ScreenReaderTest : testing::Test {
    static void SetUpTestSuite() {
        makeTestApplication();
        Application::forceReducedMotion(true);
    }
};

struct Question {
    View body(Context&) const { return Text("Remove it?"); }
};
struct Result {
    int count;
    View body(Context&) const { return Text(std::to_string(count) + " removed"); }
};

} // namespace

TEST_F(ScreenReaderTest, AQuestionAndItsResultInTheSameSheetAreTwoThings) {
    Observed<bool> isAsking;
    Observed<int> removed;
    // Reads removed each time the sheet's content is built, so one open sheet goes from Question
    // to Result without being closed.
    auto page = [&] { return removed > 0 ? View(Result{removed}) : View(Question{}); };
    Spoken spoken(Button("Remove…", [&] { isAsking = true; }).sheet(isAsking, page));
    spoken.key(Key::tab);
    EXPECT_EQ(spoken.name(), "Remove…");
    spoken.key(Key::space);
    EXPECT_EQ(spoken.name(), "Remove it?");
    const auto question = QAccessible::uniqueId(spoken.item());
    removed = 1;
    EXPECT_EQ(spoken.name(), "1 removed");
    const auto result = QAccessible::uniqueId(spoken.item());
    // Another type of view in the same place has to be a new item, or a reader could take the
    // result for the old question. From 1 to 2 the type stays Result, so there the identity must
    // stay too.
    EXPECT_NE(result, question);
    removed = 2;
    EXPECT_EQ(spoken.name(), "2 removed");
    EXPECT_EQ(QAccessible::uniqueId(spoken.item()), result) << "only its count changed";
}

TEST_F(ScreenReaderTest, ATaskHasTheKeyboardWhileItsButtonWaits) {
    struct Page {
        Observed<bool>& isScanning;
        View body(Context&) const {
            return VStack({Button("Scan", [&is = isScanning] { is = true; }).disabled(isScanning),
                           when(isScanning, [] { return ProgressBar(0.5, "Scanning"); })});
        }
    };
    Observed<bool> isScanning;
    Spoken spoken(Page{isScanning});
    spoken.key(Key::tab);
    spoken.key(Key::space);
    // The press disables the button that had the focus. The focus must pass to the progress bar
    // and return to the button once that is enabled again.
    EXPECT_EQ(spoken.name(), "Scanning");
    isScanning = false;
    EXPECT_EQ(spoken.name(), "Scan");
}

TEST_F(ScreenReaderTest, TheLitItemOfAMenuHasTheKeyboard) {
    auto items = [] { return std::vector<MenuItem>{{"Macintosh HD", [] {}}, {"Backup", [] {}}}; };
    Spoken spoken(Menu("Disk", items));
    std::vector<std::string> heard;
    for (Key pressed : {Key::tab, Key::space, Key::down, Key::down, Key::escape}) {
        spoken.key(pressed);
        heard.push_back(spoken.name());
    }
    // One entry for each key: Tab reaches the button, Space opens the menu with no item lit and
    // therefore an empty name, two Downs light the items in turn, and Escape gives the focus back
    // to the button.
    EXPECT_EQ(heard, (std::vector<std::string>{"Disk", "", "Macintosh HD", "Backup", "Disk"}));
    EXPECT_EQ(spoken.item()->text(QAccessible::Description), "Opens a menu.");
}

TEST_F(ScreenReaderTest, AButtonThatMayBeChosenIsARadioButton) {
    Spoken spoken(HStack({Button("Size", [] {}).accessibilitySelected(),
                          Button("Name", [] {}).accessibilitySelected(false), Button("Sort", [] {})}));
    // Each Tab reaches the next button. Giving accessibilitySelected at all, even with false,
    // makes a radio button; "Sort" goes without it and stays a plain button.
    for (auto [role, isChecked] :
         {std::pair(QAccessible::RadioButton, true), {QAccessible::RadioButton, false}, {QAccessible::Button, false}}) {
        spoken.key(Key::tab);
        EXPECT_EQ(spoken.item()->role(), role);
        EXPECT_EQ(bool(spoken.item()->state().checked), isChecked);
    }
}

TEST_F(ScreenReaderTest, AnAlertIsADialogWhoseCancelButtonKeepsReturn) {
    const Alert alert{.title = "Install the new version?", .buttons = {"Install", "Later"}};
    std::vector<int> answers;
    Spoken spoken(AlertView{alert, [&](int button) { answers.push_back(button); }});
    EXPECT_EQ(spoken.name(), "Install the new version?");
    EXPECT_EQ(spoken.item()->role(), QAccessible::Dialog);
    for (Key pressed : {Key::returnKey, Key::tab, Key::tab, Key::returnKey})
        spoken.key(pressed);
    // The first Return comes before any Tab and answers 0, "Install". After two Tabs the same key
    // answers 1, "Later".
    EXPECT_EQ(answers, (std::vector{0, 1}));
}

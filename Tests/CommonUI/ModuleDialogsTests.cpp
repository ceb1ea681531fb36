/*
 * Drives the confirmation and the notice from the keyboard and by their buttons. Both hang on an
 * observed optional: setting it brings the dialog up, and any answer must empty it again. Since a
 * new dialog has to wait for the last one to leave, the tests that show several in a row wait for
 * the text first.
 */
#include <CommonUI/ModuleDialogs.h>

#include <Tasks/MainQueue.h>
#include <Views/Screen.h>
#include <gtest/gtest.h>

using namespace norvale;

namespace {

/// A sheet comes once the one before has slid away.
bool waitFor(Screen& screen, const std::string& text) {
    return MainQueue::runUntil([&] { return screen.shows(text); });
}

// Holds references only, so the file and the list must outlive the screen that shows it.
struct AsksAbout {
    Observed<std::optional<std::string>>& file;
    std::vector<std::string>& removed;

    View body(Context&) const {
        return Text("Files").modifier(ModuleItemConfirmation<std::string>{
            file, [](const std::string& name) { return ConfirmationTexts{"Remove " + name + "?", "", "Remove"}; },
            "trash",
            [&shared = *this](const std::string& name) {
                // The name belongs to the value that the dialog shows, so that value may only be
                // emptied once this has returned.
                EXPECT_TRUE(shared.file->has_value()) << "the dialog closes after the action";
                shared.removed.push_back(name);
            }});
    }
};

struct Tells {
    Observed<std::optional<ModuleNoticeText>>& notice;
    View body(Context&) const { return Text("Files").modifier(ModuleNotice{notice, "trash", "OK"}); }
};

} // namespace

TEST(ModuleDialogsTest, ReturnConfirmsUnlessCancelHasTheKeyboard) {
    Observed<std::optional<std::string>> file;
    std::vector<std::string> removed;
    AsksAbout view{file, removed};
    Screen screen(View{view});
    // Without Tab, Return confirms. One Tab leads to "Cancel", where Return and Space both cancel,
    // and a second Tab leads on to the confirming button. Escape cancels wherever the keyboard is.
    struct {
        const char* name;
        std::vector<Key> keys;
    } answers[] = {{"a.txt", {Key::escape}},
                   {"b.txt", {Key::returnKey}},
                   {"c.txt", {Key::tab, Key::returnKey}}, // on "Cancel"
                   {"d.txt", {Key::tab, Key::space}},
                   {"e.txt", {Key::tab, Key::escape}},
                   {"f.txt", {Key::tab, Key::tab, Key::returnKey}}};
    for (auto& [name, keys] : answers) {
        file = name;
        ASSERT_TRUE(waitFor(screen, "Remove " + std::string(name) + "?"));
        for (Key key : keys)
            screen.key(key);
        // Whatever the answer was, the dialog must be gone and the value empty, or the next name
        // couldn't be asked about.
        EXPECT_FALSE(screen.shows("Cancel"));
        EXPECT_EQ(file.get(), std::nullopt);
    }
    EXPECT_EQ(removed, (std::vector<std::string>{"b.txt", "f.txt"}));
}

TEST(ModuleDialogsTest, ANoticeIsClearedByReadingIt) {
    Observed<std::optional<ModuleNoticeText>> notice;
    Screen screen(Tells{notice});
    notice = ModuleNoticeText{"Not removed", "These files are in use.", {{"a.txt", "busy"}}};
    // No dialog came before this one, so it shows without waiting. A row is read out as its name
    // and reason together.
    EXPECT_TRUE(screen.shows("a.txt, busy"));
    EXPECT_FALSE(screen.shows("Cancel"));
    EXPECT_TRUE(screen.press("OK"));
    EXPECT_EQ(notice.get(), std::nullopt);

    // A title alone is enough for a notice, and Escape counts as having read it.
    notice = ModuleNoticeText{"Not removed"};
    ASSERT_TRUE(waitFor(screen, "Not removed"));
    screen.key(Key::escape);
    EXPECT_EQ(notice.get(), std::nullopt);
}

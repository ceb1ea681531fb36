#include <CommonUI/ModuleDialogs.h>

#include <Support/RunFor.h>
#include <Views/Screen.h>
#include <gtest/gtest.h>

using namespace norvale;

namespace {

/// Until sheets have moved.
void settle(Screen& screen) {
    runFor(std::chrono::milliseconds(400));
    screen.settle();
}

struct AsksAbout {
    Observed<std::optional<std::string>>& file;
    std::vector<std::string>& removed;

    View body(Context&) const {
        return Text("Files").modifier(ModuleItemConfirmation<std::string>{
            file, [](const std::string& name) { return ConfirmationTexts{"Remove " + name + "?", "", "Remove"}; },
            "trash",
            [&shared = *this](const std::string& name) {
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

TEST(ModuleDialogsTest, ReturnConfirmsAndEscapeCancels) {
    Observed<std::optional<std::string>> file;
    std::vector<std::string> removed;
    AsksAbout view{file, removed};
    Screen screen(View{view});
    struct {
        const char* name;
        Key key;
    } answers[] = {{"a.txt", Key::escape}, {"b.txt", Key::returnKey}};
    for (auto [name, key] : answers) {
        file = name;
        settle(screen);
        EXPECT_TRUE(screen.shows("Remove " + std::string(name) + "?"));
        screen.key(key);
        settle(screen);
        EXPECT_FALSE(screen.shows("Cancel"));
        EXPECT_EQ(file.get(), std::nullopt);
    }
    EXPECT_EQ(removed, std::vector<std::string>{"b.txt"});
}

TEST(ModuleDialogsTest, ANoticeIsClearedByReadingIt) {
    Observed<std::optional<ModuleNoticeText>> notice;
    Screen screen(Tells{notice});
    notice = ModuleNoticeText{"Not removed", "These files are in use.", {{"a.txt", "busy"}}};
    settle(screen);
    EXPECT_TRUE(screen.shows("a.txt") && screen.shows("busy"));
    EXPECT_FALSE(screen.shows("Cancel"));
    EXPECT_TRUE(screen.press("OK"));
    EXPECT_EQ(notice.get(), std::nullopt);
    settle(screen);

    notice = ModuleNoticeText{"Not removed"};
    settle(screen);
    screen.key(Key::escape);
    EXPECT_EQ(notice.get(), std::nullopt);
}

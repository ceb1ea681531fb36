/*
 * Drives a text field and a slider on a Screen with made-up keys and clicks, and compares the
 * Observed values bound to them. Each test is one running scenario: focus, text and counters carry
 * over from step to step, so the order of the key presses matters.
 */
#include <gtest/gtest.h>

#include <Views/Screen.h>
#include <Views/Views.h>

using namespace mac;

TEST(TextField, EditsSubmitsAndClears) {
    Observed<std::string> text;
    Observed<bool> isFocused;
    int submitted = 0, escaped = 0;
    Screen screen(VStack({TextField("Search", text,
                                    {.isFocused = isFocused, .submit = [&] { ++submitted; }, .clearsOnEscape = true}),
                          Button("Next", [] {})})
                      .keyboardShortcut(Key::escape, [&] { ++escaped; }));
    screen.key(KeyChord('a', {}), "a");
    EXPECT_EQ(text.get(), "") << "without the keyboard nothing is typed";

    isFocused = true;
    screen.settle();
    screen.key(KeyChord('a', {}), "a");
    screen.key(KeyChord('b', {}), "b");
    screen.key(Key::returnKey);
    EXPECT_EQ(text.get(), "ab");
    EXPECT_EQ(submitted, 1);
    EXPECT_EQ(screen.find("Search")->words.value, "ab");

    screen.key(Key::escape);
    EXPECT_EQ(text.get(), "");
    // The first Escape was used up by clearing "ab". This one finds the field empty and reaches
    // the shortcut on the surrounding stack.
    screen.key(Key::escape);
    EXPECT_EQ(escaped, 1) << "only an empty field leaves Escape to others";

    screen.key(Key::tab);
    EXPECT_FALSE(isFocused);
    EXPECT_TRUE(screen.click("Search"));
    EXPECT_TRUE(isFocused);

    text = "old";
    screen.key(Key::tab);
    screen.key(Key::tab);
    screen.key(KeyChord('n', {}), "n");
    EXPECT_EQ(text.get(), "n") << "what is typed after Tab replaces the text";
}

TEST(Slider, MovesInSteps) {
    Observed<double> level{1};
    Screen screen(Slider(level, {.maximum = 3, .step = 1}).frame({.width = 200}).accessibilityLabel("Similarity"));
    screen.click("Similarity");
    EXPECT_EQ(level, 2);
    screen.key(Key::tab);
    screen.key(Key::right);
    // A second full step from 3 would give 4, so the value has to stop at the maximum.
    screen.key(Key::right);
    EXPECT_EQ(level, 3);
}

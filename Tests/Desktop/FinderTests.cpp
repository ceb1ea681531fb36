/*
 * Opens a running test app from the Finder, sends Command-Q to the active window and waits until
 * that app's process has ended.
 */
#include <gtest/gtest.h>

#include <Desktop/Finder.h>
#include <Desktop/WindowFrame.h>
#include <Services/QuitRequest.h>
#include <Support/TestApp.h>
#include <Views/ViewTree.h>

#include "TestApplication.h"

using namespace mac;

TEST(Finder, TheWindowOfAnAppQuitsThatAppByItsKeys) {
    makeTestApplication();
    TempFolder folder;
    TestApp mail(folder, "Mail.app", {});
    // Looked up while the app still runs, as its end is awaited below.
    const auto app = runningApplication(mail.pid).value();
    Finder finder;
    ASSERT_TRUE(finder.openApplication(mail.bundle));
    ASSERT_TRUE(Window::Frame::active()->host().tree().keyPressed({KeyChord('q', {.command = true}), "q"}));
    EXPECT_TRUE(runToEnd(waitForEnd(app)));
}

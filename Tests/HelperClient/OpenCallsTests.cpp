/*
 * Checks that a registered call whose handle is dropped before the wait limit stays unrun, while
 * one still held is run once the limit passes, even if it was added after the limit was set.
 */
#include <HelperClient/OpenCalls.h>
#include <Tasks/MainQueue.h>

#include <gtest/gtest.h>

namespace norvale {

TEST(OpenCalls, WaitForEverUntilTheAppIsToQuit) {
    using namespace std::chrono_literals;
    OpenCalls calls;
    std::string log;
    auto note = [&](const char* word) { return [&log, word] { log += word; }; };
    auto silent = calls.add(note("silent "));
    auto answered = calls.add(note("answered "));

    calls.limitWaits(20ms);
    answered.reset();
    mac::MainQueue::runUntil([&] { return !log.empty(); });
    auto later = calls.add(note("later "));
    EXPECT_EQ(log, "silent ");
    mac::MainQueue::runUntil([&] { return log.ends_with("later "); });
}

} // namespace norvale

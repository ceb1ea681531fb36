/*
 * Runs real shell commands through runProgram and looks up real processes through ProcessList. A
 * program that started gives a result with its status and output, even if it had to be killed; one
 * that could not start gives an error text instead.
 */
#include <Services/Process.h>

#include <gmock/gmock.h>
#include <unistd.h>

namespace {

using namespace std::chrono_literals;

// Reading one pipe to its end before the other would hang here, because the shell blocks on the
// full error pipe. "sh" becomes $0 and "a  b" becomes $1; its two spaces survive only if arguments
// are passed on unsplit.
TEST(RunProgram, CapturesBothOutputsAndTheStatus) {
    // More than a pipe holds goes to standard error before anything else.
    auto result =
        mac::runProgram("/bin/sh", {"-c", "head -c 300000 /dev/zero >&2; printf '%s' \"$1\"; exit 3", "sh", "a  b"});
    ASSERT_TRUE(result);
    EXPECT_EQ(result->status, 3);
    EXPECT_EQ(result->output, "a  b");
    EXPECT_EQ(result->error.size(), 300000u);
}

TEST(RunProgram, CanJoinTheOutputs) {
    auto result =
        mac::runProgram("/bin/sh", {"-c", "echo one; echo two >&2; echo three"}, {.joinsErrorToOutput = true});
    ASSERT_TRUE(result);
    EXPECT_EQ(result->output, "one\ntwo\nthree\n");
}

TEST(RunProgram, SaysWhyItCannotStart) {
    EXPECT_EQ(mac::runProgram("/nowhere/tool", {}).error(), "The file “tool” doesn’t exist.");
    // This file exists but cannot be executed, which is another failure than a missing one.
    EXPECT_FALSE(mac::runProgram("/etc/passwd", {}));
}

TEST(RunProgram, KillsWhatTakesTooLong) {
    // The first script holds the output open while it sleeps. The second closes it at once, so the
    // limit must also cover the wait for the exit.
    for (auto script : {"echo first; exec sleep 60", "exec sleep 60 >/dev/null 2>&1"}) {
        auto start = std::chrono::steady_clock::now();
        auto result = mac::runProgram("/bin/sh", {"-c", script}, {.timeLimit = 200ms});
        ASSERT_TRUE(result);
        EXPECT_TRUE(result->ranOutOfTime);
        EXPECT_LT(std::chrono::steady_clock::now() - start, 10s);
    }
}

TEST(ProcessList, KnowsThisProcess) {
    EXPECT_THAT(mac::ProcessList::allPIDs(), testing::Contains(getpid()));
    EXPECT_THAT(mac::ProcessList::executablePath(getpid()), testing::Optional(testing::EndsWith("ServicesTests")));
    EXPECT_EQ(mac::ProcessList::userID(getpid()), getuid());
    EXPECT_EQ(mac::ProcessList::parentPID(getpid()), getppid());
}

TEST(ProcessList, KnowsNothingOfOneThatIsGone) {
    // Far above the numbers macOS gives to processes.
    constexpr pid_t beyondAll = 0x7ffffff0;
    EXPECT_EQ(mac::ProcessList::executablePath(beyondAll), std::nullopt);
    EXPECT_EQ(mac::ProcessList::parentPID(beyondAll), std::nullopt);
}

} // namespace

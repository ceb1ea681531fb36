/*
 * Runs pairs of exit status and tool output through the function that turns them into a problem
 * text, or into nothing.
 */
#include <HelperDaemon/RootMaintenance.h>

#include <gtest/gtest.h>

using namespace norvale;

namespace {

TEST(VerifyVolume, ReadsWhatTheToolFound) {
    const std::string found =
        "Problems were found (code 8). Start your Mac in macOS Recovery and run First Aid in Disk "
        "Utility.";
    struct Case {
        int status;
        const char* output;
        std::optional<std::string> problem;
    };
    // A code in the output outranks the exit status: 8 is reported with status 0 too, even after
    // an earlier 0. Without a code the last line is quoted, and without output the status.
    const Case cases[] = {
        {0, "Started\nFile system check exit code is 0\nFinished", std::nullopt},
        {0, "File system check exit code is 0\nFile system check exit code is 8", found},
        {1, "File system check exit code is 8", found},
        {1, "Started\n\nCould not unmount disk\n", "The check could not be completed: Could not unmount disk"},
        {3, "", "The check could not be completed: exit status 3"},
    };
    for (const Case& run : cases)
        EXPECT_EQ(RootMaintenance::verifyVolumeProblem(run.status, run.output), run.problem) << run.output;
}

} // namespace

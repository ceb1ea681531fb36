#include <CommonUI/ModuleScanFlow.h>

#include <Support/RunFor.h>
#include <Views/Screen.h>
#include <chrono>
#include <gtest/gtest.h>

using namespace norvale;
using namespace std::chrono_literals;

namespace {

enum class Phase { idle, scanning, loaded };

struct Flow {
    Observed<Phase>& phase;
    View body(Context&) const {
        return ModuleScanFlow{phase == Phase::idle, phase == Phase::scanning, Text("start"), Text("scanning"),
                              Text("results")};
    }
};

struct ModuleScanFlowTest : testing::Test {
    Observed<Phase> phase = Phase::idle;
    Screen screen{Flow{phase}};

    std::string shownIn(Phase next) {
        phase = next;
        return shown();
    }
    std::string shown() {
        screen.settle();
        return screen.labels().at(0);
    }
};

} // namespace

TEST_F(ModuleScanFlowTest, AQuickScanStaysUpForTwoSeconds) {
    EXPECT_EQ(shownIn(Phase::scanning), "scanning");
    runFor(200ms);
    EXPECT_EQ(shownIn(Phase::loaded), "scanning");
    runFor(1500ms);
    EXPECT_EQ(shown(), "scanning");
    runFor(400ms);
    EXPECT_EQ(shown(), "results");
    EXPECT_EQ(shownIn(Phase::scanning), "results") << "a scan that starts from the results";
}

TEST_F(ModuleScanFlowTest, GoesBackToTheStartAtOnce) {
    EXPECT_EQ(shownIn(Phase::scanning), "scanning");
    EXPECT_EQ(shownIn(Phase::loaded), "scanning");
    EXPECT_EQ(shownIn(Phase::idle), "start");
    EXPECT_EQ(shownIn(Phase::loaded), "results") << "a failure before any scan";
}

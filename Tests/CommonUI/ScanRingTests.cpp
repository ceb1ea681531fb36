/*
 * Checks the percentage that the ring works out and speaks.
 */
#include <CommonUI/ScanRing.h>

#include <cmath>

#include <Views/Screen.h>
#include <gtest/gtest.h>

namespace norvale {
namespace {

TEST(ScanRing, ShowsWholePercentages) {
    // Halves round up, so 0.125 gives 13 and 0.124 gives 12. Values outside 0 to 1 are cut to the
    // nearer end, but a missing or NaN progress gives no percentage at all.
    const std::pair<std::optional<double>, std::optional<int>> cases[] = {
        {0.125, 13}, {0.124, 12}, {-0.2, 0}, {1.7, 100}, {{}, {}}, {std::nan(""), {}},
    };
    for (auto& [progress, percentage] : cases)
        EXPECT_EQ(ScanRing(progress, "Scanning…").percentage(), percentage);
}

TEST(ScanRing, SaysHowFarItIs) {
    Screen known(ScanRing(0.42, "Scanning…")), unknown(ScanRing({}, "Looking…"));
    ASSERT_TRUE(known.shows("Scanning…") && unknown.shows("Looking…"));
    EXPECT_EQ(known.find("Scanning…")->words.value, "42 percent");
    EXPECT_EQ(unknown.find("Looking…")->words.value.value_or(""), "");
}

} // namespace
} // namespace norvale

/*
 * Checks how the bar turns disk counts into segments, their widths and a spoken summary, also when
 * the counts can't all be true.
 */
#include <CommonUI/DiskUsageBar.h>

#include <gtest/gtest.h>

namespace norvale {

// GoogleTest finds this through the namespace of Segment, so it can't move into the unnamed one
// below.
void PrintTo(const DiskUsageBar::Segment& segment, std::ostream* out) {
    *out << int(segment.part) << ": " << segment.bytes;
}

namespace {

using Part = DiskUsageBar::Part;
using Segments = std::vector<DiskUsageBar::Segment>;

// Used is cut to the total, purgeable to used, and selected to what is left: with 60 used and 10
// purgeable, 90 selected becomes 50. Empty segments are left out.
TEST(DiskUsageBar, CutsCountsThatContradictEachOther) {
    struct Case {
        int64_t total, used, purgeable, selected;
        Segments shown;
    };
    const Case cases[] = {
        {100, 60, 10, 20, {{Part::used, 30}, {Part::selected, 20}, {Part::purgeable, 10}}},
        {100, 250, 0, 0, {{Part::used, 100}}},
        {100, 60, 80, 5, {{Part::purgeable, 60}}},
        {100, 60, 10, 90, {{Part::selected, 50}, {Part::purgeable, 10}}},
        {100, -5, -5, -5, {}},
        {0, 7, 0, 0, {{Part::used, 1}}},
    };
    for (const Case& c : cases)
        EXPECT_EQ(DiskUsageBar("Disk", c.total, c.used, c.purgeable, c.selected).segments(), c.shown);
}

TEST(DiskUsageBar, SegmentsShareTheWidthThatTheGapsLeave) {
    std::vector<double> widths = DiskUsageBar("Disk", 1000, 600, 100, 200).segmentWidths(104);
    // The gaps take 4 of 104. Used is 600 - 100 - 200 = 300 of 1000 bytes, so 30 of the remaining
    // 100.
    EXPECT_EQ(widths, (std::vector<double>{30, 20, 10}));
    EXPECT_TRUE(DiskUsageBar("Disk", 1000, 0, 0, 0).segmentWidths(104).empty());
}

TEST(DiskUsageBar, TellsPurgeableSpaceApartFromUsedSpace) {
    DiskUsageBar bar("Macintosh HD", 500'000'000'000, 300'000'000'000, 100'000'000'000, 50'000'000'000);
    // Here used is 300 - 100 = 200 GB and still includes the selected 50 GB, unlike the segment.
    EXPECT_EQ(bar.accessibilitySummary(), "Macintosh HD: used 200 GB, selected 50 GB, purgeable 100 GB, free 200 GB");
}

} // namespace
} // namespace norvale

#include <Views/AdaptiveGrid.h>

#include <gtest/gtest.h>

namespace mac {
namespace {

TEST(AdaptiveGrid, HasAsManyColumnsAsFit) {
    struct Case {
        double maximumColumnWidth, gridWidth;
        int count;
        double width, leading;
    };
    const Case cases[] = {
        {infinity, 416, 2, 200, 0}, // exactly two
        {infinity, 415, 1, 415, 0},
        {infinity, 100, 1, 100, 0}, // less than one
        {250, 630, 2, 250, 57},     // centred, as columns grow no further
    };
    for (const Case& c : cases) {
        AdaptiveColumns columns({200, c.maximumColumnWidth, 16}, c.gridWidth);
        EXPECT_EQ(columns.count, c.count) << c.gridWidth;
        EXPECT_EQ(columns.width, c.width) << c.gridWidth;
        EXPECT_EQ(columns.leading, c.leading) << c.gridWidth;
    }
}

} // namespace
} // namespace mac

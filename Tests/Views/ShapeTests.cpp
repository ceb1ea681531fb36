/*
 * Checks that an inset changes the radius by the same distance, 12 inset by 2 giving 10, and that
 * a radius used up leaves square corners.
 */
#include <gtest/gtest.h>

#include <Views/Shape.h>

using namespace mac;

TEST(Shape, CornersKeepTheirDistanceWhenItShrinksOrGrows) {
    const Rect room{0, 0, 100, 60};
    EXPECT_EQ(RoundedRectangle(12).inset(2).path(room), RoundedRectangle(10).path(room.inset(2)));
    EXPECT_EQ(RoundedRectangle(12).inset(2).inset(-6).path(room), RoundedRectangle(16).path(room.inset(-4)));
    EXPECT_EQ(RoundedRectangle(3).inset(5).path(room), Rectangle().path(room.inset(5)));
    EXPECT_EQ(Capsule().inset(-4).path(room), Capsule().path(room.inset(-4)));
}

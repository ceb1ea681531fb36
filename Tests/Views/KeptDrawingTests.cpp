/*
 * Checks that a drawing is kept for as long as its version number stays the same. The chart counts
 * how often its closure runs and takes its colour from the version, so a painted pixel and the
 * count together tell a kept picture from a new one.
 */
#include <Views/KeptDrawing.h>

#include <gtest/gtest.h>

#include <Views/Screen.h>
#include <Views/ViewTree.h>
#include <Views/WindowPicture.h>

#include <QImage>

namespace mac {
namespace {

TEST(KeptDrawing, DrawsAgainOnlyForAnotherVersion) {
    Observed<std::uint64_t> version = 1;
    int drawn = 0;
    struct Chart {
        Observed<std::uint64_t>& version;
        int& drawn;
        View body(Context&) const {
            return KeptDrawing(version, [&count = drawn, color = *version == 1 ? Color(0xFF0000) : Color(0x0000FF)](
                                            Canvas& canvas, Size size) {
                ++count;
                canvas.fill(ShapePath::rect({0, 0, size.width, size.height}), color);
            });
        }
    };
    Screen screen(Chart{version, drawn}, {40, 30});
    auto pixel = [&] {
        QImage image(40, 30, QImage::Format_ARGB32_Premultiplied);
        WindowPicture picture;
        picture.resize(image.size(), 1);
        picture.paint(image, {}, QRect(0, 0, 40, 30), screen.tree(), 0);
        return image.pixelColor(20, 15).rgb() & 0xFFFFFF;
    };
    EXPECT_EQ(pixel(), 0xFF0000u);
    // This asks for the page to be drawn again with version 1 unchanged, so the closure must not
    // run a second time.
    screen.tree().invalidate();
    screen.settle();
    EXPECT_EQ(pixel(), 0xFF0000u);
    EXPECT_EQ(drawn, 1);
    version = 2;
    screen.settle();
    EXPECT_EQ(pixel(), 0x0000FFu);
    EXPECT_EQ(drawn, 2);
}

} // namespace
} // namespace mac

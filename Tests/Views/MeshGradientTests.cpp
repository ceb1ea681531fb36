/*
 * Paints a bent 3 by 3 mesh, red at its first corner and blue at its last, into pictures from 1 by
 * 1 up to 1180 by 720, and looks for pixels that were missed.
 */
#include <Views/MeshGradient.h>

#include <QImage>
#include <gtest/gtest.h>

namespace mac {
namespace {

TEST(MeshGradient, CoversEveryPixelAndMeetsItsCorners) {
    // The points inside are bent, as those of the backdrop are.
    MeshGradient mesh{3,
                      3,
                      {{0, 0}, {0.3, 0}, {1, 0}, {0, 0.6}, {0.7, 0.4}, {1, 0.45}, {0, 1}, {0.65, 1}, {1, 1}},
                      std::vector<Color>(9, Color(0x808080))};
    mesh.colors.front() = Color(0xFF0000);
    mesh.colors.back() = Color(0x0000FF);
    for (QSize size : {QSize(1, 1), QSize(17, 33), QSize(320, 200), QSize(1180, 720)}) {
        QImage picture(size, QImage::Format_ARGB32_Premultiplied);
        // A pixel that paintMesh leaves alone keeps alpha 0 and counts as a hole.
        picture.fill(Qt::transparent);
        paintMesh(mesh, ColorScheme::light, picture);
        int holes = 0;
        for (int y = 0; y < size.height(); ++y)
            for (int x = 0; x < size.width(); ++x)
                holes += qAlpha(picture.pixel(x, y)) != 255;
        EXPECT_EQ(holes, 0) << size.width() << " x " << size.height();
        EXPECT_GE(qRed(picture.pixel(0, 0)), 250);
        // In the 1 by 1 picture both corners are one pixel, which has to be red.
        if (size.width() > 100) EXPECT_GE(qBlue(picture.pixel(size.width() - 1, size.height() - 1)), 240);
    }
}

} // namespace
} // namespace mac

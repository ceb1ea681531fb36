#include <Views/Glass.h>

#include <gtest/gtest.h>

#include <Views/Screen.h>
#include <Views/ViewTree.h>

#include <QImage>
#include <QPainter>

namespace mac {
namespace {

/// Glass takes the side of the text on it, which is dark in light appearance and light in dark appearance.
TEST(Glass, LightensInLightAndDarkensInDarkAppearance) {
    constexpr int grey = 0x80;
    auto throughGlass = [](ColorScheme scheme) {
        Screen screen(Rectangle().fill(Color(0x808080)).overlay(glass(Rectangle())).colorScheme(scheme), {40, 30});
        QImage picture(40, 30, QImage::Format_RGB32);
        QPainter painter(&picture);
        screen.tree().paint(painter);
        return picture.pixelColor(20, 15).green();
    };
    EXPECT_GT(throughGlass(ColorScheme::light), grey + 20);
    EXPECT_LT(throughGlass(ColorScheme::dark), grey - 20);
}

} // namespace
} // namespace mac

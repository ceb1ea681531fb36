#include <Views/AppIcon.h>

#include <Support/TempFolder.h>

#include <QBuffer>
#include <QImage>
#include <filesystem>
#include <gtest/gtest.h>

namespace mac {
namespace {

std::string part(const std::string& kind, const std::string& content, size_t claimed = 0) {
    size_t length = claimed ? claimed : content.size() + 8;
    std::string head = kind;
    for (int shift : {24, 16, 8, 0})
        head += char(length >> shift & 255);
    return head + content;
}

TEST(AppIcon, TakesTheLargestPictureOfAnIconFile) {
    std::string small = "\x89PNG small", large = "\x89PNG much larger", old = "not a picture that can be shown";
    struct Case {
        std::string parts, picture;
    };
    const Case cases[] = {
        {part("ic07", small) + part("ic08", large) + part("il32", old), large},
        {part("il32", old), ""},
        {part("ic07", small) + part("ic08", large, 4'000'000'000), small}, // cut off
        {part("ic07", small) + part("ic08", large, 3), small},             // would never end
        {"", ""},
    };
    for (const Case& c : cases)
        EXPECT_EQ(pictureInIconFile(part("icns", c.parts)), c.picture);
    EXPECT_EQ(pictureInIconFile("icn"), "");
}

/// Whoever uninstalls apps still sees which they were; and an app that comes back has its icon again.
TEST(AppIcon, IsKnownAfterTheAppHasGone) {
    TempFolder folder;
    QByteArray png;
    QBuffer buffer(&png);
    QImage(8, 8, QImage::Format_RGB32).save(&buffer, "PNG");
    const std::string app = folder / "Mail.app";
    EXPECT_FALSE(appIcon(app));
    folder.write("Mail.app/Contents/Info.plist",
                 "<plist><dict><key>CFBundleIconFile</key><string>Icon</string></dict></plist>");
    folder.write("Mail.app/Contents/Resources/Icon.icns", part("icns", part("ic07", png.toStdString())));
    EXPECT_TRUE(appIcon(app));
    std::filesystem::remove_all(app);
    EXPECT_TRUE(appIcon(app));
}

/// A name that is too long stands for a folder that may not be entered: for user 0 there is none.
TEST(AppIcon, IsNoneForAnAppThatCannotBeReached) { EXPECT_FALSE(appIcon("/" + std::string(300, 'a') + ".app")); }

} // namespace
} // namespace mac

#include <Views/AppIcon.h>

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

} // namespace
} // namespace mac

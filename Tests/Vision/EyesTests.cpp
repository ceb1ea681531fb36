/*
 * Checks what Eyes::look reports about a picture: a print for comparing, faces, labels and a
 * score. Pictures are photographs installed on the system or are drawn here; many are then saved
 * again, scaled, cropped or blurred and looked at once more. Prints are compared by distance, with
 * a gap between the limit for copies and the limit for different pictures. The fixture skips every
 * test if the photographs are missing, including those that draw their own pictures.
 */
#include <Vision/Eyes.h>

#include <QBuffer>
#include <QImage>
#include <QPainter>
#include <cmath>
#include <fcntl.h>
#include <filesystem>
#include <gmock/gmock.h>
#include <numeric>
#include <random>
#include <set>

using namespace mac;
using namespace testing;

// With the photographs that the sample disk is made of.
namespace {

const std::string photographs = "/usr/share/backgrounds/";

Picture pictureAt(const std::string& path, int maxPixels = 512) {
    return Picture::fromFile(openKeepingAccessDate(path, O_RDONLY | O_CLOEXEC), maxPixels);
}

double distance(const Sight& one, const Sight& other) {
    double similarity = 0;
    for (std::size_t i = 0; i < one.print.size(); ++i)
        similarity += double(one.print[i]) * other.print[i];
    return std::sqrt(std::max(0.0, 2 - 2 * similarity));
}

Picture changed(const Picture& picture, const std::function<void(QImage&)>& change) {
    // A deep copy, so the change may paint on the image or replace it without touching the picture
    // passed in.
    QImage image = picture.image().copy();
    change(image);
    return Picture::fromImage(image);
}

/// Lines of strokes, which look like writing from afar.
QImage page(int seed) {
    QImage image(600, 850, QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    std::mt19937 random{std::mt19937::result_type(seed)};
    for (int y = 70; y < 780; y += 16)
        for (int x = 60; x < 530; x += 12)
            for (const int end = std::min(x + 10 + int(random() % 60), 540); x < end; x += 4)
                painter.fillRect(x, y + int(random() % 3), 2, 5 + int(random() % 4), Qt::black);
    return image;
}

/// A small light somewhere in the dark.
QImage night(int seed) {
    QImage image(600, 400, QImage::Format_RGB32);
    image.fill(Qt::black);
    QPainter painter(&image);
    painter.setBrush(Qt::white);
    // Seeds 1 and 2 put the light at x = 230 and 260. It is 20 wide, so the two do not overlap,
    // though nearly all other pixels are equal.
    painter.drawEllipse(200 + 30 * seed, 120 + 15 * seed, 20, 20);
    return image;
}

struct EyesTest : Test {
    Eyes eyes;

    void SetUp() override {
        if (!std::filesystem::exists(photographs)) GTEST_SKIP() << "the photographs aren't installed";
    }
    static Picture photograph(const std::string& name) { return pictureAt(photographs + name); }
};

} // namespace

TEST_F(EyesTest, TellsCopiesFromOtherPhotographs) {
    std::vector<Sight> others;
    for (const char* name : {"picosdeeuropa_by_Aitzol_Berasategi.jpg", "aitzgorri_by_Aitzol_Berasategi.jpg",
                             "free_by_Peter_Nerlich.jpg", "greentock_by_Peter_Nerlich.jpg"}) {
        const Picture picture = photograph(name);
        const Sight seen = eyes.look(picture);
        const int width = picture.width(), height = picture.height();
        // Needs a name of its own, because the span below only refers to these bytes.
        const std::string saved = picture.jpeg(60);
        EXPECT_LT(distance(seen, eyes.look(Picture::fromData(std::as_bytes(std::span(saved))))), 0.15);
        EXPECT_LT(distance(seen, eyes.look(Picture::fromImage(picture.image().scaled(200, 150)))), 0.3);
        const auto crop = [&](QImage& image) {
            // Cuts a twentieth off each side: a width of 500 keeps 450, starting at 25.
            image = image.copy(width / 20, height / 20, width * 9 / 10, height * 9 / 10);
        };
        EXPECT_LT(distance(seen, eyes.look(changed(picture, crop))), 0.45);
        // Compares with the pictures already seen, so each of the six pairs is checked once.
        for (const Sight& other : others)
            EXPECT_GT(distance(seen, other), 0.6);
        others.push_back(seen);
    }
}

TEST_F(EyesTest, TellsPagesAndSmallThingsInTheDarkApart) {
    for (const auto& draw : {page, night}) {
        const Picture one = Picture::fromImage(draw(1));
        const Sight seen = eyes.look(one);
        const std::string saved = one.jpeg(60);
        EXPECT_LT(distance(seen, eyes.look(Picture::fromData(std::as_bytes(std::span(saved))))), 0.2);
        EXPECT_GT(distance(seen, eyes.look(Picture::fromImage(draw(2)))), 0.5);
    }
}

TEST_F(EyesTest, KnowsPagesAndPeople) {
    const Sight person = eyes.look(pictureAt("/usr/share/matplotlib/mpl-data/sample_data/grace_hopper.jpg"));
    ASSERT_EQ(person.faces.size(), 1u);
    EXPECT_GT(person.labels.at("people"), 0.8);
    // at throws if the label is missing, so a low value has to be reported and not merely left
    // out.
    EXPECT_LT(person.labels.at("document"), 0.3);
    const Sight mountain = eyes.look(photograph("picosdeeuropa_by_Aitzol_Berasategi.jpg"));
    EXPECT_TRUE(mountain.faces.empty());
    EXPECT_LT(mountain.labels.at("document"), 0.3);
}

TEST_F(EyesTest, LooksAtPicturesOfAnyShape) {
    for (const QSize size : {QSize(1, 1), QSize(512, 1), QSize(3, 512)}) {
        QImage image(size, QImage::Format_RGB32);
        image.fill(Qt::black);
        const Sight seen = eyes.look(Picture::fromImage(image));
        EXPECT_NEAR(distance(seen, seen), 0, 0.01) << size.width() << " x " << size.height();
        // The print must have length 1, which distance relies on. The check above can't show this
        // alone: a print that is too long, or holds NaN, also gives a distance of 0 because of the
        // max there.
        EXPECT_NEAR(std::inner_product(seen.print.begin(), seen.print.end(), seen.print.begin(), 0.0), 1, 0.01);
    }
}

TEST_F(EyesTest, PrefersSharpAndWellExposedShots) {
    const Picture person = pictureAt("/usr/share/matplotlib/mpl-data/sample_data/grace_hopper.jpg");
    const Sight sharp = eyes.look(person);
    // Shrinking to a width of 110 and enlarging about fourfold loses the fine detail but keeps the
    // scene.
    const Sight blurred = eyes.look(Picture::fromImage(
        person.image().scaledToWidth(110, Qt::SmoothTransformation).scaledToWidth(437, Qt::SmoothTransformation)));
    const Sight washedOut = eyes.look(changed(person, [](QImage& image) {
        QPainter painter(&image);
        // White at 170 of 255 covers two thirds: black rises to 170 and white stays 255, so the
        // whole contrast is squeezed into the top third.
        painter.fillRect(image.rect(), QColor(255, 255, 255, 170));
    }));
    EXPECT_GT(sharp.score, blurred.score);
    EXPECT_GT(sharp.score, washedOut.score);
    // Both pictures need a face before the first ones are compared; otherwise the test ends here.
    ASSERT_FALSE(sharp.faces.empty() || blurred.faces.empty());
    EXPECT_GT(sharp.faces[0].quality, blurred.faces[0].quality);
}

TEST_F(EyesTest, NoFormatMakesAPhotoBetter) {
    const Picture photo = pictureAt(photographs + "picosdeeuropa_by_Aitzol_Berasategi.jpg", 1500);
    std::set<float> scores;
    for (const char* format : {"JPG", "PNG", "WEBP"}) {
        QBuffer file;
        file.open(QIODevice::WriteOnly);
        photo.image().save(&file, format, 95);
        const auto bytes = std::span(file.data().constData(), std::size_t(file.size()));
        // A set keeps equal scores once, so a size of 1 means that all three formats gave exactly
        // the same float.
        scores.insert(eyes.look(Picture::fromData(std::as_bytes(bytes), 512)).score);
    }
    EXPECT_THAT(scores, SizeIs(1));
}

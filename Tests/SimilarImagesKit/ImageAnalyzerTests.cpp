/*
 * Checks what is learned from a single photo: its capture time, whether it looks like a document,
 * its size and its print. The analyzer turns the bytes of a file into an ImageAnalysis, or into
 * nothing if they are no picture. A print is a vector scaled to one common length, which lets
 * ImageMatcher compare any two of them. Drawn scenes stand in for photos, so no image files are
 * needed.
 */
#include "SimilarPhotos.h"

#include <Services/ProcessFigures.h>
#include <SimilarImagesKit/ImageAnalyzer.h>
#include <SimilarImagesKit/ImageMatcher.h>
#include <Tasks/Workers.h>

#include <QBuffer>
#include <gmock/gmock.h>
#include <unistd.h>

namespace norvale {
namespace {

using namespace testing;

TEST(ImageAnalyzerTest, ReadsCaptureTimes) {
    constexpr double taken = 1'714'558'830; // 2024-05-01 10:20:30 UTC
    const struct {
        const char *text, *fraction;
        std::optional<double> time;
    } cases[] = {
        {"2024:05:01 10:20:30", "", taken},
        {"2024:05:01 10:20:30", "25", taken + 0.25},
        {"2024:05:01 10:20:30", " 5", taken + 0.5},
        {"2024:05:01 10:20:30", "x", taken},
        {"2024:05:01 10:20:30", "1e999", taken},
        {"2024-05-01 10:20:30", "", {}},
        {"0000:00:00 00:00:00", "", {}},
        {"2024:02:30 10:20:30", "", {}},
        {"2024:05:01 10:20", "", {}},
        {"", "25", {}},
    };
    for (const auto& [text, fraction, time] : cases)
        EXPECT_EQ(captureTime(text, fraction), time) << text << " " << fraction;
}

// A document label counts from 0.5 on, provided that "people" is not stronger: 0.6 loses against
// 0.7, while 0.8 against 0.8 still makes a document.
TEST(ImageAnalyzerTest, KnowsDocumentsByTheirLabels) {
    EXPECT_FALSE(looksLikeDocument({}));
    EXPECT_FALSE(looksLikeDocument({{"document", 0.6F}, {"people", 0.7F}}));
    EXPECT_TRUE(looksLikeDocument({{"screenshot", 0.5F}}));
    EXPECT_FALSE(looksLikeDocument({{"receipt", 0.49F}}));
    EXPECT_TRUE(looksLikeDocument({{"handwriting", 0.8F}, {"people", 0.8F}}));
}

TEST(ImageAnalyzerTest, AnalysesPhotosOnly) {
    ImageAnalyzer analyzer;
    const std::string text = "no picture", photo = mac::Picture::fromImage(SimilarPhotos::scene(1)).jpeg(90);
    EXPECT_FALSE(analyzer.analyze(std::as_bytes(std::span(text))));
    const auto analysis = analyzer.analyze(std::as_bytes(std::span(photo)));
    ASSERT_TRUE(analysis);
    EXPECT_EQ(analysis->pixelWidth, 640);
    EXPECT_EQ(analysis->pixelHeight, 480);
    // What the picture does not tell stays empty rather than becoming zero.
    EXPECT_EQ(analysis->captureTime, std::nullopt);
    EXPECT_EQ(analysis->faceQuality, std::nullopt);
    double length = 0;
    for (const double element : analysis->print)
        length += element * element;
    // Elements are rounded to whole numbers, so the length is off by a little.
    EXPECT_NEAR(std::sqrt(length), 32767, 10);
}

/// The app would hold it until it quits.
TEST(ImageAnalyzerTest, GivesItsMemoryBack) {
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
    GTEST_SKIP() << "sanitizers keep what was freed";
#endif
    const auto memory = [] { return mac::ProcessList::usage(::getpid())->memoryBytes; };
    const std::string photo = mac::Picture::fromImage(SimilarPhotos::scene(1)).jpeg(90);
    const std::int64_t before = memory();
    std::int64_t taken = 0;
    {
        ImageAnalyzer analyzer;
        // Four threads share one analyzer, which therefore has to bear simultaneous calls.
        mac::parallel(4, [&](int) { analyzer.analyze(std::as_bytes(std::span(photo))); });
        // Measured while the analyzer still exists; it is destroyed at the end of this block.
        taken = memory() - before;
    }
    // Shows that there was something to give back, without which the next check would mean little.
    // Half may remain, since freed memory does not all return to the system at once.
    EXPECT_GT(taken, 10'000'000);
    EXPECT_LT(memory() - before, taken / 2);
}

TEST(ImageAnalyzerTest, TellsTransparentDrawingsApart) {
    ImageAnalyzer analyzer;
    // Laid on a black or a white ground, one of these inks would vanish, and two different
    // drawings would both turn into the same blank picture. Trying both inks catches either
    // ground.
    for (const auto ink : {Qt::black, Qt::white}) {
        std::vector<ImageAnalysis> drawings;
        for (const QLine line : {QLine(20, 20, 600, 460), QLine(500, 20, 480, 460)}) {
            QImage image(640, 480, QImage::Format_ARGB32);
            // A new QImage holds random pixels until it is filled.
            image.fill(Qt::transparent);
            QPainter painter(&image);
            painter.setPen(QPen(ink, 12));
            painter.drawLine(line);
            // Painting has to be finished before the image is saved.
            painter.end();
            QBuffer file;
            file.open(QIODevice::WriteOnly);
            image.save(&file, "PNG");
            const auto bytes = std::span(file.data().constData(), std::size_t(file.size()));
            drawings.push_back(*analyzer.analyze(std::as_bytes(bytes)));
        }
        EXPECT_THAT(*ImageMatcher::match(drawings), IsEmpty());
    }
}

TEST(ImageAnalyzerTest, APrintWithoutLengthIsNone) {
    std::array<float, ImageAnalysis::printLength> values{};
    // All zeros have no direction and cannot be scaled; an infinite element has no finite length
    // either.
    EXPECT_FALSE(quantizedPrint(values));
    values[3] = std::numeric_limits<float>::infinity();
    EXPECT_FALSE(quantizedPrint(values));
    // A single element makes up the whole length: -2 / 2 * 32767 = -32767.
    values[3] = -2;
    EXPECT_EQ(quantizedPrint(values)->at(3), -32767);
}

} // namespace
} // namespace norvale

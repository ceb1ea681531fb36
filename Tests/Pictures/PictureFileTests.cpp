/*
 * Checks how encoded pictures become upright pixels in screen colours, and which input is turned
 * down. The tests typically draw a small image, encode it in memory, sometimes alter the bytes,
 * and pass them to read(), which gives an empty optional on refusal. Helpers add what the plain
 * encoding lacks: EXIF tags, a HEIC turned by its container, and a TIFF with separate colour
 * planes.
 */
#include <Pictures/PictureFile.h>

#include <QBuffer>
#include <QColorSpace>
#include <QImage>
#include <QImageWriter>
#include <QPainter>
#include <gmock/gmock.h>
#include <sys/resource.h>
#include <thread>

#include <exiv2/exiv2.hpp>
#include <libheif/heif.h>

using namespace mac;
using namespace testing;

namespace {

/// 80 x 40: red at the left, blue at the right, and green along the top.
QImage flag() {
    QImage image(80, 40, QImage::Format_RGB32);
    image.fill(Qt::red);
    QPainter painter(&image);
    painter.fillRect(40, 0, 40, 40, Qt::blue);
    painter.fillRect(0, 0, 80, 10, Qt::green);
    return image;
}

std::string encoded(const QImage& image, const char* format) {
    QBuffer buffer;
    buffer.open(QIODevice::WriteOnly);
    image.save(&buffer, format, 95);
    return buffer.data().toStdString();
}

// Exiv2 works on its own copy in memory, so the changed file must be read back from image->io()
// after writeMetadata().
std::string withExif(const std::string& file, int orientation) {
    const auto image = Exiv2::ImageFactory::open(reinterpret_cast<const Exiv2::byte*>(file.data()), long(file.size()));
    image->readMetadata();
    image->exifData()["Exif.Image.Orientation"] = std::uint16_t(orientation);
    image->exifData()["Exif.Photo.DateTimeOriginal"] = "2024:05:01 10:20:30";
    image->exifData()["Exif.Photo.SubSecTimeOriginal"] = "25";
    image->writeMetadata();
    auto& io = image->io();
    io.open();
    std::string bytes(io.size(), '\0');
    io.read(reinterpret_cast<Exiv2::byte*>(bytes.data()), long(bytes.size()));
    return bytes;
}

std::optional<PictureFile> read(const std::string& file, int maxPixels = 0) {
    return PictureFile::read(std::as_bytes(std::span(file)), maxPixels);
}

/// The main colour at a place, given as shares of the width and height.
char colour(const Picture& picture, double x, double y) {
    // At 80 x 40, the shares (.2, .6) give pixel (16, 24) in the red half and (.5, .05) give pixel
    // (40, 2) in the green edge. Shares must stay below 1 to remain inside the picture.
    const QRgb pixel = picture.image().pixel(int(picture.width() * x), int(picture.height() * y));
    return qRed(pixel) > 150 ? 'r' : qGreen(pixel) > 100 ? 'g' : 'b';
}

/// A HEIC of the flag. `orientation` is how its container turns it, in EXIF's numbers.
std::string heic(heif_orientation orientation) {
    auto* context = heif_context_alloc();
    heif_encoder* encoder = nullptr;
    if (heif_context_get_encoder_for_format(context, heif_compression_HEVC, &encoder).code) return {};
    heif_image* image = nullptr;
    heif_image_create(80, 40, heif_colorspace_RGB, heif_chroma_interleaved_RGB, &image);
    heif_image_add_plane(image, heif_channel_interleaved, 80, 40, 24);
    int stride = 0;
    auto* plane = heif_image_get_plane(image, heif_channel_interleaved, &stride);
    const QImage plain = flag().convertToFormat(QImage::Format_RGB888);
    // Copied row by row, as the plane's stride may exceed the 240 bytes (80 pixels of 3) that a
    // row holds.
    for (int row = 0; row < 40; ++row)
        std::copy_n(plain.constScanLine(row), 240, plane + std::ptrdiff_t(row) * stride);
    auto* options = heif_encoding_options_alloc();
    options->image_orientation = orientation;
    heif_image_handle* handle = nullptr;
    heif_context_encode_image(context, image, encoder, options, &handle);
    const std::string exif = withExif(encoded(flag(), "JPG"), 6); // says the same once more
    // Skips the four letters and two zero bytes in front of the TIFF header, where the EXIF data
    // proper begins.
    const auto tiff = exif.find("Exif") + 6;
    heif_context_add_exif_metadata(context, handle, exif.data() + tiff, 200);
    std::string bytes;
    heif_writer writer{1, [](heif_context*, const void* data, std::size_t size, void* into) {
                           static_cast<std::string*>(into)->assign(static_cast<const char*>(data), size);
                           return heif_error{heif_error_Ok, heif_suberror_Unspecified, ""};
                       }};
    heif_context_write(context, &writer, &bytes);
    heif_image_handle_release(handle);
    heif_encoding_options_free(options);
    heif_image_release(image);
    heif_encoder_release(encoder);
    heif_context_free(context);
    return bytes;
}

/// A black TIFF of 16 x 16 pixels with 16 bits a colour, which stores all red first, then all green, then all blue.
std::string tiffWithPlanes() {
    // Twelve bytes without padding, like a directory entry in a TIFF, so the array can be appended
    // as it lies in memory. This and the "II" mark need a little-endian machine.
    struct Entry {
        std::uint16_t tag, type;
        std::uint32_t count, value;
    };
    // Each plane takes 16 * 16 * 2 = 512 bytes after the 8 of the header, so `offsets` is 1544,
    // `lengths` 1556 and `bits` 1568. These positions must match the order in which the parts are
    // appended below.
    constexpr std::uint32_t plane = 16 * 16 * 2, offsets = 8 + 3 * plane, lengths = offsets + 12, bits = lengths + 12;
    constexpr std::uint32_t planesAt[] = {8, 8 + plane, 8 + 2 * plane}, planeLengths[] = {plane, plane, plane};
    // The fourth value pads the list to 8 bytes, which `directory` = 1568 + 8 = 1576 counts on.
    constexpr std::uint16_t bitsOfColours[] = {16, 16, 16, 0};
    // Sorted by tag. Where the count is 3, the values do not fit into the entry's last four bytes,
    // so these hold their position instead.
    constexpr Entry entries[] = {{256, 3, 1, 16},      {257, 3, 1, 16},      {258, 3, 3, bits}, {259, 3, 1, 1},
                                 {262, 3, 1, 2},       {273, 4, 3, offsets}, {277, 3, 1, 3},    {278, 3, 1, 16},
                                 {279, 4, 3, lengths}, {284, 3, 1, 2}};
    constexpr std::uint32_t directory = bits + 8;
    constexpr std::uint16_t entryCount = std::size(entries);
    std::string file = "II*";
    const auto add = [&](const auto& part) { file.append(reinterpret_cast<const char*>(&part), sizeof part); };
    add('\0');
    add(directory);
    // The zeros that fill the file up to byte 1544 are the three black planes.
    file.resize(offsets);
    add(planesAt);
    add(planeLengths);
    add(bitsOfColours);
    add(entryCount);
    add(entries);
    add(std::uint32_t(0));
    return file;
}

} // namespace

TEST(PictureFileTest, TurnsPicturesUpright) {
    // Where the green edge and the red half must be: what EXIF's numbers 1 to 8 mean.
    constexpr struct {
        double greenX, greenY, redX, redY;
    } places[] = {{.5, .05, .2, .6}, {.5, .05, .8, .6}, {.5, .95, .8, .4}, {.5, .95, .2, .4},
                  {.05, .5, .6, .2}, {.95, .5, .4, .2}, {.95, .5, .4, .8}, {.05, .5, .6, .8}};
    for (const char* format : {"JPG", "PNG", "TIFF", "WEBP"})
        for (int orientation = 1; orientation <= 8; ++orientation) {
            SCOPED_TRACE(format + std::to_string(orientation));
            const auto file = read(withExif(encoded(flag(), format), orientation));
            ASSERT_TRUE(file);
            // Orientation 6 takes places[5]: the stored top edge ends up at the right, so green is
            // expected at .95 of the width. At 40 x 80 this is column 38, within the last ten.
            const auto& place = places[orientation - 1];
            EXPECT_EQ(colour(file->picture, place.greenX, place.greenY), 'g');
            EXPECT_EQ(colour(file->picture, place.redX, place.redY), 'r');
            // From 5 on the turn swaps the sides, while storedWidth keeps the width in the file.
            EXPECT_EQ(file->picture.width(), orientation < 5 ? 80 : 40);
            EXPECT_EQ(file->storedWidth, 80);
            EXPECT_EQ(file->taken, "2024:05:01 10:20:30");
            EXPECT_EQ(file->takenFraction, "25");
        }
}

// The container and the EXIF data ask for the same quarter turn. Applying both would turn the flag
// upside down, with a width of 80 instead of 40.
TEST(PictureFileTest, AHeicIsTurnedOnce) {
    const auto bytes = heic(heif_orientation_rotate_90_cw);
    if (bytes.empty()) GTEST_SKIP() << "this libheif can't write";
    const auto file = read(bytes);
    ASSERT_TRUE(file);
    EXPECT_EQ(file->picture.width(), 40);
    EXPECT_EQ(colour(file->picture, .95, .5), 'g');
    EXPECT_EQ(file->taken, "2024:05:01 10:20:30");
    EXPECT_FALSE(read(bytes.substr(0, bytes.size() / 2)));
}

TEST(PictureFileTest, ReadsAtASmallerSize) {
    const QImage large = flag().scaled(2000, 1000);
    for (const char* format : {"JPG", "PNG"}) {
        const auto file = read(encoded(large, format), 512);
        ASSERT_TRUE(file);
        EXPECT_EQ(file->picture.width(), 512);
        EXPECT_EQ(file->picture.height(), 256);
        EXPECT_EQ(file->storedWidth, 2000);
    }
}

TEST(PictureFileTest, ColoursAreThoseOfTheScreen) {
    QImage image(16, 16, QImage::Format_RGB32);
    image.fill(QColor(180, 90, 60));
    image.setColorSpace(QColorSpace::SRgb);
    const QImage wide = image.convertedToColorSpace(QColorSpace::ProPhotoRgb);
    // Makes sure that the stored numbers differ clearly from sRGB; otherwise a reader that ignores
    // the profile would pass too.
    ASSERT_GT(std::abs(qRed(wide.pixel(8, 8)) - 180), 20);
    for (const char* format : {"JPG", "PNG"})
        EXPECT_NEAR(qRed(read(encoded(wide, format))->picture.image().pixel(8, 8)), 180, 6) << format;
}

/// What many programs write instead of a profile.
TEST(PictureFileTest, SrgbNotedByItsPrimariesAndGammaIsSrgb) {
    using namespace std::string_literals;
    const std::string gamma = "\0\0\0\4gAMA\0\0\xB1\x8F\x0B\xFC\x61\x05"s;
    // The literal is split after \x20, as the c that follows would otherwise be read as one more
    // hexadecimal digit.
    const std::string primaries = "\0\0\0\x20"
                                  "cHRM\0\0\x7A\x26\0\0\x80\x84\0\0\xFA\0\0\0\x80\xE8\0\0\x75\x30\0\0\xEA\x60"
                                  "\0\0\x3A\x98\0\0\x17\x70\x9C\xBA\x51\x3C"s;
    QImage dark(16, 16, QImage::Format_RGB32);
    dark.fill(qRgb(30, 30, 30));
    // The 8 bytes of the PNG signature and the 25 of the header chunk; the notes must come after
    // these and before the pixels.
    constexpr std::size_t headSize = 33;
    for (const auto& note : {gamma, gamma + primaries})
        EXPECT_EQ(qRed(read(encoded(dark, "PNG").insert(headSize, note))->picture.image().pixel(8, 8)), 30);
}

TEST(PictureFileTest, ABlackDrawingOnNothingShowsInAJpeg) {
    QImage drawing(40, 40, QImage::Format_ARGB32);
    drawing.fill(Qt::transparent);
    QPainter(&drawing).fillRect(0, 0, 20, 40, Qt::black);
    // JPEG has no transparency, so jpeg() must put something lighter than black behind the
    // drawing, or the right half would be as dark as the left.
    const auto file = read(Picture::fromImage(drawing).jpeg(90));
    EXPECT_LT(qGray(file->picture.image().pixel(5, 20)), 20);
    EXPECT_GT(qGray(file->picture.image().pixel(35, 20)), 100);
}

TEST(PictureFileTest, RefusesWhatIsNoWholePicture) {
    QImage grain(400, 400, QImage::Format_RGB32);
    // Noise compresses badly, so half the file surely lacks many rows. The product wraps around in
    // unsigned arithmetic, and 32-bit rows have no padding, so the pixels can be filled as one
    // array.
    for (int i = 0; i < 160'000; ++i)
        reinterpret_cast<QRgb*>(grain.bits())[i] = QRgb(i * 2654435761U);
    const std::string jpeg = encoded(grain, "JPG");
    EXPECT_TRUE(read(jpeg));
    EXPECT_TRUE(read(jpeg.substr(0, jpeg.size() - 2))); // all pixels are there
    EXPECT_FALSE(read(jpeg.substr(0, jpeg.size() / 2)));
    EXPECT_FALSE(read(jpeg.substr(0, jpeg.size() / 2), 40));
    // A TIFF with 16 bits a colour is accepted, so the depth alone is no reason to refuse the next
    // one.
    EXPECT_TRUE(read(encoded(flag().convertToFormat(QImage::Format_RGBX64), "TIFF")));
    EXPECT_FALSE(read(tiffWithPlanes())) << "its colours would come out mixed up";
    EXPECT_FALSE(read("this is a text"));
    EXPECT_FALSE(read(""));
}

TEST(PictureFileTest, RefusesWhatWouldFillTheMemory) {
    std::string jpeg = encoded(flag(), "JPG");
    const auto frame = jpeg.find("\xFF\xC0") + 5; // height and width, two bytes each
    // 0xFFDC is 65500 in both directions: about 4.3 billion pixels, or 17 GB at four bytes each,
    // claimed by a tiny file.
    jpeg.replace(frame, 4, "\xFF\xDC\xFF\xDC");
    EXPECT_FALSE(read(jpeg));
}

TEST(PictureFileTest, LargePicturesTakeTheirMemoryOneAfterTheOther) {
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
    GTEST_SKIP() << "sanitizers keep what was freed";
#endif
    constexpr int side = 7200;
    // One bit a pixel keeps the source at about 6.5 MB, so it hardly counts against the limit.
    QImage plain(side, side, QImage::Format_Mono);
    plain.fill(1);
    const std::string png = encoded(plain, "PNG");
    const auto mostMemory = [] {
        rusage usage{};
        ::getrusage(RUSAGE_SELF, &usage);
        // Linux gives the peak in kilobytes. It does not fall again, hence the comparison with the
        // value taken before the readers start.
        return usage.ru_maxrss * 1024;
    };
    const auto before = mostMemory();
    {
        std::vector<std::jthread> readers;
        for (int i = 0; i < 4; ++i)
            readers.emplace_back([&] { EXPECT_TRUE(read(png, 512)); });
    }
    // One picture at full size needs 7200 * 7200 * 4 bytes, about 207 MB. The limit is two of
    // them, which four readers decoding side by side would exceed.
    EXPECT_LT(mostMemory() - before, 2L * side * side * 4);
}

TEST(PictureFileTest, RefusesWhatWouldTakeForever) {
    QImage gray(64, 64, QImage::Format_Grayscale8);
    gray.fill(Qt::gray);
    QBuffer buffer;
    buffer.open(QIODevice::WriteOnly);
    QImageWriter writer(&buffer, "JPG");
    writer.setProgressiveScanWrite(true);
    ASSERT_TRUE(writer.write(gray));
    const auto jpeg = buffer.data().toStdString();
    EXPECT_TRUE(read(jpeg));
    // From the last scan marker up to the two-byte end marker. Repeated 300 times, it makes a
    // small file that costs a decoder pass after pass over the same pixels.
    const auto lastPass = jpeg.substr(jpeg.rfind("\xFF\xDA"), jpeg.size() - 2 - jpeg.rfind("\xFF\xDA"));
    std::string endless = jpeg.substr(0, jpeg.size() - 2);
    for (int pass = 0; pass < 300; ++pass)
        endless += lastPass;
    EXPECT_FALSE(read(endless + "\xFF\xD9"));
}

TEST(PictureFileTest, ADrawingReadsNoOtherFile) {
    // The empty comment is a placeholder of 8 characters, which with() replaces in a copy.
    const std::string drawing = R"(<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><rect width="5" )"
                                R"(height="5"/><!-- --></svg>)";
    EXPECT_TRUE(read(drawing));
    const auto with = [&](const std::string& part) {
        return std::string(drawing).replace(drawing.find("<!-- -->"), 8, part);
    };
    // /dev/null exists, so the refusal cannot come from a missing file; the reference itself must
    // be enough.
    EXPECT_FALSE(read(with(R"(<image xmlns:xlink="http://www.w3.org/1999/xlink" xlink:href="/dev/null"/>)")));
    EXPECT_FALSE(read(R"(<?xml-stylesheet type="text/css" href="/dev/null"?>)" + drawing));
}

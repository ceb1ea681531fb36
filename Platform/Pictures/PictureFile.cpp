/*
 * Turns the bytes of a picture file into an upright picture, with the size it is stored in and the
 * time it was taken. The content decides on the decoder; what comes out is scaled, brought to sRGB
 * where it names a colour space, and turned if the decoder hasn't seen to that. The helpers for
 * sizes and for large pictures serve the decoders as well.
 */
#include "PictureFile.h"

#include "Decoding.h"
#include "ExifFacts.h"

#include <QColorSpace>
#include <QTransform>

#include <algorithm>
#include <cmath>

namespace mac {

QSize fittingSize(QSize size, int maxPixels) {
    const int longer = std::max(size.width(), size.height());
    if (maxPixels <= 0 || longer <= maxPixels) return size;
    // 4000 × 3000 limited to 1000 gives 1000 × 750. A side never gets to 0, which would be an
    // empty image: 5000 × 2 limited to 100 gives 100 × 1.
    const auto fitted = [&](int side) { return std::max(1, int(std::lround(double(side) * maxPixels / longer))); };
    return {fitted(size.width()), fitted(size.height())};
}

std::unique_lock<std::mutex> takeTurn(QSize size) {
    static std::mutex large;
    constexpr std::int64_t leastPixels = 50'000'000;
    // The lock returned here holds nothing, so 8000 × 6000 (48 million) doesn't wait, but 10000 ×
    // 6000 does. An invalid size, -1 × -1, counts as one pixel and doesn't wait either.
    if (std::int64_t(size.width()) * size.height() <= leastPixels) return {};
    return std::unique_lock(large);
}

namespace {

DecodedPicture decode(std::span<const std::byte> data, int maxPixels) {
    if (isJpeg(data)) return decodeJpeg(data, maxPixels);
    return isHeif(data) ? decodeHeif(data, maxPixels) : decodeWithQt(data, maxPixels);
}

struct Turn {
    bool isMirrored;
    int quarters; // clockwise, after mirroring
};
// Stands in the order of EXIF's numbers, from 1 on: 6 finds {false, 1}, a quarter clockwise
// without mirroring.
constexpr Turn turns[] = {{false, 0}, {true, 0}, {false, 2}, {true, 2}, {true, 3}, {false, 1}, {true, 1}, {false, 3}};

/// `orientation` is EXIF's: 1 for upright pictures, 2 to 8 for mirrored and turned ones.
QImage upright(const QImage& image, int orientation) {
    if (orientation < 2 || orientation > 8) return image;
    const auto [isMirrored, quarters] = turns[orientation - 1];
    return (isMirrored ? image.mirrored(true, false) : image).transformed(QTransform().rotate(90 * quarters));
}

} // namespace

std::optional<PictureFile> PictureFile::read(std::span<const std::byte> data, int maxPixels) {
    auto [image, storedWidth, storedHeight, exif] = decode(data, maxPixels);
    if (image.isNull()) return {};
    // A decoder may give back more pixels than asked for. Smaller images keep their size, as
    // fittingSize never enlarges.
    image = image.scaled(fittingSize(image.size(), maxPixels), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    if (image.colorSpace().isValid()) image.convertToColorSpace(QColorSpace::SRgb);
    ExifFacts facts;
    if (isHeif(data)) { // what turns it upright stands outside of EXIF, too
        facts = ExifFacts::ofBlock(std::as_bytes(std::span(exif.data(), std::size_t(exif.size()))));
    } else {
        facts = ExifFacts::ofFile(data);
        image = upright(image, facts.orientation);
    }
    return PictureFile{Picture::fromImage(std::move(image)), storedWidth, storedHeight, std::move(facts.taken),
                       std::move(facts.takenFraction)};
}

} // namespace mac

#pragma once

#include <QByteArray>
#include <QImage>

#include <cstddef>
#include <cstdint>
#include <mutex>
#include <span>

/// The ways to get at a file's pixels. What they answer isn't turned upright by EXIF, and has its colour space still
/// noted in it.
namespace mac {

struct DecodedPicture {
    QImage image; ///< null when it can't be read
    int storedWidth = 0, storedHeight = 0;
    /// From its TIFF header on, where the way to get at the pixels gets it, too.
    QByteArray exif = {};
};

/// More memory than this is taken for no picture.
inline constexpr std::int64_t mostPictureBytes = std::int64_t{1} << 30;

/// `maxPixels` limits the longer side; 0 for no limit.
DecodedPicture decodeJpeg(std::span<const std::byte> data, int maxPixels);
DecodedPicture decodeHeif(std::span<const std::byte> data, int maxPixels);
DecodedPicture decodeWithQt(std::span<const std::byte> data, int maxPixels);

bool isJpeg(std::span<const std::byte> data);
/// HEIC and its relatives.
bool isHeif(std::span<const std::byte> data);

/// The size that fits, with the same proportions.
QSize fittingSize(QSize size, int maxPixels);

/// To be held while a picture of this size is decoded whole. Large ones may take a gigabyte each: only one of them has
/// its turn at a time.
std::unique_lock<std::mutex> takeTurn(QSize size);

} // namespace mac

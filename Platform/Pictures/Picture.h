#pragma once

#include <Files/Descriptor.h>

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

class QImage;

namespace mac {

/// Decoded pixels, shared by all copies. Can be made on any thread.
class Picture {
public:
    /// In bytes: a larger file is taken for no picture.
    static constexpr std::int64_t largestFile = 250'000'000;

    Picture() = default;
    /// Upright and in the colours of the screen. Nothing when the file or the data is no whole image. `maxPixels`
    /// limits the longer side and saves memory.
    static Picture fromFile(const Descriptor& file, int maxPixels = 0);
    static Picture fromData(std::span<const std::byte> data, int maxPixels = 0);
    static Picture fromImage(QImage image);

    bool isNothing() const { return !image_; }
    explicit operator bool() const { return image_ != nullptr; }
    int width() const;
    int height() const;
    /// How much memory its pixels take.
    std::size_t byteCount() const;
    const QImage& image() const;

    /// The picture with gray where it is transparent, so that both black and white lines show.
    Picture opaque() const;
    /// The picture stretched to that size in gray, a byte a pixel, row after row.
    std::vector<std::uint8_t> gray(int width, int height) const;
    /// The bytes of a JPEG file, opaque as they all are; empty when it can't be made. `quality` goes from 0 to 100.
    std::string jpeg(int quality) const;

    bool operator==(const Picture&) const = default;

private:
    std::shared_ptr<const QImage> image_;
};

} // namespace mac

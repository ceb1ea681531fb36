#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <string>

#include "View.h"

class QImage;

namespace mac {

/// Decoded pixels, shared by all copies. Can be made on any thread.
class Picture {
public:
    Picture() = default;
    /// Nothing when the file or the data is no image. `maxPixels` limits the longer side and saves memory.
    static Picture fromFile(const std::string& path, int maxPixels = 0);
    static Picture fromData(std::span<const std::byte> data, int maxPixels = 0);
    static Picture fromImage(QImage image, double scale = 1);

    bool isNothing() const { return !pixels_; }
    explicit operator bool() const { return pixels_ != nullptr; }
    /// In points.
    Size size() const;
    const QImage& image() const;
    bool operator==(const Picture&) const = default;

private:
    struct Pixels;
    std::shared_ptr<const Pixels> pixels_;
};

/// Keeps the picture's own size unless it is resizable.
class Image : public View {
public:
    explicit Image(Picture picture);
    /// Stretches to the room it gets.
    View resizable() const;
    /// Whole inside the room it gets, keeping its proportions.
    View scaledToFit() const;
    /// Covers the room it gets, cut at the edges.
    View scaledToFill() const;

private:
    Picture picture_;
};

} // namespace mac

/*
 * Makes pictures from files, bytes or a QImage, and gives out their measures, gray values and JPEG
 * bytes. The pixels all end in premultiplied ARGB32 behind a shared pointer to a const image, so
 * copies of a picture cost no pixels. A null image leaves that pointer empty, and an empty static
 * image then answers in its place, which spares the other methods a check for null.
 */
#include "Picture.h"

#include "PictureFile.h"

#include <QBuffer>
#include <QFile>
#include <QImage>
#include <QPainter>

#include <cstring>

namespace mac {

Picture Picture::fromFile(const Descriptor& file, int maxPixels) {
    QFile opened;
    // Checking the size before reading keeps a file that is too large out of memory. A QFile
    // opened on a descriptor doesn't close it, so it stays the caller's.
    if (!opened.open(file.get(), QIODevice::ReadOnly) || opened.size() > largestFile) return {};
    const QByteArray bytes = opened.readAll();
    return fromData(std::as_bytes(std::span(bytes.data(), std::size_t(bytes.size()))), maxPixels);
}

Picture Picture::fromData(std::span<const std::byte> data, int maxPixels) {
    auto file = PictureFile::read(data, maxPixels);
    return file ? std::move(file->picture) : Picture();
}

Picture Picture::fromImage(QImage image) {
    Picture picture;
    if (!image.isNull())
        picture.image_ =
            std::make_shared<const QImage>(std::move(image).convertToFormat(QImage::Format_ARGB32_Premultiplied));
    return picture;
}

int Picture::width() const { return image().width(); }
int Picture::height() const { return image().height(); }
std::size_t Picture::byteCount() const { return std::size_t(image().sizeInBytes()); }

const QImage& Picture::image() const {
    static const QImage nothing;
    return image_ ? *image_ : nothing;
}

Picture Picture::opaque() const {
    QImage opaque(image().size(), QImage::Format_RGB32);
    // The new image has no alpha, so what is drawn blends with this gray: black at half opacity
    // ends near 64.
    opaque.fill(qRgb(128, 128, 128));
    QPainter(&opaque).drawImage(0, 0, image());
    return fromImage(std::move(opaque));
}

std::vector<std::uint8_t> Picture::gray(int width, int height) const {
    const QImage small = image()
                             .scaled(width, height, Qt::IgnoreAspectRatio, Qt::SmoothTransformation)
                             .convertToFormat(QImage::Format_Grayscale8);
    std::vector<std::uint8_t> pixels;
    // Goes row by row because QImage pads each one to a multiple of four bytes: 5 gray pixels take
    // up 8.
    for (int row = 0; row < small.height(); ++row)
        pixels.insert(pixels.end(), small.constScanLine(row), small.constScanLine(row) + small.width());
    return pixels;
}

std::string Picture::jpeg(int quality) const {
    QBuffer buffer;
    buffer.open(QIODevice::WriteOnly);
    return opaque().image().save(&buffer, "JPG", quality) ? buffer.data().toStdString() : std::string();
}

} // namespace mac

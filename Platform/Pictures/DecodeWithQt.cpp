#include "Decoding.h"

#include <QBuffer>
#include <QImageReader>

namespace mac {

DecodedPicture decodeWithQt(std::span<const std::byte> data, int maxPixels) {
    [[maybe_unused]] static const bool isPrepared =
        (QImageReader::setAllocationLimit(int(mostPictureBytes >> 20)), true); // Qt's own is 128 MB
    QByteArray bytes = QByteArray::fromRawData(reinterpret_cast<const char*>(data.data()), qsizetype(data.size()));
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::ReadOnly);
    QImageReader reader(&buffer);
    const QSize stored = reader.size();
    if (const QSize wanted = fittingSize(stored, maxPixels); stored.isValid() && wanted != stored)
        reader.setScaledSize(wanted);
    const QImage image = reader.read();
    return {image, stored.isValid() ? stored.width() : image.width(),
            stored.isValid() ? stored.height() : image.height()};
}

} // namespace mac

#include "Decoding.h"
#include "ExifFacts.h"

#include <QBuffer>
#include <QColorSpace>
#include <QImageReader>
#include <QXmlStreamReader>

#include <algorithm>

namespace mac {

/// Drawings may name pictures and style sheets, which Qt would read with them: any file, even one without an end.
static bool namesFiles(const QByteArray& drawing) {
    const auto isElsewhere = [](const QXmlStreamAttribute& attribute) {
        return attribute.qualifiedName().endsWith(u"href") && !attribute.value().startsWith(u"data:");
    };
    QXmlStreamReader parts(drawing);
    parts.setNamespaceProcessing(false);
    while (!parts.atEnd()) {
        const auto part = parts.readNext();
        if (part == QXmlStreamReader::ProcessingInstruction) return true;
        if (part == QXmlStreamReader::StartElement && parts.qualifiedName().endsWith(u"image") &&
            std::ranges::any_of(parts.attributes(), isElsewhere))
            return true;
    }
    return false;
}

DecodedPicture decodeWithQt(std::span<const std::byte> data, int maxPixels) {
    [[maybe_unused]] static const bool isPrepared =
        (QImageReader::setAllocationLimit(int(mostPictureBytes >> 20)), true); // Qt's own is 128 MB
    QByteArray bytes = QByteArray::fromRawData(reinterpret_cast<const char*>(data.data()), qsizetype(data.size()));
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::ReadOnly);
    QImageReader reader(&buffer);
    const QByteArray format = reader.format(); // says nothing more once a PNG is read
    if (format == "svgz" || (format == "svg" && namesFiles(bytes))) return {};
    const QSize stored = reader.size();
    if (const QSize wanted = fittingSize(stored, maxPixels); stored.isValid() && wanted != stored)
        reader.setScaledSize(wanted);
    const auto turn = takeTurn(stored);
    QImage image = reader.read();
    // How PNGs without a profile say sRGB. Taken by the letter, they would get darker.
    if (format == "png" && image.colorSpace() == QColorSpace(QColorSpace::Primaries::SRgb, 2.2F))
        image.setColorSpace(QColorSpace::SRgb);
    // Qt takes separate planes for rows of whole pixels when a colour has more than 8 bits.
    if (format == "tiff" && image.depth() > 32 && ExifFacts::ofFile(data).hasSeparatePlanes) return {};
    return {image, stored.isValid() ? stored.width() : image.width(),
            stored.isValid() ? stored.height() : image.height()};
}

} // namespace mac

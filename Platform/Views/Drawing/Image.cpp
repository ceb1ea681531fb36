#include "Image.h"

#include <QBuffer>
#include <QFile>
#include <QImageReader>

#include "Canvas.h"
#include "Describe.h"

namespace mac {

struct Picture::Pixels {
    QImage image;
    double scale;
};

static Picture read(QIODevice& device, int maxPixels) {
    QImageReader reader(&device);
    reader.setAutoTransform(true);
    if (QSize size = reader.size();
        maxPixels > 0 && size.isValid() && std::max(size.width(), size.height()) > maxPixels)
        reader.setScaledSize(size.scaled(maxPixels, maxPixels, Qt::KeepAspectRatio));
    return Picture::fromImage(reader.read());
}

Picture Picture::fromFile(const std::string& path, int maxPixels) {
    QFile file(QFile::decodeName(QByteArray::fromStdString(path)));
    return file.open(QIODevice::ReadOnly) ? read(file, maxPixels) : Picture();
}

Picture Picture::fromData(std::span<const std::byte> data, int maxPixels) {
    QByteArray bytes = QByteArray::fromRawData(reinterpret_cast<const char*>(data.data()), qsizetype(data.size()));
    QBuffer buffer(&bytes);
    return buffer.open(QIODevice::ReadOnly) ? read(buffer, maxPixels) : Picture();
}

Picture Picture::fromImage(QImage image, double scale) {
    Picture picture;
    if (image.isNull()) return picture;
    picture.pixels_ = std::make_shared<const Pixels>(image.convertToFormat(QImage::Format_ARGB32_Premultiplied), scale);
    return picture;
}

Size Picture::size() const {
    if (!pixels_) return {};
    return {pixels_->image.width() / pixels_->scale, pixels_->image.height() / pixels_->scale};
}

const QImage& Picture::image() const {
    static const QImage nothing;
    return pixels_ ? pixels_->image : nothing;
}

namespace {

enum class Fit { none, stretch, fit, fill };

struct ImageElement : Element {
    Picture picture;
    Fit fit;
    ImageElement(Picture given, Fit how) : picture(std::move(given)), fit(how) {}

    Size sizeThatFits(const Proposal& p) override {
        Size own = picture.size();
        if (fit == Fit::none) return own;
        Size room{p.width.value_or(own.width), p.height.value_or(own.height)};
        if (fit != Fit::fit || own.width <= 0 || own.height <= 0) return room;
        double scale =
            std::min(p.width ? room.width / own.width : infinity, p.height ? room.height / own.height : infinity);
        return std::isinf(scale) ? own : Size{own.width * scale, own.height * scale};
    }
    void paint(Canvas& canvas) const override {
        if (fit != Fit::fill) return canvas.image(picture, bounds());
        Size own = picture.size();
        double scale = std::max(frame().width / own.width, frame().height / own.height);
        Size shown{own.width * scale, own.height * scale};
        Rect into{(frame().width - shown.width) / 2, (frame().height - shown.height) / 2, shown.width, shown.height};
        canvas.clipped(ShapePath::rect(bounds()), [&] { canvas.image(picture, into); });
    }
    bool isHit(Point p) const override { return bounds().contains(p); }
};

View image(const Picture& picture, Fit fit) {
    return describe([=](Context&) -> std::unique_ptr<Element> {
        if (picture.isNothing()) return nullptr;
        return std::make_unique<ImageElement>(picture, fit);
    });
}

} // namespace

Image::Image(Picture picture) : View(image(picture, Fit::none)), picture_(std::move(picture)) {}
View Image::resizable() const { return image(picture_, Fit::stretch); }
View Image::scaledToFit() const { return image(picture_, Fit::fit); }
View Image::scaledToFill() const { return image(picture_, Fit::fill); }

} // namespace mac

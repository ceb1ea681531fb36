/*
 * Turns one picture into a Sight. The pixels are converted to BGR and to gray once; BGR feeds both
 * networks and the print, gray feeds the clarity measure. The trunk network runs once for each
 * picture, and its averages serve both the print and the "document" label.
 */
#include "Eyes.h"

#include "Clarity.h"
#include "FaceFinder.h"
#include "PrintMaker.h"

#include <QImage>

#include <opencv2/imgproc.hpp>

#include <algorithm>

namespace mac {

struct Eyes::Networks {
    cv::dnn::Net trunk = cv::dnn::readNetFromONNX(VisionData::trunkNetwork().data(), VisionData::trunkNetwork().size());
    FaceFinder faceFinder;
    PrintMaker printMaker;

    /// What the picture shows: the network's output averaged over its places.
    std::vector<float> content(const cv::Mat& picture) {
        cv::Mat small; // stretched, nothing cropped
        cv::resize(picture, small, {192, 192}, 0, 0, cv::INTER_AREA);
        trunk.setInput(cv::dnn::blobFromImage(small, 1 / 57.6, {}, {103.53, 116.28, 123.675}));
        const cv::Mat output = trunk.forward();
        std::vector<float> averages;
        // The output is read as 1 x channels x height x width, and each channel becomes one
        // number.
        for (int number = 0; number < output.size[1]; ++number)
            averages.push_back(float(cv::mean(
                cv::Mat(output.size[2], output.size[3], CV_32F, const_cast<float*>(output.ptr<float>(0, number))))[0]));
        return averages;
    }
};

/// The part of a picture that shows the face.
static cv::Rect pixelsOf(const Sight::Face& face, cv::Size picture) {
    // A face may reach beyond the picture, and cutting such an area out of a cv::Mat fails. With
    // left -10 and width 50 the columns are 0 to 40. A face wholly outside gets an empty area, for
    // which clarity returns 0.
    const auto within = [](double place, int size) { return int(std::clamp(place, 0.0, double(size))); };
    const cv::Point topLeft(within(face.left, picture.width), within(face.top, picture.height));
    const cv::Point bottomRight(within(face.left + face.width, picture.width),
                                within(face.top + face.height, picture.height));
    return {topLeft, bottomRight};
}

Eyes::Eyes() {
    // The static runs this once in the process, as the setting belongs to OpenCV and not to one
    // Eyes.
    [[maybe_unused]] static const bool isPrepared = (cv::setNumThreads(1), true); // the callers are several already
    networks_ = std::make_unique<Networks>();
}
Eyes::~Eyes() = default;

Sight Eyes::look(const Picture& picture) {
    const QImage& image = picture.image();
    if (image.isNull()) return {};
    // Borrows the image's memory without a copy; rows are found by bytesPerLine, since they may be
    // padded.
    const cv::Mat pixels(image.height(), image.width(), CV_8UC4, const_cast<uchar*>(image.constBits()),
                         std::size_t(image.bytesPerLine()));
    cv::Mat colours, gray;
    cv::cvtColor(pixels, colours, cv::COLOR_BGRA2BGR);
    cv::cvtColor(colours, gray, cv::COLOR_BGR2GRAY);

    const auto content = networks_->content(colours);
    Sight sight{.print = networks_->printMaker.print(content, colours),
                .score = clarity(gray),
                .faces = networks_->faceFinder.find(colours)};
    for (Sight::Face& face : sight.faces)
        face.quality = clarity(gray(pixelsOf(face, gray.size())));
    sight.labels["document"] = networks_->printMaker.documentSureness(content);
    // The surest face is first, so its sureness is the highest. Without faces the label is absent,
    // not 0.
    if (!sight.faces.empty()) sight.labels["people"] = sight.faces.front().sureness;
    return sight;
}

} // namespace mac

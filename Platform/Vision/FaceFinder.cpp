/*
 * Finds faces with a network that takes a square of fixed size. The picture is shrunk or enlarged
 * to fit the square's top left, the network guesses boxes on two grids, and Guesses collects the
 * sure ones, already scaled back to the picture's pixels. Overlapping boxes are then reduced to
 * one for each face.
 */
#include "FaceFinder.h"

#include "VisionData.h"

#include <opencv2/imgproc.hpp>

#include <algorithm>
#include <cmath>

namespace mac {
namespace {

constexpr int side = 256; // of the picture that the network takes
constexpr float leastSureness = 0.7F, mostOverlap = 0.3F;

cv::String output(int number) {
    return "StatefulPartitionedCall/functional_1/conv2d_" + std::to_string(number) + "/BiasAdd";
}

struct Guesses {
    std::vector<cv::Rect2d> boxes;
    std::vector<float> sureness;

    /// `scores` holds one number for each guess at each place of a grid, `shapes` 16.
    void add(const cv::Mat& scores, const cv::Mat& shapes, double scale) {
        const int guesses = scores.size[1], grid = scores.size[2];
        // The square's pixels for each grid cell: a grid of 16 has cells of 16 pixels.
        const double step = double(side) / grid;
        for (int guess = 0; guess < guesses; ++guess)
            for (int y = 0; y < grid; ++y)
                for (int x = 0; x < grid; ++x) {
                    const float sure = 1 / (1 + std::exp(-scores.ptr<float>(0, guess, y)[x]));
                    // Written as a negation so that a NaN is skipped too; the size check below
                    // does the same.
                    if (!(sure >= leastSureness)) continue;
                    // The other 12 are the places of eyes, nose, mouth and ears.
                    const auto shape = [&](int number) {
                        // Each guess owns 16 channels in a row, so number 2 of guess 1 is channel
                        // 18.
                        return double(shapes.ptr<float>(0, guess * 16 + number, y)[x]);
                    };
                    const double width = shape(2), height = shape(3);
                    if (!(width > 0 && height > 0)) continue;
                    // The shape gives the box's centre as an offset from the middle of the cell.
                    // With step 16, x 3, offset 2, width 40 and scale 0.25, the left edge is (56 +
                    // 2 - 20) / 0.25 = 152 and the width 160.
                    boxes.emplace_back(((x + 0.5) * step + shape(0) - width / 2) / scale,
                                       ((y + 0.5) * step + shape(1) - height / 2) / scale, width / scale,
                                       height / scale);
                    sureness.push_back(sure);
                }
    }
};

} // namespace

FaceFinder::FaceFinder() :
    network_(cv::dnn::readNetFromONNX(VisionData::faceNetwork().data(), VisionData::faceNetwork().size())) {}

std::vector<Sight::Face> FaceFinder::find(const cv::Mat& picture) {
    // The longer side fills the square: 1024 x 512 gives scale 0.25 and size 256 x 128.
    const double scale = double(side) / std::max(picture.cols, picture.rows);
    // At least 1, because the short side of a very narrow picture would round to 0, which resize
    // refuses.
    const cv::Size size(std::max(1, int(std::lround(picture.cols * scale))),
                        std::max(1, int(std::lround(picture.rows * scale))));
    cv::Mat square(side, side, CV_8UC3, cv::Scalar()); // the picture at its top left, the rest black
    cv::Mat corner = square(cv::Rect({}, size));
    // Corner is a view into square. Its size and type already fit, so resize writes into square
    // instead of allocating new memory; this needs a picture of three 8-bit channels.
    cv::resize(picture, corner, size, 0, 0, cv::INTER_AREA);
    network_.setInput(cv::dnn::blobFromImage(square, 1 / 127.5, {}, cv::Scalar::all(127.5), true));
    std::vector<cv::Mat> outputs;
    // The outputs come in the order of these names: scores, then shapes, for each of the two
    // grids.
    network_.forward(outputs, std::vector<cv::String>{output(33), output(35), output(34), output(36)});

    Guesses guesses;
    guesses.add(outputs[0], outputs[1], scale);
    guesses.add(outputs[2], outputs[3], scale);
    std::vector<int> kept; // one box for each face
    // Kept holds indices into the boxes by falling sureness, which puts the surest face first.
    cv::dnn::NMSBoxes(guesses.boxes, guesses.sureness, leastSureness, mostOverlap, kept);
    std::vector<Sight::Face> faces;
    for (const int number : kept) {
        const cv::Rect2d& box = guesses.boxes[std::size_t(number)];
        faces.push_back({box.x, box.y, box.width, box.height, guesses.sureness[std::size_t(number)]});
    }
    return faces;
}

} // namespace mac

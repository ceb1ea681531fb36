#include "Clarity.h"

#include <opencv2/imgproc.hpp>

#include <cmath>

namespace mac {
namespace {

/// The fine changes measured by the contrast, so that light doesn't count twice. The very finest depend on how the file
/// was made smaller.
double sharpness(const cv::Mat& gray) {
    constexpr double usual = 0.2, leastContrast = 4;
    cv::Mat half, fine;
    cv::resize(gray, half, {}, 0.5, 0.5, cv::INTER_AREA);
    cv::Laplacian(half, fine, CV_32F);
    cv::Scalar mean, detail, contrast;
    cv::meanStdDev(fine, mean, detail);
    cv::meanStdDev(gray, mean, contrast);
    const double share = detail[0] / (contrast[0] + leastContrast);
    return share / (share + usual);
}

double exposure(const cv::Mat& gray) {
    const double lost = double(cv::countNonZero(gray < 4) + cv::countNonZero(gray > 251)) / double(gray.total());
    const double offMiddle = cv::mean(gray)[0] / 127.5 - 1;
    return (1 - lost) * (1 - offMiddle * offMiddle);
}

} // namespace

float clarity(const cv::Mat& gray) {
    constexpr int leastSide = 8;
    if (gray.cols < leastSide || gray.rows < leastSide) return 0;
    constexpr double step = 0.02; // smaller differences come from the file's format
    return float(std::round(sharpness(gray) * exposure(gray) / step) * step);
}

} // namespace mac

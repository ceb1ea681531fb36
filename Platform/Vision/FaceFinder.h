#pragma once

#include "Sight.h"

#include <opencv2/dnn.hpp>

namespace mac {

class FaceFinder {
public:
    FaceFinder();
    /// In a BGR picture; the surest first, without their quality.
    std::vector<Sight::Face> find(const cv::Mat& picture);

private:
    cv::dnn::Net network_;
};

} // namespace mac

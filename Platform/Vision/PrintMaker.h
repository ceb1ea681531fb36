#pragma once

#include "Sight.h"
#include "VisionData.h"

#include <opencv2/core.hpp>

#include <vector>

namespace mac {

/// Turns what a picture shows, and where, into its print, and tells pages from photographs. All pictures are BGR.
class PrintMaker {
public:
    /// `content` are the 512 numbers that the network says.
    std::array<float, Sight::printLength> print(std::vector<float> content, const cv::Mat& picture) const;
    /// How surely it is a page, a form or a screenshot, 0 to 1.
    float documentSureness(std::vector<float> content) const;

private:
    VisionData::Learned learned_ = VisionData::Learned::values();
};

} // namespace mac

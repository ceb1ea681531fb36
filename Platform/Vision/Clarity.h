#pragma once

#include <opencv2/core.hpp>

namespace mac {

/// How sharp and well exposed a gray picture is, 0 to 1. Of two shots of one scene, the blurred, dim or washed out one
/// has less.
float clarity(const cv::Mat& gray);

} // namespace mac

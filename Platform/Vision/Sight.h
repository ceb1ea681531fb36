#pragma once

#include <array>
#include <cstddef>
#include <map>
#include <string>
#include <vector>

namespace mac {

/// What can be seen in a picture.
struct Sight {
    static constexpr std::size_t printLength = 256;

    struct Face {
        /// In the picture's pixels. May reach beyond its edges.
        double left = 0, top = 0, width = 0, height = 0;
        float sureness = 0; ///< that it is a face, 0 to 1
        float quality = 0;  ///< how sharp and well lit it is, 0 to 1

        bool operator==(const Face&) const = default;
    };

    /// Has the length 1. The distance of two prints says how alike the pictures are: below 0.3 for copies and shots of
    /// a burst, mostly below 0.5 when the camera moved a little, above that for different photographs.
    std::array<float, printLength> print{};
    /// 0 to 1: "document" for pages and screenshots, "people" for the surest face.
    std::map<std::string, float> labels;
    /// How sharp and well exposed the picture is, 0 to 1. For comparing shots of one scene.
    float score = 0;
    std::vector<Face> faces; ///< the surest first
};

} // namespace mac

#pragma once

#include <span>
#include <string_view>

/// The files of the folder Data, which are part of the program.
namespace mac::VisionData {

/// What a picture shows, in a form that only Learned can read.
std::string_view trunkNetwork();
std::string_view faceNetwork();

/// What was learned from photographs and pages.
struct Learned {
    std::span<const float> content, layout; ///< their means
    std::span<const float> document;        ///< the weight of each part of the content for being a document
    float documentOffset;
    std::span<const float> matrix; ///< from content and layout to the print, row after row

    static Learned values();
};

} // namespace mac::VisionData

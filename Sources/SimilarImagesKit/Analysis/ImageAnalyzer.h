#pragma once

#include "ImageAnalysis.h"

#include <Vision/Eyes.h>

#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace norvale {

/// Analyses the photos of one search. Several threads may use it at once: what it sees with is loaded once for each,
/// and takes so much memory that the system gets it back with the end of the search.
class ImageAnalyzer {
public:
    ~ImageAnalyzer();

    /// Takes a whole file. Nothing when it holds no picture that can be read.
    std::optional<ImageAnalysis> analyze(std::span<const std::byte> file);

private:
    std::unique_ptr<mac::Eyes> takeEyes();

    std::mutex mutex_;
    std::vector<std::unique_ptr<mac::Eyes>> freeEyes_;
};

/// The seconds since 1970 of EXIF's "2024:05:01 10:20:30" and its fraction of a second, "25". Nothing when there is no
/// such date.
std::optional<double> captureTime(std::string_view taken, std::string_view fraction);

/// Whether the sureness of "document" and its relatives makes it one, given that of "people".
bool looksLikeDocument(const std::map<std::string, float>& labels);

/// Nothing when the values have no length, or an endless one.
std::optional<ImageAnalysis::Print> quantizedPrint(std::span<const float, ImageAnalysis::printLength> values);

} // namespace norvale

#pragma once

#include <FileScanKit/ContentHasher.h>

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>

namespace norvale {

/// Everything that the search needs to know of a photo, so that it is opened once only.
struct ImageAnalysis {
    static constexpr std::size_t printLength = 256;
    static constexpr int graySide = 32;

    /// Has the length 32767: the scalar product of two prints says how alike the photos are.
    using Print = std::array<std::int16_t, printLength>;
    using Gray = std::array<std::uint8_t, std::size_t{graySide} * graySide>;

    Sha256Digest digest{};                        ///< of the whole file: exact copies share it
    std::int64_t pixelWidth = 0, pixelHeight = 0; ///< as the file stores them, not turned upright
    std::optional<double> captureTime;            ///< the camera's clock, read as UTC: seconds since 1970
    bool isDocument = false;                      ///< a page, a receipt or a screenshot
    float score = 0;                              ///< how sharp and well exposed it is
    std::optional<float> faceQuality;             ///< of its faces on average; nothing when it has none
    Print print{};
    Gray gray{}; ///< the whole photo, a byte a pixel

    bool operator==(const ImageAnalysis&) const = default;
};

} // namespace norvale

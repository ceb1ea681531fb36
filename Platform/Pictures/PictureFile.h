#pragma once

#include "Picture.h"

#include <optional>

namespace mac {

/// A picture file that was read, with what it says of itself.
struct PictureFile {
    Picture picture; ///< upright, and in the colours of the screen
    /// In pixels, as the file stores it: not made smaller, and not turned.
    int storedWidth = 0, storedHeight = 0;
    /// When the camera took it, as EXIF has it: "2024:05:01 10:20:30", and "25" for a quarter of a second more. Empty
    /// when the file doesn't say.
    std::string taken, takenFraction;

    /// Reads JPEG, HEIC, PNG, TIFF, WebP and whatever else Qt knows. Nothing when the picture can't be decoded, breaks
    /// off, or would take more than a gigabyte of memory even when it is read at a smaller size. Several threads may
    /// read at once.
    static std::optional<PictureFile> read(std::span<const std::byte> data, int maxPixels = 0);
};

} // namespace mac

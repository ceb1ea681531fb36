#pragma once

#include <cstddef>
#include <span>
#include <string>

namespace mac {

/// What a picture file's EXIF says that we ask for.
struct ExifFacts {
    int orientation = 1;
    std::string taken, takenFraction;
    bool hasSeparatePlanes = false; ///< all red first, then all green: some TIFFs store their colours so

    /// Takes a whole file of a kind that Exiv2 knows.
    static ExifFacts ofFile(std::span<const std::byte> file);
    /// Takes the EXIF alone, from its TIFF header on.
    static ExifFacts ofBlock(std::span<const std::byte> exif);
};

} // namespace mac

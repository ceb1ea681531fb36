#pragma once

#include "SimilarityLevel.h"

#include <cstdint>

namespace norvale {

/// Two photos that look alike, by their numbers.
struct ImagePair {
    std::uint32_t first = 0, second = 0; ///< the second one is greater
    float distance = 0;                  ///< of their prints
    bool isNear = false;                 ///< taken within a minute
    bool isSameFrame = false;            ///< the same picture, stored anew

    bool belongsTo(SimilarityLevel level) const;

    bool operator==(const ImagePair&) const = default;
};

} // namespace norvale

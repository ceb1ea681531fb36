#pragma once

#include <cstdint>

namespace norvale {

/// How alike photos must be to stand in one group, from strict to loose. The settings keep its number.
enum class SimilarityLevel : std::uint8_t { almostIdentical, verySimilar, somewhatSimilar, looselySimilar };

} // namespace norvale

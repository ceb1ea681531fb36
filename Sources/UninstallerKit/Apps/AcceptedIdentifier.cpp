/*
 * Passes an identifier on unchanged, unless it is longer than 255 bytes.
 */
#include "AcceptedIdentifier.h"

namespace norvale {

std::optional<std::string> acceptedIdentifier(std::optional<std::string> identifier) {
    constexpr std::size_t longest = 255;
    if (identifier && identifier->size() > longest) return {};
    return identifier;
}

} // namespace norvale

/*
 * Splits a path at each slash and tests the pieces: "a//b" gives "a", "" and "b", and an empty
 * path gives one empty piece. The pieces are views, so the path's text must outlive them.
 */
#include "PathPieces.h"

#include <algorithm>

namespace norvale {

std::vector<std::string_view> pathPieces(std::string_view path) {
    std::vector<std::string_view> pieces;
    while (true) {
        const std::size_t end = path.find('/');
        pieces.push_back(path.substr(0, end));
        if (end == path.npos) return pieces;
        path.remove_prefix(end + 1);
    }
}

bool arePlainPieces(const std::vector<std::string_view>& pieces) {
    return std::ranges::none_of(pieces,
                                [](std::string_view piece) { return piece.empty() || piece == "." || piece == ".."; });
}

} // namespace norvale

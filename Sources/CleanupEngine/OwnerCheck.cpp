/*
 * Checks an owner entry by its form alone: name and match must have content, identifiers must look
 * like "com.example.app", and the match must be an exact name or path. Whether the app or the path
 * exists is not looked up.
 */
#include "OwnerCheck.h"

#include "PathPieces.h"

#include <Text/Characters.h>

#include <algorithm>

namespace norvale {
namespace {

/// At least two pieces of letters, digits, "-" and "_", with dots between them.
bool isBundleIdentifier(std::string_view text) {
    const auto isPlain = [](char character) {
        return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z') ||
               (character >= '0' && character <= '9') || character == '-' || character == '_';
    };
    bool hasDot = false, isInPiece = false;
    for (const char character : text) {
        // A dot counts only after a piece, so ".com", "com..app" and, by the last test, "com."
        // fail.
        if (character == '.' && isInPiece) {
            hasDot = true;
            isInPiece = false;
        } else if (isPlain(character)) {
            isInPiece = true;
        } else {
            return false;
        }
    }
    return hasDot && isInPiece;
}

} // namespace

bool isValidOwnerEntry(const OwnerEntry& entry) {
    if (mac::trimmed(entry.name, mac::Blanks::spaces).empty() || entry.match.empty()) return false;
    // The owner table looks matches up as exact text, where a star would not act as a wildcard.
    if (entry.match.contains('*')) return false;

    if (entry.app && !isBundleIdentifier(*entry.app)) return false;
    if (entry.iconApp && !isBundleIdentifier(*entry.iconApp)) return false;
    if (entry.usedBy && (entry.usedBy->empty() || !std::ranges::all_of(*entry.usedBy, isBundleIdentifier)))
        return false;

    if (!entry.isPath()) return !entry.match.contains('/');
    const std::string_view match = entry.match;
    // "~/Library/Foo" is checked as "Library/Foo"; a slash at the end leaves an empty piece and
    // fails.
    return arePlainPieces(pathPieces(match.substr(match.find('/') + 1)));
}

} // namespace norvale

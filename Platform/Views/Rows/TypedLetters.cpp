/*
 * Finds the row that typed letters lead to. Letters less than a second apart are joined into one
 * search text, and the search runs once around the rows.
 */
#include "TypedLetters.h"

#include <Text/Compare.h>

namespace mac {

bool TypedLetters::isLetter(const KeyEvent& event) {
    // The unsigned cast lets the first byte of a letter beyond ASCII count as greater than the
    // blank.
    const auto& held = event.chord.modifiers;
    return event.chord.key == Key::character && !held.command && !held.control && !event.text.empty() &&
           static_cast<unsigned char>(event.text.front()) > ' ' && event.text != "\x7f";
}

std::optional<std::size_t> TypedLetters::type(const std::string& letter, const Rows& rows,
                                              std::optional<std::size_t> from) {
    constexpr std::chrono::milliseconds pause{1000};
    const auto now = std::chrono::steady_clock::now();
    if (now - last_ > pause) typed_.clear();
    last_ = now;
    // The same letter again goes through the rows that begin with it.
    const bool isNew = typed_.empty() || typed_ == letter;
    if (typed_ != letter) typed_ += letter;
    if (rows.count == 0) return {};

    const TextSearch search(typed_);
    // A new letter starts behind the selected row, while a longer text starts at that row, which
    // may still match. From row 2, "a" looks from row 3 on; a quick "b" then looks for "ab" from
    // where "a" led.
    const std::size_t start = from ? (*from + (isNew ? 1 : 0)) % rows.count : 0;
    for (std::size_t i = 0; i < rows.count; ++i) {
        const std::size_t row = (start + i) % rows.count;
        if (rows.isSelectable(row) && search.isAtStartOf(rows.name(row))) return row;
    }
    return {};
}

} // namespace mac

/*
 * Holds the fixed list of symbols and the small drawing language in which some of them are
 * written. A lookup goes by name through the sorted list; the entry found then says by its glyph
 * code whether the icon font supplies the shape or the text beside it is parsed into lines. All of
 * it is constant data made at compile time, and the texts are views of string literals, so entries
 * can be pointed to for as long as the program runs. Several names may lead to the same shape, by
 * repeating a glyph code or sharing a text.
 */
#pragma once

#include <string_view>

namespace mac {

/// A system symbol: a glyph of the icon font, or lines on a 24 by 24 grid where the weight has to show.
///
/// M, L and C move, draw a line and draw a curve; O is a circle (centre, radius), R a rounded rectangle (place, size,
/// radius); F fills everything, D makes the lines dashed.
struct SymbolEntry {
    // The key of the binary search, compared byte by byte. A new entry must go in at its sorted
    // place, or it and its neighbours may no longer be found. A dot sorts before letters and
    // digits, so "doc.text.image" comes before "dock.rectangle", and "arrow.uturn.backward.circle"
    // before "arrowshape.turn.up.right.fill".
    std::string_view name;
    // The code point in the icon font, or 0 to have the lines drawn instead. Any other value wins
    // over the lines, which are then not looked at. A glyph looks the same at every weight, so a
    // symbol that should grow bolder with its text needs 0 here.
    char32_t glyph;
    // Numbers are parted by spaces and y grows downwards: "O12 12 8.6" is a circle in the square
    // from 3.4 to 20.6. Each command needs its own letter, since further numbers after a complete
    // one are skipped. F and D hold for the whole symbol wherever they stand, and with F no line
    // is stroked, so neither D nor the weight has an effect. Round line ends turn a very short
    // line such as "M12 16.4 L12 16.5" into a dot. Strokes reach half their width beyond these
    // coordinates, so leave a margin at the edge of the grid.
    std::string_view lines;
};

// clang-format off
inline constexpr std::string_view questionedFolder = "M3 7 C3 5.8 3.8 5 5 5 L9.2 5 L11.2 7 L19 7 C20.2 7 21 7.8 21 9 L21 17 C21 18.2 20.2 19 19 19 L5 19 C3.8 19 3 18.2 3 17 Z M10 11.2 C10 10 10.9 9.4 12 9.4 C13.1 9.4 14 10.1 14 11.2 C14 12.6 12 12.6 12 14 M12 16.4 L12 16.5";

/// Sorted by name.
inline constexpr SymbolEntry symbolTable[] = {
    {"app", 0, "R4 4 16 16 4.5"},
    {"app.badge", 0, "M14 4 L8.5 4 C5.5 4 4 5.5 4 8.5 L4 15.5 C4 18.5 5.5 20 8.5 20 L15.5 20 C18.5 20 20 18.5 20 15.5 L20 10 O18.5 5.5 1.4"},
    {"app.dashed", 0, "D R4 4 16 16 4.5"},
    {"archivebox", 0xF03C, {}},
    {"arrow.clockwise", 0xF450, {}},
    {"arrow.clockwise.circle", 0xF450, {}},
    {"arrow.down", 0, "M12 4 L12 20 M5.5 13.5 L12 20 L18.5 13.5"},
    {"arrow.down.circle", 0xF048, {}},
    {"arrow.up", 0, "M12 20 L12 4 M5.5 10.5 L12 4 L18.5 10.5"},
    {"arrow.uturn.backward.circle", 0xF54D, {}},
    {"arrowshape.turn.up.right.fill", 0xF496, {}},
    {"bolt", 0, "M13.5 3 L5.5 13.5 L11 13.5 L10.5 21 L18.5 10.5 L13 10.5 Z"},
    {"bolt.fill", 0xF241, {}},
    {"book", 0xF5DA, {}},
    {"brain", 0, "M12 5 C11 3.2 8.2 3.4 7.6 5.6 C5.4 5.8 4.2 8 5.2 9.8 C3.4 11.2 3.6 14 5.4 15 C5.2 17.4 7.2 19.2 9.2 18.6 C10 20.4 12 20.2 12 18.4 Z M12 5 C13 3.2 15.8 3.4 16.4 5.6 C18.6 5.8 19.8 8 18.8 9.8 C20.6 11.2 20.4 14 18.6 15 C18.8 17.4 16.8 19.2 14.8 18.6 C14 20.4 12 20.2 12 18.4"},
    {"character.cursor.ibeam", 0xF5E7, {}},
    {"chart.bar", 0xF128, {}},
    {"chart.pie", 0xF12B, {}},
    {"checkmark", 0, "M4.5 12.8 L9.6 18 L19.5 6"},
    {"checkmark.circle", 0xF5E1, {}},
    {"checkmark.circle.fill", 0xF5E0, {}},
    {"chevron.compact.right", 0, "M10 5 L13.5 12 L10 19"},
    {"chevron.down", 0, "M5 9 L12 16 L19 9"},
    {"chevron.left", 0, "M15 5 L8 12 L15 19"},
    {"chevron.right", 0, "M9 5 L16 12 L9 19"},
    {"chevron.up", 0, "M5 15 L12 8 L19 15"},
    {"clock", 0, "O12 12 8.6 M12 7 L12 12 L15.4 14"},
    {"clock.arrow.circlepath", 0xF2DA, {}},
    {"clock.fill", 0xF150, {}},
    {"cup.and.saucer", 0xF176, {}},
    {"doc", 0xF224, {}},
    {"doc.badge.clock", 0xF670, {}},
    {"doc.badge.ellipsis", 0xF613, {}},
    {"doc.on.doc", 0xF18F, {}},
    {"doc.text", 0xF219, {}},
    {"doc.text.image", 0xF21F, {}},
    {"dock.rectangle", 0, "R3 5 18 14 3 M7.5 15.6 L16.5 15.6"},
    {"ellipsis.circle", 0, "O12 12 8.6 M7.9 12 L8.1 12 M11.9 12 L12.1 12 M15.9 12 L16.1 12"},
    {"exclamationmark", 0xF205, {}},
    {"exclamationmark.circle.fill", 0xF028, {}},
    {"exclamationmark.octagon", 0, "M8.4 3.5 L15.6 3.5 L20.5 8.4 L20.5 15.6 L15.6 20.5 L8.4 20.5 L3.5 15.6 L3.5 8.4 Z M12 7.8 L12 12.8 M12 16.2 L12 16.3"},
    {"exclamationmark.triangle", 0xF02A, {}},
    {"exclamationmark.triangle.fill", 0xF026, {}},
    {"externaldrive", 0xF2CA, {}},
    {"eye", 0xF208, {}},
    {"filemenu.and.selection", 0xF645, {}},
    {"film", 0xF22F, {}},
    {"folder", 0xF256, {}},
    {"folder.badge.questionmark", 0, questionedFolder},
    {"folder.fill", 0xF24B, {}},
    {"gauge.with.dots.needle.67percent", 0xF29A, {}},
    {"gearshape", 0xF493, {}},
    {"gearshape.2", 0xF493, {}},
    {"globe", 0xF59F, {}},
    {"hammer", 0, "M9 8 L13 4 L20 11 L16 15 Z M12.5 11.5 L5 19"},
    {"hand.raised", 0, "F R6.6 5.2 2.5 9 1.25 R9.75 3 2.5 10 1.25 R12.9 4 2.5 10 1.25 R16.05 6.8 2.3 9 1.15 M6.6 11.6 L18.35 11.6 L18.35 15 C18.35 19 15.8 21.6 12.3 21.6 C9.3 21.6 7.7 20.2 6.2 17.8 L3.5 13.4 C2.7 12 4.6 10.7 5.6 11.9 L6.6 13.2 Z"},
    {"house", 0, "M3.5 11.5 L12 4 L20.5 11.5 M6 10 L6 20 L18 20 L18 10"},
    {"info.circle", 0xF2FD, {}},
    {"internaldrive", 0xF2CA, {}},
    {"link", 0xF337, {}},
    {"lock", 0xF341, {}},
    {"lock.fill", 0xF33E, {}},
    {"lock.open", 0xF340, {}},
    {"lock.shield", 0xF483, {}},
    {"magnifyingglass", 0, "O10.3 10.3 6.3 M15 15 L20.5 20.5"},
    {"memorychip", 0xF35B, {}},
    {"minus", 0, "M5 12 L19 12"},
    {"music.note", 0xF387, {}},
    {"network", 0xF59F, {}},
    {"paperclip", 0xF3E2, {}},
    {"person.2", 0xF00E, {}},
    {"person.badge.key", 0xF00B, {}},
    {"photo", 0xF2E9, {}},
    {"photo.badge.exclamationmark", 0xF2ED, {}},
    {"photo.on.rectangle", 0xF2F9, {}},
    {"photo.stack", 0xF2F9, {}},
    {"plus", 0, "M5 12 L19 12 M12 5 L12 19"},
    {"power", 0xF425, {}},
    {"questionmark.bubble", 0xF186, {}},
    {"questionmark.circle", 0xF625, {}},
    {"questionmark.folder", 0, questionedFolder},
    {"rectangle.on.rectangle", 0xF137, {}},
    {"server.rack", 0xF48B, {}},
    {"shield", 0xF499, {}},
    {"sparkles", 0, "F M10 4 C10.7 9 13 11.3 18 12 C13 12.7 10.7 15 10 20 C9.3 15 7 12.7 2 12 C7 11.3 9.3 9 10 4 Z M18.5 2.5 C18.8 4.8 19.7 5.7 22 6 C19.7 6.3 18.8 7.2 18.5 9.5 C18.2 7.2 17.3 6.3 15 6 C17.3 5.7 18.2 4.8 18.5 2.5 Z"},
    {"square.and.arrow.up", 0xF207, {}},
    {"square.grid.2x2", 0xF570, {}},
    {"square.on.square", 0xF137, {}},
    {"star", 0xF4D2, {}},
    {"star.fill", 0xF4CE, {}},
    {"stop.circle", 0xF667, {}},
    {"trash", 0xF1C0, {}},
    {"tray.full", 0xF2FB, {}},
    {"waveform", 0xF430, {}},
    {"wrench.and.screwdriver", 0xF5B7, {}},
    {"xmark", 0, "M6 6 L18 18 M18 6 L6 18"},
    {"xmark.app", 0, "R4 4 16 16 4.5 M9 9 L15 15 M15 9 L9 15"},
    {"xmark.circle", 0xF15A, {}},
    {"xmark.circle.fill", 0xF159, {}},
};
// clang-format on

} // namespace mac

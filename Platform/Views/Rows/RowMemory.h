#pragma once

#include <memory>

#include "RowPlaces.h"
#include "RowSelection.h"
#include "TypedLetters.h"

namespace mac {

class RowStrip;

/// What rows keep while they are on screen, however often they are built anew.
struct RowMemory : RowPlaces {
    /// A control inside a row that is to get the keyboard.
    struct WantedControl {
        std::size_t row;
        /// Its place among the row's controls; the last one for what lies beyond.
        std::size_t number = 0;
        /// Goes on to the next row that has one.
        bool searches = false, isUpwards = false;
        /// Without one, the keyboard goes on to what follows the rows.
        bool leaves = false;
    };

    RowSelection selection;
    std::optional<Identity> anchor, current;
    /// What was chosen and asked for when the rows were described last.
    std::optional<Identity> chosen;
    std::optional<std::uint64_t> centersWhen;
    TypedLetters letters;
    /// The row that the open menu is about, if that isn't selected. The menu holds it.
    std::weak_ptr<const Identity> withMenu;

    std::optional<WantedControl> wanted;
    /// The newest one; the one before is there until that is laid out.
    RowStrip* strip = nullptr;
};

} // namespace mac

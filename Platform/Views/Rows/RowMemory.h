#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "RowHeights.h"
#include "RowSelection.h"
#include "Rows.h"
#include "ScrollBar.h"
#include "TypedLetters.h"

namespace mac {

class RowStrip;

/// What rows keep while they are on screen, however often they are built anew. Rows are known by identity, since their
/// numbers change when others come and go.
struct RowMemory {
    using Identity = std::uint64_t;

    /// A row that was laid out last.
    struct Seen {
        std::size_t row;
        Identity identity;
        /// From the upper edge of the visible part.
        double top;
        double height;
    };
    /// A row to scroll to.
    struct Target {
        std::size_t row;
        bool isCentered = false;
    };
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

    std::shared_ptr<Scrolling> scrolling = std::make_shared<Scrolling>();
    RowHeights heights;
    double width = 0;
    std::vector<Seen> seen;
    std::optional<Target> target;

    RowSelection selection;
    std::optional<Identity> anchor, current;
    /// What was chosen and asked for when the rows were described last.
    std::optional<Identity> chosen;
    std::optional<std::uint64_t> centersWhen;
    TypedLetters letters;

    std::optional<WantedControl> wanted;
    /// The newest one; the one before is there until that is laid out.
    RowStrip* strip = nullptr;

    /// Where a row is now; `before` is where it was. Looks through them all if need be.
    static std::optional<std::size_t> find(const Rows& rows, Identity identity, std::size_t before);
};

/// Whether a row can be selected.
bool isSelectable(const Rows& rows, std::size_t row);

} // namespace mac

#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "RowHeights.h"
#include "Rows.h"
#include "ScrollBar.h"

namespace mac {

/// Where rows lie and how far they are scrolled, kept while they are described anew. They are known by identity, since
/// their numbers change when others come and go.
struct RowPlaces {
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

    std::shared_ptr<Scrolling> scrolling = std::make_shared<Scrolling>();
    RowHeights heights;
    double width = 0;
    std::vector<Seen> seen;
    std::optional<Target> target;

    /// Rows came, went or were sorted, or have another width: what is seen stays where it is, as far as it can.
    void keep(const Rows& rows, double newWidth);
    /// Takes the rows that can't be seen to be like those that can.
    void estimate(const Rows& rows);
    void show(const Target& wanted);

    /// Where a row is now; `before` is where it was. Looks through them all if need be.
    static std::optional<std::size_t> find(const Rows& rows, Identity identity, std::size_t before);

private:
    /// Where the rows are now that were seen last.
    std::vector<std::optional<std::size_t>> placesNow(const Rows& rows) const;
};

} // namespace mac

#pragma once

#include <Pictures/Picture.h>

#include "View.h"

namespace mac {

/// Keeps the picture's own size unless it is resizable.
class Image : public View {
public:
    explicit Image(Picture picture);
    /// Stretches to the room it gets.
    View resizable() const;
    /// Whole inside the room it gets, keeping its proportions.
    View scaledToFit() const;
    /// Covers the room it gets, cut at the edges.
    View scaledToFill() const;

private:
    Picture picture_;
};

} // namespace mac

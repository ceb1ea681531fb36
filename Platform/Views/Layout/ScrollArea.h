#pragma once

#include "View.h"

namespace mac {

struct ScrollOptions {
    Axis axis = Axis::vertical;
    bool showsBar = true;
    bool showsEnd = false;    ///< in place of the beginning, each time that the content or the room has changed
    bool fitsContent = false; ///< no higher than the content, which scrolls only where it has too little room
};

/// A part of a content that may be larger. It takes the room that it is offered; limit it with
/// `.frame({.maxHeight = …})`.
struct ScrollArea : View {
    ScrollArea(ScrollOptions options, View content);
    explicit ScrollArea(View content) : ScrollArea(ScrollOptions{}, std::move(content)) {}
};

} // namespace mac

#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "Context.h"
#include "Element.h"
#include "ScrollArea.h"

namespace mac {

/// How far a content is scrolled. Remembered by the area that shows a part of it.
struct Scrolling {
    Point offset;
    /// The whole content and the part of it that there is room for.
    Size content, visible;

    Point furthest() const;
    /// Answers whether it moved.
    bool moveTo(Point to);
    bool moveBy(Point delta) { return moveTo(offset + delta); }
};

/// A `ScrollArea` whose place is kept by the caller.
View scrollArea(ScrollOptions options, View content, std::shared_ptr<Scrolling> scrolling);

/// The thin bar over the edge of a scrolled content, to be placed over all of the visible part. There is none while
/// everything fits. A click beside its thumb turns a page. `moved` is called when the user scrolled.
std::unique_ptr<Element> scrollBar(Context& context, std::shared_ptr<Scrolling> scrolling, Axis axis,
                                   std::function<void()> moved);

/// How far a key scrolls a part of that height, if it does.
std::optional<double> scrollStep(Key key, double visible);

} // namespace mac

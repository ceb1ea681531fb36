#pragma once

#include <functional>
#include <memory>

#include "Context.h"
#include "Element.h"
#include "Scrolling.h"

namespace mac {

/// The thin bar over the edge of a scrolled content, to be placed over all of the visible part. There is none while
/// everything fits. A click beside its thumb turns a page. `moved` is called when the user scrolled.
std::unique_ptr<Element> scrollBar(Context& context, std::shared_ptr<Scrolling> scrolling, Axis axis,
                                   std::function<void()> moved);

} // namespace mac

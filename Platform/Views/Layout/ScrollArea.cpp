/*
 * Keeps the scrolled place in the context, so that it survives new builds, and leaves all the rest
 * to `KeptScrollArea`.
 */
#include "ScrollArea.h"

#include "Describe.h"
#include "KeptScrollArea.h"

namespace mac {

ScrollArea::ScrollArea(ScrollOptions options, View content) :
    View(describe([=](Context& context) {
        return context.build(KeptScrollArea{options, content, context.remember<Scrolling>()});
    })) {}

} // namespace mac

/*
 * Scrolls to a view on the build in which it turns chosen, using a reaction because frames are
 * known only after layout.
 */
#include "KeptInSight.h"

#include <Tasks/MainQueue.h>

#include "Describe.h"
#include "LayOutAgain.h"
#include "ViewTree.h"

namespace mac {

View KeptInSight::body(View content, Context&) const {
    struct Place {
        const Element* element = nullptr;
        bool wasChosen = false;
    };
    return describe([content, isChosen = isChosen](Context& context) {
        auto place = context.remember<Place>();
        auto element = wrap<Element>(context.build(content));
        place->element = element.get();
        if (isChosen && !place->wasChosen && element)
            context.tree().react([place, again = layOutAgain(context)] {
                scrollTo(*place->element);
                // Posted because `update` is still running here, and `schedule` does nothing until
                // it ends.
                MainQueue::post(again);
            });
        place->wasChosen = isChosen;
        return element;
    });
}

void scrollTo(const Element& element) {
    Rect area = element.bounds();
    // With plain offsets, a row at y 40 in a list at y 100 is asked for at 40, then at 140.
    for (auto* inner = &element; inner->parent(); inner = inner->parent()) {
        Point corner = inner->parent()->fromChild(*inner, area.origin());
        area = {corner.x, corner.y, area.width, area.height};
        inner->parent()->bringIntoView(area);
    }
}

} // namespace mac

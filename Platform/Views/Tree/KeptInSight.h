#pragma once

#include "View.h"

namespace mac {

class Element;

/// Scrolls to the view when it becomes the chosen one, as a row does that the arrow keys reach:
///
///     row.modifier(KeptInSight{.isChosen = topic.id == selectedID})
struct KeptInSight {
    bool isChosen;
    View body(View content, Context& context) const;
};

/// Scrolls whatever is around the element until it can be seen. The tree has to be laid out again afterwards.
void scrollTo(const Element& element);

} // namespace mac

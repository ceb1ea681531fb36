/*
 * Asks the tree through a weak pointer, so the callback doesn't own it.
 */
#include "LayOutAgain.h"

#include "ViewTree.h"

namespace mac {

std::function<void()> layOutAgain(const Context& context) {
    return [tree = context.tree().weak_from_this()] {
        if (auto alive = tree.lock()) alive->layOutAgain();
    };
}

} // namespace mac

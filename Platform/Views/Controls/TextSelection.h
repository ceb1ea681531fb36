#pragma once

#include <memory>

#include "Element.h"

namespace mac {

class Context;
class TextBlock;

/// What the user marked in a text, from one place to another.
struct TextSelection {
    int anchor = 0, end = 0;

    int first() const { return std::min(anchor, end); }
    int last() const { return std::max(anchor, end); }
    bool isEmpty() const { return anchor == end; }
};

/// Lets the pointer mark a text, as usual: drag, double click for a word, triple click for everything. Command-C copies
/// it. `block` answers what is shown; a single click that marks nothing goes to `click`.
struct SelectableText {
    std::shared_ptr<TextSelection> selection;
    std::shared_ptr<PointerTarget> pointer;
    std::shared_ptr<FocusTarget> focus;

    SelectableText(Context& context, std::function<std::shared_ptr<const TextBlock>()> block,
                   std::function<void(const PointerEvent&)> click);
};

} // namespace mac

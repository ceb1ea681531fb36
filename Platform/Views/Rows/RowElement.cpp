/*
 * Lays out, draws and describes a single row around one child element. Measuring and placing both
 * take the same margin off each side, so the content gets the width it was measured for. The row's
 * own focus target only opens or closes the way to the controls inside and takes no keyboard focus
 * itself.
 */
#include "RowElement.h"

#include <algorithm>

#include "Canvas.h"

namespace mac {

RowElement::RowElement(std::unique_ptr<Element> content, std::size_t number, std::uint64_t key, bool isSelected,
                       const RowStyle& style) :
    Element(std::move(content)), row_(number), key_(key), isSelected_(isSelected), style_(style) {}

static void collectControls(const Element& element, std::vector<std::shared_ptr<FocusTarget>>& found) {
    if (element.isHidden()) return;
    if (auto target = element.focusTarget()) {
        // A closed target hides everything below it as well, not just itself.
        if (!target->letsTabIn) return;
        if (target->takesFocus) found.push_back(std::move(target));
    }
    for (auto& child : element.children())
        collectControls(*child, found);
}

std::vector<std::shared_ptr<FocusTarget>> RowElement::controls() const {
    std::vector<std::shared_ptr<FocusTarget>> found;
    // Starts below the row: its own target may be closed by letTabIn(), which would leave the list
    // empty.
    if (child()) collectControls(*child(), found);
    return found;
}

Size RowElement::sizeThatFits(const Proposal& proposal) {
    auto width = proposal.width.value_or(0);
    if (!child()) return {width, usualRowHeight};
    // With an inset of 10 and padding of 6, a width of 300 leaves 268 for the content; a narrow
    // row stops at 0.
    auto inner = child()->measure({std::max(0.0, width - 2 * margin()), proposal.height});
    return {width, inner.height + 2 * style_.vertical};
}

void RowElement::arrange(Size size) {
    if (!child()) return;
    auto inner = child()->measure({std::max(0.0, size.width - 2 * margin()), size.height});
    // Content lower than the row is centred: 24 in a row of 40 starts at 8.
    child()->place({margin(), (size.height - inner.height) / 2, inner.width, inner.height});
}

void RowElement::paint(Canvas& canvas) const {
    // The same whether or not the window is in use. Darker in both appearances, so that grey text stays legible; in the
    // dark the edge is what shows it.
    constexpr Color highlight{RGBA{0, 0, 0, 0.1f}, RGBA{0, 0, 0, 0.3f}};
    constexpr Color edge{RGBA{0, 0, 0, 0}, RGBA{1, 1, 1, 0.28f}};
    if (isSelected_) {
        Rect area{style_.inset, 0, bounds().width - 2 * style_.inset, bounds().height};
        canvas.fill(ShapePath::roundedRect(area, style_.cornerRadius), highlight);
        // Half a point inwards, the line of width 1 stays within the filled area.
        canvas.stroke(ShapePath::roundedRect(area.inset(0.5), style_.cornerRadius - 0.5), edge, {.width = 1});
    }
    paintChildren(canvas);
}

const Accessibility* RowElement::accessibility() const {
    // Built anew at each call in the same member, so an earlier result changes along with it.
    words_ = {.role = Role::row, .isSelected = isSelected_, .isContainer = true, .ownsControls = true, .press = select};
    std::string texts;
    for (auto& node : child() ? accessibleNodes(*child()) : std::vector<AccessibleNode>()) {
        const bool isText = node.words.role == Role::text || node.words.role == Role::group;
        // Labels are joined in order, such as "Report, Monday".
        if (node.words.label && isText) texts += (texts.empty() ? "" : ", ") + *node.words.label;
        if (node.words.isExpanded) words_.isExpanded = node.words.isExpanded;
        // Signs say what decides, such as why a row is locked.
        if (node.words.role == Role::image && node.words.hint) words_.hint = node.words.hint;
    }
    if (!texts.empty()) words_.label = texts;
    return &words_;
}

} // namespace mac

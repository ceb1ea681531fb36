/*
 * Turns a tree of elements into the nodes that assistive technology and tests see. accessibleNodes
 * gathers the nodes from inside first, then applies the element's own words: they are merged into
 * a single inner node, make a node around several, or are dropped if they add too little. Owner
 * names and news marks are written into the inner nodes before that, so they stay whichever way is
 * taken.
 */
#include "Accessibility.h"

#include "Element.h"

namespace mac {
namespace {

template <class T>
void take(std::optional<T>& into, const std::optional<T>& from) {
    if (from) into = from;
}

/// Says the outer words of the thing that the inner ones speak of.
void describe(Accessibility& inner, const Accessibility& outer) {
    // Outer words win where they are given; what they leave out stays as the inner ones have it.
    if (outer.role != Role::none) inner.role = outer.role;
    take(inner.label, outer.label);
    take(inner.value, outer.value);
    take(inner.hint, outer.hint);
    take(inner.identifier, outer.identifier);
    take(inner.isSelected, outer.isSelected);
    take(inner.isChecked, outer.isChecked);
    take(inner.isExpanded, outer.isExpanded);
    take(inner.number, outer.number);
    take(inner.minimum, outer.minimum);
    take(inner.maximum, outer.maximum);
    // Mixed and menu hold if either side says so, while enabled needs both.
    inner.isMixed |= outer.isMixed;
    inner.isEnabled &= outer.isEnabled;
    inner.opensMenu |= outer.opensMenu;
    if (outer.press) inner.press = outer.press;
    if (outer.setNumber) inner.setNumber = outer.setNumber;
    inner.actions.insert(inner.actions.end(), outer.actions.begin(), outer.actions.end());
}

// Such words, a mere hint for example, don't justify a group around several nodes.
bool isOnlyRemark(const Accessibility& words) {
    return words.role == Role::none && !words.label && !words.value && !words.identifier && !words.isSelected &&
           !words.press;
}

// A node with a label speaks for its children; one without is replaced by their texts. "Name"
// beside an unlabeled node that holds "12 KB" gives "Name, 12 KB".
std::string textsOf(const std::vector<AccessibleNode>& nodes) {
    std::string all;
    for (auto& node : nodes) {
        std::string text = node.words.label.value_or("");
        if (text.empty()) text = textsOf(node.children);
        if (text.empty()) continue;
        if (!all.empty()) all += ", ";
        all += text;
    }
    return all;
}

// Searches depth first, in order. Alerts count too, as markNews turns texts into them. The result
// points into the nodes given and lasts only as long as they do.
const AccessibleNode* firstText(const std::vector<AccessibleNode>& nodes) {
    for (auto& node : nodes) {
        const bool isText = node.words.role == Role::text || node.words.role == Role::alert;
        if (isText && node.words.label) return &node;
        if (auto* text = firstText(node.children)) return text;
    }
    return nullptr;
}

/// Says of the controls inside whose they are, and `more` of those that say it themselves.
void nameOwner(std::vector<AccessibleNode>& nodes, const std::string& owner, const std::string& more) {
    for (auto& node : nodes) {
        auto& words = node.words;
        // For the owner "Report.pdf", a button "Delete" gets the hint "Report.pdf", or
        // "Report.pdf. Frees space" if it had the hint "Frees space". A button "Delete Report.pdf"
        // names it already and gets only `more`, if there is any.
        const std::string& missing = words.label.value_or("").contains(owner) ? more : owner;
        if (words.press && !missing.empty())
            words.hint = words.hint.value_or("").empty() ? missing : missing + ". " + *words.hint;
        nameOwner(node.children, owner, more);
    }
}

/// What a row says after its name, where nobody hears it: one that can't be chosen is known by its controls alone.
std::string unheardPart(const Accessibility& row, const std::string& name) {
    // A row labeled "Report.pdf, 2 MB" with the name "Report.pdf" yields "2 MB". One that can be
    // pressed yields nothing.
    const std::string start = name + ", ", all = row.label.value_or("");
    return !row.press && all.starts_with(start) ? all.substr(start.size()) : "";
}

void markNews(std::vector<AccessibleNode>& nodes, const Accessibility& outer, std::uint64_t changesOf) {
    for (auto& node : nodes) {
        if (node.words.role == Role::text) node.words.role = Role::alert;
        node.words.isToldOnce |= outer.isToldOnce;
        node.words.bringsResult |= outer.bringsResult;
        // A result is news even when it stands there from the start, so it isn't tied to changes.
        // Inner elements have marked their nodes earlier, so the outermost `bringsChanges` is the
        // one that stays.
        if (outer.bringsChanges && !node.words.bringsResult) node.changesOf = changesOf;
        markNews(node.children, outer, changesOf);
    }
}

} // namespace

std::vector<AccessibleNode> accessibleNodes(const Element& element) {
    auto* words = element.accessibility();
    if (element.isHidden() || !element.isReachable() || (words && words->isHidden)) return {};
    std::vector<AccessibleNode> inner;
    // A native widget is a leaf: its words are taken as they are, and child elements aren't
    // visited.
    if (auto* widget = element.widget()) {
        Point corner = element.toWindow({0, 0});
        Rect frame{corner.x, corner.y, element.frame().width, element.frame().height};
        return {{words ? *words : Accessibility{}, frame, element.identity(), widget}};
    }
    for (auto& child : element.children())
        for (auto& node : accessibleNodes(*child))
            inner.push_back(std::move(node));
    if (!words) return inner;
    if (auto* owner = words->ownsControls ? firstText(inner) : nullptr) {
        const std::string name = *owner->words.label;
        nameOwner(inner, name, unheardPart(*words, name));
    }
    if (words->bringsNews || words->bringsChanges || words->bringsResult) markNews(inner, *words, element.identity());
    // The words go to the one node inside, which keeps its own frame and identity.
    if (inner.size() == 1 && !words->isWhole && !words->isContainer) {
        describe(inner.front().words, *words);
        return inner;
    }
    if (inner.size() > 1 && isOnlyRemark(*words)) return inner;

    // Both corners are converted, so the size is the one in the window even if a parent changes
    // scale on the way.
    Point corner = element.toWindow({0, 0}), end = element.toWindow({element.frame().width, element.frame().height});
    AccessibleNode node{*words, {corner.x, corner.y, end.x - corner.x, end.y - corner.y}, element.identity()};
    // Without a role, words around nothing are an image and words around nodes a group.
    if (node.words.role == Role::none) node.words.role = inner.empty() ? Role::image : Role::group;
    if (!words->isWhole) {
        // A sheet begins with its title. What follows in the same sheet, such as the result, is another one.
        if (auto* title = words->role == Role::dialog ? firstText(inner) : nullptr; title && !words->label) {
            node.words.label = title->words.label;
            node.identity ^= title->identity;
        }
        // Moved only now, as title points into these nodes.
        node.children = std::move(inner);
        return {std::move(node)};
    }
    // The inner nodes are dropped here, so their texts become the label unless there is one, and a
    // single node also lends its press.
    if (!node.words.label) node.words.label = textsOf(inner);
    if (inner.size() == 1 && !node.words.press) node.words.press = inner.front().words.press;
    return {std::move(node)};
}

} // namespace mac

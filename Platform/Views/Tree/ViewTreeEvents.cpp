/*
 * Routes pointer and keyboard input to the targets that elements carry. Pointer events go through
 * a hit path, innermost element first, and a press lives in `press_` from the press to the
 * release; meanwhile moves feed its drag instead of the hover state. Keys climb from the focused
 * element through its parents, then fall back to Tab, Space, shortcuts and Return. Targets are
 * held weakly and their elements looked up again when needed, since a handler may change the tree.
 * Presses, context menus, scrolling and keys call `catchUp()` before they look at the elements.
 */
#include "EnvironmentKeys.h"
#include "KeptInSight.h"
#include "MenuLayer.h"
#include "PreviewLayer.h"
#include "ViewTree.h"
#include "WindowLayers.h"

#include <cmath>

namespace mac {

// Fills `path` on the way back from the recursion, so the innermost element comes first and the
// root last. An element that doesn't let the point through cuts off everything inside it.
static bool collectHits(Element& element, Point at, std::vector<Element*>& path) {
    if (!element.letsThrough(at)) return false;
    auto& children = element.children();
    // Last child first: where neighbours overlap, the later one wins and the earlier ones aren't
    // asked.
    for (auto child = children.rbegin(); child != children.rend(); ++child)
        if (collectHits(**child, element.toChild(**child, at), path)) {
            path.push_back(&element);
            return true;
        }
    if (!element.isHit(at)) return false;
    path.push_back(&element);
    return true;
}

std::vector<Element*> ViewTree::hits(Point at) const {
    std::vector<Element*> path;
    if (root_) collectHits(*root_, at, path);
    return path;
}

// Climbs to the root, whose coordinates are the window's, then converts one step down for each
// element on the way back.
static Point toLocal(const Element& element, Point inWindow) {
    if (!element.parent()) return inWindow;
    return element.parent()->toChild(element, toLocal(*element.parent(), inWindow));
}

// Expects `event.location` in window coordinates and keeps it as `windowLocation` before
// converting.
PointerEvent ViewTree::inside(const Element& element, PointerEvent event) const {
    event.windowLocation = event.location;
    event.location = toLocal(element, event.location);
    return event;
}

// Depth first, a parent before its children, so of several matches the outermost along the first
// matching branch is returned.
static Element* findIn(Element& element, const std::function<bool(const Element&)>& isWanted) {
    if (isWanted(element)) return &element;
    for (auto& child : element.children())
        if (auto* found = findIn(*child, isWanted)) return found;
    return nullptr;
}

Element* ViewTree::find(const std::function<bool(const Element&)>& isWanted) const {
    return root_ ? findIn(*root_, isWanted) : nullptr;
}

/// Calls a copy. What a handler does may open a panel and wait for it: meanwhile the elements go, and their targets get
/// new handlers.
template <class... Arguments>
static auto call(auto handler, const Arguments&... arguments) {
    return handler(arguments...);
}

// An expired entry locks to null and so never equals a living target.
static bool has(const std::vector<std::weak_ptr<PointerTarget>>& targets,
                const std::shared_ptr<PointerTarget>& wanted) {
    return std::ranges::any_of(targets, [&](auto& target) { return target.lock() == wanted; });
}

// Makes the list of targets under the pointer anew and compares it with the last one: those that
// dropped out are told first, then the new ones. Without a pointer the list is empty, so
// everything hovered is left.
void ViewTree::updateHover() {
    std::vector<std::weak_ptr<PointerTarget>> now;
    std::optional<Cursor> cursor;
    std::string help;
    Rect helpArea;
    if (pointer_)
        for (auto* element : hits(*pointer_)) {
            auto target = element->pointerTarget();
            // A disabled target counts as not under the pointer, so one that gets disabled while
            // hovered is told that the pointer left.
            if (!target || !target->isEnabled) continue;
            now.push_back(target);
            if (!cursor) cursor = target->cursor;
            if (help.empty() && !target->help.empty()) {
                help = target->help;
                Point corner = element->toWindow({0, 0});
                helpArea = {corner.x, corner.y, element->frame().width, element->frame().height};
            }
            if (target->move) target->move(toLocal(*element, *pointer_));
        }
    // Replaced before the hover handlers run: should one lead back here, it compares with the new
    // list.
    auto before = std::exchange(hovered_, now);
    for (auto& weak : before)
        if (auto target = weak.lock(); target && !has(now, target)) {
            if (target->hover) target->hover(false);
            if (target->move) target->move(std::nullopt);
        }
    for (auto& weak : now)
        if (auto target = weak.lock(); target && target->hover && !has(before, target)) target->hover(true);
    if (window.setCursor) window.setCursor(cursor.value_or(Cursor::arrow));
    if (window.showHelp) window.showHelp(help, helpArea);
}

void ViewTree::pointerMoved(Point at, Modifiers modifiers) {
    pointer_ = at;
    // Hovering stands still during a press; the release brings it up to date.
    if (!press_) return updateHover();
    // Straight distance from the press: 3 right and 4 down make 5, which starts a drag with a
    // `minimumDistance` of 5 but not of 6.
    double moved = std::hypot(at.x - press_->start.location.x, at.y - press_->start.location.y);
    auto dragged = press_->dragged.lock();
    if (!dragged || !dragged->drag || !dragged->isEnabled) return;
    // Checked only until the drag starts. After that, moves back towards the start are reported
    // too.
    if (!press_->isDragging) {
        if (moved < dragged->drag->minimumDistance) return;
        press_->isDragging = true;
        auto pressed = press_->target.lock();
        // The drag takes over: what was pressed gets `cancel`, and the release will go to the
        // drag's `ended` instead of `release`.
        press_->target.reset();
        if (pressed && pressed->cancel) pressed->cancel();
    }
    auto* element = find([&](const Element& e) { return e.pointerTarget() == dragged; });
    if (element && dragged->drag->changed)
        dragged->drag->changed({toLocal(*element, press_->start.location), toLocal(*element, at), modifiers});
}

void ViewTree::pointerLeft() {
    pointer_.reset();
    if (!press_) updateHover();
}

/// Later clicks of a series reach only what was there at the first: the first may have put something else in its place.
bool ViewTree::isMeant(const PointerEvent& event, const std::shared_ptr<PointerTarget>& target) const {
    // Something put in place of the first target still gets the later clicks if it has the same
    // `clickSeries`. An empty series must not match, or all targets without one would belong
    // together.
    const bool goesOn = !clickSeries_.empty() && target->clickSeries == clickSeries_;
    return target->isEnabled && (event.clicks == 1 || goesOn || has(firstClicked_, target));
}

void ViewTree::noteMoving(bool byKeys) {
    if (std::exchange(movesByKeys_, byKeys) != byKeys) schedule();
}

bool ViewTree::pointerPressed(PointerEvent event) {
    catchUp();
    noteMoving(false);
    pointer_ = event.location;
    // Set even when nothing is hit, so hovering also waits for the release after a press on empty
    // ground.
    press_ = Press{.start = event};
    auto path = hits(event.location);
    // Remembers every target on the path, also those that don't take presses, and the innermost
    // series that isn't empty.
    if (event.clicks == 1) {
        firstClicked_.clear();
        clickSeries_.clear();
        for (auto* element : path)
            if (auto target = element->pointerTarget()) {
                firstClicked_.push_back(target);
                if (clickSeries_.empty()) clickSeries_ = target->clickSeries;
            }
    }
    std::shared_ptr<PointerTarget> pressed;
    PointerEvent insideIt;
    for (auto* element : path) {
        auto target = element->pointerTarget();
        if (!target || (!target->press && !target->drag)) continue;
        // Nor is what lies behind it.
        if (!isMeant(event, target)) break;
        // The innermost draggable target wins. The loop goes on after a press was found, as the
        // drag may belong to an element further out.
        if (target->drag && press_->dragged.expired()) press_->dragged = target;
        // A target that wants more clicks is passed over for now. With 2 wanted inside and 1
        // outside, the first click goes to the outer one and the second to the inner one.
        if (!target->press || pressed || event.clicks < target->clicks) continue;
        press_->target = pressed = target;
        insideIt = inside(*element, event);
    }
    // Worked out before the handler runs, which may change the state of the press.
    const bool isWanted = pressed || isDragExpected();
    if (pressed) call(pressed->press, insideIt);
    return isWanted;
}

void ViewTree::pointerReleased(PointerEvent event) {
    pointer_ = event.location;
    if (!press_) return;
    // Taken out before any handler is called, so what a handler sets off finds no press going on.
    auto press = std::exchange(press_, std::nullopt);
    auto target = press->isDragging ? press->dragged.lock() : press->target.lock();
    auto* element = target ? find([&](const Element& e) { return e.pointerTarget() == target; }) : nullptr;
    if (element && press->isDragging && target->drag && target->drag->ended) {
        target->drag->ended(
            {toLocal(*element, press->start.location), toLocal(*element, event.location), event.modifiers});
    } else if (element && !press->isDragging && target->release) {
        auto path = hits(event.location);
        // The count of the press holds for the release too, whatever the release event says.
        event.clicks = press->start.clicks;
        // `release` is called in either case; false tells the target that the pointer had left it
        // or that it was disabled meanwhile.
        bool isInside = target->isEnabled && std::ranges::find(path, element) != path.end();
        call(target->release, inside(*element, event), isInside);
    }
    updateHover();
}

// Asks from the inside out until a handler answers true; one that answers false passes the event
// on.
bool ViewTree::contextMenu(PointerEvent event) {
    catchUp();
    for (auto* element : hits(event.location))
        if (auto target = element->pointerTarget();
            target && target->isEnabled && target->contextMenu && target->contextMenu(inside(*element, event)))
            return true;
    return false;
}

bool ViewTree::scrolled(Point at, Point delta) {
    catchUp();
    for (auto* element : hits(at))
        if (auto target = element->pointerTarget(); target && target->scroll && target->scroll(delta)) return true;
    return false;
}

// Inner elements come before outer ones and later neighbours before earlier ones. Hidden or
// unreachable elements keep the key from everything inside them.
bool ViewTree::offerShortcut(Element& element, const KeyEvent& event) {
    if (element.isHidden() || !element.isReachable()) return false;
    auto& children = element.children();
    for (auto child = children.rbegin(); child != children.rend(); ++child)
        if (offerShortcut(**child, event)) return true;
    if (!isMeant(element)) return false;
    // Noted before: what it does may remove it.
    auto before = std::exchange(answered_, element.identity());
    if (element.shortcut(event)) return true;
    // Not used after all, so the earlier answer is put back.
    answered_ = before;
    return false;
}

// Null as soon as the element or a parent is hidden or unreachable. `focused_` stays as it is, so
// the element counts again once it is back.
Element* ViewTree::focusedElement() const {
    auto focused = focused_.lock();
    auto* element = focused ? find([&](const Element& e) { return e.focusTarget() == focused; }) : nullptr;
    for (auto* e = element; e; e = e->parent())
        if (e->isHidden() || !e->isReachable()) return nullptr;
    return element;
}

// The focused target comes first, as an empty pointer if there is none, then those parents that
// have a key handler, from the inside out.
std::vector<std::weak_ptr<FocusTarget>> ViewTree::focusedTargets() const {
    auto focused = focused_.lock();
    std::vector<std::weak_ptr<FocusTarget>> targets{focused};
    auto* element = focused ? find([&](const Element& e) { return e.focusTarget() == focused; }) : nullptr;
    while (element && (element = element->parent()))
        if (auto target = element->focusTarget(); target && target->key) targets.push_back(target);
    return targets;
}

/// As if the other mouse button were pressed on what has the keyboard.
bool ViewTree::openContextMenu() {
    auto* element = focusedElement();
    if (!element) return false;
    auto part = element->focusTarget()->part;
    // The middle of the focused part, or of the whole element when there is no part.
    Point at = element->toWindow((part ? part().value_or(element->bounds()) : element->bounds()).center());
    return contextMenu({.location = at, .windowLocation = at, .isByKeyboard = true});
}

bool ViewTree::keyPressed(const KeyEvent& event, bool isQuickAgain) {
    catchUp();
    if (!root_) return false;
    // A quick repeat holds on to the element that answered last; a fresh press starts with none.
    onlyAnswer_ = isQuickAgain ? answered_ : std::nullopt;
    answered_ = onlyAnswer_;
    // Nothing behind an open menu hears the keyboard.
    if (layers_->menus->isOpen()) return layers_->menus->key(event);
    constexpr Key moving[] = {Key::tab,  Key::up,  Key::down,   Key::left,    Key::right,
                              Key::home, Key::end, Key::pageUp, Key::pageDown};
    if (std::ranges::count(moving, event.chord.key) > 0) noteMoving(true);
    auto* element = focusedElement();
    // A copy, since the key handlers called below may replace what the target holds.
    auto activate = element && focused()->isEnabled ? focused()->activate : nullptr;
    // Space presses a control, whatever it does around it. Only an open preview comes first: it closes, also when one
    // of its buttons has the keyboard.
    const bool isPress = element && focused()->activate && event.chord == KeyChord(Key::space);
    for (auto* e = isPress && !layers_->previews->request() ? nullptr : element; e; e = e->parent())
        if (auto target = e->focusTarget(); target && target->isEnabled && target->key && call(target->key, event))
            return true;
    if (event.chord == KeyChord(Key::menu) || event.chord == KeyChord(Key::returnKey, {.control = true}))
        return openContextMenu();
    // Comes after the key handlers, so they can use Tab themselves. It counts as used even when
    // there is nothing to go to.
    if (event.chord.key == Key::tab) {
        focusNext(event.chord.modifiers.shift);
        return true;
    }
    if (activate && event.chord == KeyChord(Key::space)) {
        activate();
        return true;
    }
    // Shortcuts normally come before Return on the focused control, so a button bound to Return
    // wins over it. `keepsReturn` turns this round for an active control.
    const bool isKept = activate && focused()->keepsReturn && event.chord == KeyChord(Key::returnKey);
    if (!isKept && offerShortcut(*root_, event)) return true;
    // `activate` if there is one; `confirm` only for an enabled target without it. Nothing focused
    // or a disabled target leaves this empty.
    auto confirm = activate || !element || !focused()->isEnabled ? activate : focused()->confirm;
    if (!confirm || event.chord != KeyChord(Key::returnKey) || !isMeant(*element)) return false;
    answered_ = element->identity();
    confirm();
    return true;
}

// `focused_` changes before the callbacks, so both targets already see the new state; the old one
// hears of it first.
void ViewTree::focus(std::shared_ptr<FocusTarget> target) {
    auto before = focused_.lock();
    if (before == target) return;
    focused_ = target;
    if (before && before->changed) before->changed();
    if (target && target->takeFocus) target->takeFocus();
    if (target && target->changed) target->changed();
    schedule();
}

bool ViewTree::showsFocus(const FocusTarget& target) const {
    return focused() == &target && environment_[env::isWindowActive];
}

/// What Tab goes through, with what has the keyboard now, wherever that is.
static void collectFocusTargets(const Element& element, const FocusTarget* current,
                                std::vector<std::shared_ptr<FocusTarget>>& targets) {
    if (element.isHidden() || !element.isReachable()) return;
    if (auto target = element.focusTarget()) {
        // Leaves out everything inside as well, even what has the keyboard now.
        if (!target->letsTabIn) return;
        // The current target is listed even if Tab wouldn't stop there, so that going on starts
        // from its place.
        if (target->takesFocus || target.get() == current) targets.push_back(std::move(target));
    }
    for (auto& child : element.children())
        collectFocusTargets(*child, current, targets);
}

void ViewTree::focusNext(bool isBackwards) {
    std::vector<std::shared_ptr<FocusTarget>> targets;
    if (root_) collectFocusTargets(*root_, focused(), targets);
    if (targets.empty()) return;
    auto current = std::ranges::find(targets, focused_.lock());
    std::size_t count = targets.size(), place = std::size_t(current - targets.begin());
    // Wraps round at both ends: of three targets, backwards from 0 gives (0 + 2) % 3 = 2 and
    // forwards from 2 gives 3 % 3 = 0. If the current one isn't listed, it starts at the last or
    // the first.
    std::size_t next =
        current == targets.end() ? (isBackwards ? count - 1 : 0) : (place + (isBackwards ? count - 1 : 1)) % count;
    focus(targets[next]);
    // What has the keyboard must be in sight.
    auto* element = find([&](const Element& e) { return e.focusTarget() == targets[next]; });
    if (!element) return;
    scrollTo(*element);
    layOutAgain();
}

} // namespace mac

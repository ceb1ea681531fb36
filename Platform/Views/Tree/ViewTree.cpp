/*
 * Brings a window's drawing up to date in a fixed sequence. Requests set flags and meet in
 * `update`, which builds, lays out and runs reactions, then records a display list and reports the
 * rectangles that differ from the previous one. `schedule` gathers requests into a single update
 * before the next task, while `catchUp` does what is due at once. Replaced elements wait in
 * `retired_` until their successors are laid out, so that remembered values, which `memory_` holds
 * only weakly, can be found again. Painting merely replays the recorded drawing.
 */
#include "ViewTree.h"

#include <Tasks/MainQueue.h>

#include "Composite.h"
#include "Context.h"
#include "EnvironmentKeys.h"
#include "LayerPainter.h"
#include "WindowLayers.h"

namespace mac {

std::shared_ptr<ViewTree> ViewTree::make(View root, Size size, Environment environment) {
    std::shared_ptr<ViewTree> tree(new ViewTree);
    tree->rootView_ = tree->layers_->around(std::move(root));
    tree->size_ = size;
    tree->environment_ = std::move(environment);
    tree->observation_ = Observation::subscribe([weak = std::weak_ptr(tree)] {
        auto alive = weak.lock();
        if (alive && alive->seenChanges_ != Observation::changeCount()) alive->update();
    });
    tree->schedule();
    return tree;
}

ViewTree::ViewTree() : layers_(std::make_unique<WindowLayers>()) {}

ViewTree::~ViewTree() {
    // Elements leave the tree while they go.
    observation_ = nullptr;
    // Cleared by hand because `composites_` is declared after these members and would be destroyed
    // before them, while going elements still need it for `leave`.
    retired_.clear();
    root_ = nullptr;
}

void ViewTree::setRoot(View root) {
    rootView_ = layers_->around(std::move(root));
    invalidate();
}

void ViewTree::setEnvironment(Environment environment) {
    environment_ = std::move(environment);
    invalidate();
}

void ViewTree::resize(Size size) {
    if (size == size_) return;
    size_ = size;
    isLaidOut_ = false;
    schedule();
}

Size ViewTree::idealSize(Proposal proposal) {
    if (!root_) update();
    return root_->measure(proposal);
}

void ViewTree::invalidate(std::uint64_t owner) {
    dirty_.insert(owner);
    schedule();
}

void ViewTree::invalidate() {
    isAllDirty_ = true;
    schedule();
}

void ViewTree::layOutAgain() {
    isLaidOut_ = false;
    schedule();
}

void ViewTree::schedule() {
    // During an update nothing is scheduled, as its loop looks at the dirty marks again after each
    // pass.
    if (isScheduled_ || isUpdating_) return;
    isScheduled_ = true;
    MainQueue::beforeNext([weak = weak_from_this()] {
        auto tree = weak.lock();
        if (tree && tree->isScheduled_) tree->update();
    });
}

void ViewTree::catchUp() {
    if (isScheduled_ || seenChanges_ != Observation::changeCount()) update();
}

void ViewTree::update() {
    if (isUpdating_) return;
    isScheduled_ = false;
    isUpdating_ = true;
    // Reactions may change what they react to; what never comes to rest is shown as it is.
    for (int pass = 0; pass < 10; ++pass) {
        rebuild();
        layOut();
        auto reactions = std::exchange(reactions_, {});
        for (auto& reaction : reactions)
            reaction();
        if (dirty_.empty() && !isAllDirty_ && seenChanges_ == Observation::changeCount()) break;
    }
    isUpdating_ = false;
    ++updateCount_;
    record();
    if (pointer_) updateHover();
    if (window.updated) window.updated();
}

namespace {

/// The root of all elements: centres a content that doesn't fill the window.
struct RootElement : Element {
    using Element::Element;
    void arrange(Size size) override {
        if (!child()) return;
        Size inner = child()->measure(Proposal(size));
        // With a width of 400, a child of 300 lands at x 50 and one of 500 at -50, sticking out
        // equally on both sides.
        child()->place({(size.width - inner.width) / 2, (size.height - inner.height) / 2, inner.width, inner.height});
    }
};

} // namespace

static bool isInFrozen(const Element& element) {
    for (auto* e = &element; e; e = e->parent())
        if (e->isFrozen()) return true;
    return false;
}

void ViewTree::rebuild() {
    if (seenChanges_ != Observation::changeCount()) isAllDirty_ = true;
    seenChanges_ = Observation::changeCount();
    if (std::exchange(isAllDirty_, false)) {
        dirty_.clear();
        Context context(*this, environment_, 1);
        // The new elements are built while the old root still holds its memory, else `remember`
        // would find expired entries and start afresh.
        auto root = std::make_unique<RootElement>(context.build(rootView_));
        retire(std::exchange(root_, std::move(root)));
        isLaidOut_ = false;
    }
    while (!dirty_.empty()) {
        // Outer views first: they build the inner ones anew.
        auto depth = [&](std::uint64_t owner) {
            int steps = 0;
            auto found = composites_.find(owner);
            for (Element* e = found == composites_.end() ? nullptr : found->second; e; e = e->parent())
                ++steps;
            return steps;
        };
        // Depths are counted anew each round, since a rebuild may replace composites below it. An
        // owner that is gone counts as 0, comes first and is dropped.
        auto next = std::min_element(dirty_.begin(), dirty_.end(), [&](auto a, auto b) { return depth(a) < depth(b); });
        auto found = composites_.find(*next);
        dirty_.erase(next);
        if (found == composites_.end() || isInFrozen(*found->second)) continue;
        found->second->rebuild();
        isLaidOut_ = false;
    }
    // Sweeping waits until the map outgrows its limit: 300 entries with 100 alive shrink to 100
    // and set the next limit to 456.
    if (memory_.size() > memoryLimit_) {
        std::erase_if(memory_, [](auto& entry) { return entry.second.expired(); });
        memoryLimit_ = 2 * memory_.size() + 256;
    }
}

void ViewTree::layOut() {
    if (isLaidOut_) return;
    // Views that are built on the way may need other room than they were thought to.
    constexpr int mostPasses = 10;
    // The flag is set before placing, so a request for layout made during placing clears it again
    // and causes another pass, up to ten.
    for (int pass = 0; pass < mostPasses && !std::exchange(isLaidOut_, true); ++pass)
        root_->place({0, 0, size_.width, size_.height});
    // Their going may run code that looks at the tree.
    auto old = std::exchange(retired_, {});
}

/// What differs between two lists. Items that are in both, in the same order, look the same.
static std::vector<Rect> differences(const DisplayList& before, const DisplayList& now) {
    std::vector<Rect> changed;
    std::size_t head = 0, tail = 0, shorter = std::min(before.size(), now.size());
    while (head < shorter && before[head].hash == now[head].hash)
        ++head;
    // Stopping at `shorter - head` keeps an item from counting in both ends: from A to A A the
    // head takes the only old A, leaving the second as new.
    while (tail < shorter - head && before[before.size() - 1 - tail].hash == now[now.size() - 1 - tail].hash)
        ++tail;
    std::unordered_multimap<std::uint64_t, std::size_t> places;
    for (std::size_t i = head; i < before.size() - tail; ++i)
        places.emplace(before[i].hash, i);
    std::vector<bool> isKept(before.size());
    std::size_t next = head;
    for (std::size_t i = head; i < now.size() - tail; ++i) {
        // Matches must move forward in the old list. From A B C D to A C B D, C matches place 2,
        // so B at place 1 comes too early and is reported at both its old and new bounds.
        auto [first, last] = places.equal_range(now[i].hash);
        std::size_t match = before.size();
        for (auto place = first; place != last; ++place)
            if (place->second >= next) match = std::min(match, place->second);
        if (match == before.size()) {
            changed.push_back(now[i].bounds);
        } else {
            isKept[match] = true;
            next = match + 1;
        }
    }
    for (std::size_t i = head; i < before.size() - tail; ++i)
        if (!isKept[i]) changed.push_back(before[i].bounds);
    return changed;
}

void ViewTree::record() {
    Canvas canvas(environment_[env::colorScheme], time_);
    root_->draw(canvas);
    auto drawing = canvas.finish();
    auto changed = differences(drawing_.content, drawing.content);
    for (auto& rect : differences(drawing_.below, drawing.below))
        changed.push_back(rect);
    auto isSame = [](const LiveLayer& a, const LiveLayer& b) { return a.hash == b.hash && a.opacity == b.opacity; };
    if (!std::ranges::equal(drawing_.live, drawing.live, isSame))
        for (auto* layers : {&drawing_.live, &drawing.live})
            for (auto& layer : *layers)
                changed.push_back(layer.bounds);
    // The window hears of starting movement even when no rectangle changed, with an empty list.
    bool startsMoving = drawing.framesPerSecond > 0 && drawing_.framesPerSecond == 0;
    drawing_ = std::move(drawing);
    if (window.repaint && (!changed.empty() || startsMoving)) window.repaint(changed);
}

void ViewTree::advance(double time) {
    // The time is kept even when nothing moves, because `Moving` reads it as the start of its next
    // animation.
    time_ = time;
    if (drawing_.framesPerSecond > 0) record();
}

void ViewTree::paint(QPainter& painter) const {
    paintList(painter, drawing_.below);
    for (auto& layer : drawing_.live)
        layer.draw(painter, layer.bounds, time_);
    paintList(painter, drawing_.content);
}

std::shared_ptr<ViewTree::Memory> ViewTree::remember(std::uint64_t key,
                                                     const std::function<std::shared_ptr<void>()>& make) {
    auto& known = memory_[key];
    // The map's weak pointer alone keeps nothing alive: once the last holder of a place lets go,
    // the next call makes a new value.
    auto memory = known.lock();
    if (!memory) known = memory = std::make_shared<Memory>(make());
    return memory;
}

void ViewTree::retire(std::unique_ptr<Element> old, std::vector<std::shared_ptr<void>> memory) {
    if (old || !memory.empty()) retired_.emplace_back(std::move(old), std::move(memory));
}

void ViewTree::leave(std::uint64_t identity, Composite* composite) {
    auto found = composites_.find(identity);
    // A successor with the same identity may have entered already, and its entry must outlast the
    // old composite's leaving.
    if (found != composites_.end() && found->second == composite) composites_.erase(found);
}

} // namespace mac

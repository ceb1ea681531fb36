#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "Accessibility.h"
#include "Events.h"
#include "Geometry.h"

namespace mac {

class Canvas;
class ShapePath;

/// How an element answers the pointer. Remembered at its place in the tree (`context.remember<PointerTarget>()`), so a
/// press outlives the rebuilding that it causes; each build sets the functions anew.
struct PointerTarget {
    /// A disabled one begins nothing, but still hears how things end: that the pointer left, or released it outside.
    bool isEnabled = true;

    std::function<void(bool isInside)> hover;
    std::function<void(std::optional<Point>)> move;

    /// 1 answers every press, 2 only the second of two quick ones.
    int clicks = 1;
    /// See `env::clickSeries`.
    std::string clickSeries;
    std::function<void(const PointerEvent&)> press;
    std::function<void(const PointerEvent&, bool isInside)> release;
    /// The press became something else, such as a drag.
    std::function<void()> cancel;

    std::optional<DragGesture> drag;
    std::function<bool(const PointerEvent&)> contextMenu;
    /// Answers whether it scrolled.
    std::function<bool(Point delta)> scroll;
    std::optional<Cursor> cursor;
    std::string help;
};

/// What has the keyboard. Remembered like `PointerTarget`.
struct FocusTarget {
    /// A disabled one keeps the keyboard's place, but answers no key until it is enabled again.
    bool isEnabled = true;
    /// Whether Tab stops here; key handlers around controls only listen.
    bool takesFocus = true;
    /// Whether Tab stops at the controls inside.
    bool letsTabIn = true;
    /// Redraws the control when it gains or loses the focus.
    std::function<void()> changed;
    /// Space or Return on the focused control.
    std::function<void()> activate;
    /// Whether Return presses this one even where there is a default button, as "Cancel" means what it says.
    bool keepsReturn = false;
    /// Return alone, unless a default button takes it.
    std::function<void()> confirm;
    std::function<bool(const KeyEvent&)> key;
    /// For controls that are windows of their own, such as text fields.
    std::function<void()> takeFocus;
    /// The part that the keys act on, such as the chosen row; the whole element without this.
    std::function<std::optional<Rect>()> part;
};

/// One laid-out thing on the screen. Elements are rebuilt when their view changed; what has to survive that is
/// remembered in the context. To make a container or a control of a new kind, derive from this and from `Description`.
class Element {
public:
    Element() = default;
    explicit Element(std::unique_ptr<Element> child) { add(std::move(child)); }
    explicit Element(std::vector<std::unique_ptr<Element>> children);
    Element(const Element&) = delete;
    virtual ~Element() = default;

    /// The size it takes of what is offered. Remembered for each proposal.
    Size measure(const Proposal& proposal);
    /// Gives it its place in its parent and arranges what is inside.
    void place(Rect frame);
    /// Draws it at its place in its parent.
    void draw(Canvas& canvas) const;

    const Rect& frame() const { return frame_; }
    Rect bounds() const { return {0, 0, frame_.width, frame_.height}; }
    Element* parent() const { return parent_; }
    const std::vector<std::unique_ptr<Element>>& children() const { return children_; }
    Point toWindow(Point local) const;

    /// Empty content takes no room in a stack, not even spacing.
    virtual bool isNothing() const;
    virtual double layoutPriority() const;
    /// From its top, for a size that it was given.
    virtual double baseline(Size size, bool isFirst);

    /// Scrolls so that an area of this element can be seen.
    virtual void bringIntoView(const Rect&) {}
    /// Neither drawn nor found, whatever is inside.
    virtual bool isHidden() const { return false; }
    /// Whether the keyboard and assistive technology get inside; what lies behind a sheet is only seen.
    virtual bool isReachable() const { return true; }
    /// Whether what is inside stays as it was built last.
    virtual bool isFrozen() const { return false; }
    /// Shows nothing outside of its bounds.
    virtual bool clips() const { return false; }

    /// Where a point of this element lies in a child, which may be moved, turned or scrolled.
    virtual Point toChild(const Element& child, Point local) const { return local - child.frame_.origin(); }
    virtual Point fromChild(const Element& child, Point inChild) const { return inChild + child.frame_.origin(); }
    /// Whether it has something of its own there. Containers answer for their children only.
    virtual bool isHit(Point) const { return false; }
    /// Whether a shape was given to it that says where it is hit.
    virtual bool hasContentShape() const { return false; }
    /// Whether the pointer reaches what is inside.
    virtual bool letsThrough(Point) const { return true; }
    virtual std::shared_ptr<PointerTarget> pointerTarget() const { return nullptr; }
    virtual std::shared_ptr<FocusTarget> focusTarget() const { return nullptr; }
    /// Sees the keys before and after the focused view, for shortcuts.
    virtual bool shortcut(const KeyEvent&) const { return false; }

    /// What it says about itself; null for plain layout.
    virtual const Accessibility* accessibility() const { return nullptr; }

    /// A control of the window system that this element places, such as a text field.
    virtual QWidget* widget() const { return nullptr; }

    /// Forgets remembered sizes from here up to the root.
    void invalidateLayout();
    std::uint64_t identity() const { return identity_; }
    /// For elements that aren't made by `Context::build`; assistive technology tells them apart by it.
    void setIdentity(std::uint64_t identity) { identity_ = identity; }

protected:
    /// By default the size of the only child.
    virtual Size sizeThatFits(const Proposal& proposal);
    /// By default every child fills the element.
    virtual void arrange(Size size);
    virtual void paint(Canvas& canvas) const;
    void paintChildren(Canvas& canvas) const;

    Element* child() const { return children_.empty() ? nullptr : children_.front().get(); }
    void add(std::unique_ptr<Element> child);
    /// Answers the children that were there.
    std::vector<std::unique_ptr<Element>> replaceChildren(std::vector<std::unique_ptr<Element>> children);
    std::unique_ptr<Element> releaseChild();
    /// Answers the child that was there.
    std::unique_ptr<Element> replaceChild(std::unique_ptr<Element> child);

private:
    friend class Context;

    struct Measured {
        Proposal proposal;
        Size size;
    };

    Element* parent_ = nullptr;
    std::vector<std::unique_ptr<Element>> children_;
    Rect frame_;
    std::vector<Measured> measured_;
    std::uint64_t identity_ = 0;
    /// Memory of its place that lives as long as the element or its successor.
    std::vector<std::shared_ptr<void>> kept_;
};

} // namespace mac

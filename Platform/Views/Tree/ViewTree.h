#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <unordered_map>
#include <vector>

#include "Canvas.h"
#include "Element.h"
#include "View.h"

namespace mac {

struct WindowLayers;

/// What one window shows: builds the elements of its root view, keeps their state, brings everything up to date after
/// the code that changed something, and hands out events. Knows no window itself, so tests use it as it is.
class ViewTree : public std::enable_shared_from_this<ViewTree> {
public:
    /// What the window around it does.
    struct Window {
        /// These parts look different now.
        std::function<void(const std::vector<Rect>& changed)> repaint;
        std::function<void(Cursor)> setCursor;
        std::function<void(const std::string& text, Rect around)> showHelp;
        /// After each update, which also follows when the keyboard went elsewhere.
        std::function<void()> updated;
        /// The pressed pointer moves the window from here on.
        std::function<void()> move;
        /// What controls of the window system are put into; null for a tree without a window.
        QWidget* widget = nullptr;
    };

    static std::shared_ptr<ViewTree> make(View root, Size size, Environment environment = {});
    ~ViewTree();

    Window window;

    void setRoot(View root);
    /// The values that the root starts with: appearance, reduced motion, whether the window is in use.
    void setEnvironment(Environment environment);
    const Environment& environment() const { return environment_; }
    void resize(Size size);
    Size size() const { return size_; }
    /// The size that the content would take by itself.
    Size idealSize(Proposal proposal = {});

    /// Redraws a view's place before the next task runs; without an identity, everything.
    void invalidate(std::uint64_t owner);
    void invalidate();
    /// Places everything anew before the next task runs, without building anything: something was scrolled.
    void layOutAgain();
    /// Does now what is due: new bodies, reactions, layout, drawing.
    void update();
    /// The same if anything is due, also what could wait: whoever acts on the window must see what is there.
    void catchUp();
    /// Counts the updates, for tests.
    int updateCount() const { return updateCount_; }

    const Canvas::Result& drawing() const { return drawing_; }
    /// Draws the next frame of what moves, without building anything.
    void advance(double time);
    double time() const { return time_; }
    void paint(QPainter& painter) const;

    // Events, in points of the window's content.
    void pointerMoved(Point at, Modifiers modifiers = {});
    void pointerLeft();
    /// Answers whether something wanted the press.
    bool pointerPressed(PointerEvent event);
    void pointerReleased(PointerEvent event);
    /// Whether something under the pressed pointer would follow it.
    bool isDragExpected() const { return press_ && !press_->dragged.expired(); }
    bool contextMenu(PointerEvent event);
    bool scrolled(Point at, Point delta);
    /// A Return that quickly follows another reaches only what answered the first, which may have opened a question.
    bool keyPressed(const KeyEvent& event, bool isQuickAgain = false);

    // The keyboard's place.
    void focus(std::shared_ptr<FocusTarget> target);
    void focusNext(bool isBackwards = false);
    const FocusTarget* focused() const { return focused_.lock().get(); }
    std::shared_ptr<FocusTarget> focusedTarget() const { return focused_.lock(); }
    /// The same with those around it that answer keys, the innermost first.
    std::vector<std::weak_ptr<FocusTarget>> focusedTargets() const;
    /// Whether this has the keyboard and looks like it. In a window behind the one in use, nothing does.
    bool showsFocus(const FocusTarget& target) const;
    /// Whether the user has to see where in this the keyboard is: it was reached with Tab or the arrow keys.
    bool showsKeyboard(const FocusTarget& target) const { return movesByKeys_ && showsFocus(target); }
    /// What has the keyboard, unless it is out of reach, as behind a sheet.
    Element* focusedElement() const;

    /// Menus and sheets over the content.
    WindowLayers& layers() const { return *layers_; }
    Element& root() const { return *root_; }
    /// The elements at a point, the innermost first.
    std::vector<Element*> hits(Point at) const;

    // For `Context` and elements.
    /// What belongs to a place. The elements there hold the memory; others that hold the value don't bring it back.
    struct Memory {
        std::shared_ptr<void> value;
    };
    std::shared_ptr<Memory> remember(std::uint64_t key, const std::function<std::shared_ptr<void>()>& make);
    void enter(std::uint64_t identity, class Composite* composite) { composites_[identity] = composite; }
    void leave(std::uint64_t identity, Composite* composite);
    /// Keeps what was replaced until its successor is laid out, which may still build parts that find their memory
    /// there.
    void retire(std::unique_ptr<Element> old, std::vector<std::shared_ptr<void>> memory = {});
    /// Runs once the new bodies are built and before they are painted.
    void react(std::function<void()> reaction) { reactions_.push_back(std::move(reaction)); }

private:
    struct Press {
        std::weak_ptr<PointerTarget> target, dragged;
        PointerEvent start;
        bool isDragging = false;
    };

    ViewTree();
    void schedule();
    void rebuild();
    void layOut();
    void record();
    void updateHover();
    PointerEvent inside(const Element& element, PointerEvent event) const;
    Element* find(const std::function<bool(const Element&)>& isWanted) const;
    bool isMeant(const PointerEvent& event, const std::shared_ptr<PointerTarget>& target) const;
    void noteMoving(bool byKeys);
    bool openContextMenu();
    bool isMeant(const Element& element) const { return !onlyAnswer_ || *onlyAnswer_ == element.identity(); }
    bool offerShortcut(Element& element, const KeyEvent& event);

    std::unique_ptr<WindowLayers> layers_;
    View rootView_;
    Environment environment_;
    Size size_;
    std::unique_ptr<Element> root_;
    std::vector<std::pair<std::unique_ptr<Element>, std::vector<std::shared_ptr<void>>>> retired_;
    std::unordered_map<std::uint64_t, std::weak_ptr<Memory>> memory_;
    std::size_t memoryLimit_ = 256;
    std::unordered_map<std::uint64_t, Composite*> composites_;
    std::set<std::uint64_t> dirty_;
    bool isAllDirty_ = true, isScheduled_ = false, isUpdating_ = false, isLaidOut_ = false;
    std::vector<std::function<void()>> reactions_;
    std::shared_ptr<void> observation_;
    std::uint64_t seenChanges_ = 0;
    Canvas::Result drawing_;
    double time_ = 0;
    int updateCount_ = 0;

    std::vector<std::weak_ptr<PointerTarget>> hovered_;
    std::optional<Point> pointer_;
    std::optional<Press> press_;
    /// What was under the pointer at the first of a series of clicks, and its name for the series.
    std::vector<std::weak_ptr<PointerTarget>> firstClicked_;
    std::string clickSeries_;
    std::weak_ptr<FocusTarget> focused_;
    /// Whether Tab or an arrow key was pressed after the last click.
    bool movesByKeys_ = false;
    /// Who answered the last key, and who alone may answer this one.
    std::optional<std::uint64_t> answered_, onlyAnswer_;
};

} // namespace mac

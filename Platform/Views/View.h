#pragma once

#include <any>
#include <concepts>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include <Tasks/Task.h>

#include "Accessibility.h"
#include "Animation.h"
#include "Color.h"
#include "Environment.h"
#include "Events.h"
#include "Font.h"
#include "Geometry.h"
#include "State.h"

namespace mac {

class ButtonStyle;
class Context;
class Description;
struct MenuItem;
class Shape;
class ToggleStyle;
class View;

/// A plain struct with `View body(Context&) const` is a view.
template <class T>
concept Viewable = !std::derived_from<T, View> && requires(const T& value, Context& context) { value.body(context); };

/// A struct with `View body(View content, Context&) const` changes another view: `.modifier(ModuleCard{…})`.
template <class T>
concept ViewModifier =
    requires(const T& value, View content, Context& context) { value.body(std::move(content), context); };

/// A description of what is on screen: a cheap value, made anew whenever something changed. `View()` is nothing at all
/// and takes no room.
///
/// Modifiers wrap what they are applied to, so their order matters: `.padding(8).background(…)` paints under the
/// padding, `.background(…).padding(8)` leaves it free. To modify a struct of your own:
/// `View(StatusBadge{…}).padding(8)`.
class View {
public:
    View() = default;
    template <Viewable T>
    View(T value);
    View(Color color);
    View(LinearGradient gradient);
    View(RadialGradient gradient);
    View(AngularGradient gradient);
    explicit View(std::shared_ptr<const Description> description) : description_(std::move(description)) {}

    bool isNothing() const { return !description_; }
    const Description* description() const { return description_.get(); }
    const std::shared_ptr<const Description>& shared() const { return description_; }

    // Size and place
    View padding(Padding padding) const;
    View padding(double all = 16) const { return padding(Padding{.all = all}); }
    View frame(Frame frame) const;
    View frame(double width, double height) const { return frame(Frame{.width = width, .height = height}); }
    /// Takes its ideal size whatever is offered: it neither stretches nor truncates.
    View fixedSize(bool horizontal = true, bool vertical = true) const;
    /// Stacks serve higher priorities first; 0 is usual.
    View layoutPriority(double priority) const;
    View aspectRatio(double widthToHeight, bool fills = false) const;
    View offset(double x, double y) const;

    // Look
    /// The background gets exactly the size of this view.
    View background(View background, Alignment alignment = Alignment::center) const;
    View overlay(View overlay, Alignment alignment = Alignment::center) const;
    /// Colour of the texts, symbols and unfilled shapes inside.
    View foreground(Paint paint) const;
    View tint(Color color) const;
    View font(Font font) const;
    View opacity(double opacity) const;
    /// Adds to all colours, -1 to 1.
    View brightness(double amount) const;
    View shadow(Color color, double radius, double x = 0, double y = 0) const;
    View clipped() const;
    View clipShape(const Shape& shape) const;
    View cornerRadius(double radius) const;
    /// Degrees, clockwise.
    View rotation(double degrees, UnitPoint anchor = {}) const;
    View scale(double factor, UnitPoint anchor = {}) const { return scale(factor, factor, anchor); }
    View scale(double x, double y, UnitPoint anchor = {}) const;
    /// Keeps its room, but is neither drawn nor found.
    View hidden(bool isHidden = true) const;

    // Text
    View lineLimit(int lines) const;
    /// Before a text is cut off it gets smaller, down to this share of its size.
    View minimumScale(double scale) const;
    View multilineAlignment(HorizontalAlignment alignment) const;
    View lineSpacing(double points) const;
    View monospacedDigits() const;
    View truncation(Truncation mode) const;
    /// The texts inside can be marked and copied.
    View textSelectable(bool isSelectable = true) const;

    // Behaviour
    View disabled(bool isDisabled = true) const;
    /// Whether clicks and the pointer reach this view.
    View hitTesting(bool isOn) const;
    /// Where it answers the pointer, instead of only where it has content.
    View contentShape(const Shape& shape) const;
    /// Where two gestures compete, the inner one wins: put the double click first.
    View onTap(std::function<void()> action, int clicks = 1) const;
    View onTapAt(std::function<void(const PointerEvent&)> action, int clicks = 1) const;
    View onHover(std::function<void(bool isInside)> action) const;
    /// The place of the pointer while it is inside, nothing when it leaves.
    View onPointerMove(std::function<void(std::optional<Point>)> action) const;
    View onDrag(DragGesture gesture) const;
    /// Called when this view or one inside has the focus, innermost first; answers whether it used the key. A control
    /// keeps Space for itself.
    View onKey(std::function<bool(const KeyEvent&)> action) const;
    /// Pressing the keys anywhere in the window runs the action, such as `Key::escape` or `{'f', command}`.
    View keyboardShortcut(KeyChord keys, std::function<void()> action) const;
    View focusable(bool isFocusable = true) const;
    /// Dragging where nothing inside answers the pointer moves the window.
    View windowDraggable() const;
    /// Shows `text` when the pointer rests on it.
    View help(std::string text) const;
    View cursor(Cursor cursor) const;

    // Life
    /// Its state belongs to this id instead of to its place among its neighbours.
    template <class Id>
    View id(const Id& id) const {
        return withIdentity(hashOf(id));
    }
    View onAppear(std::function<void()> action) const;
    View onDisappear(std::function<void()> action) const;
    /// Runs whenever the app becomes active again while the view is shown: other apps may have changed what it shows.
    View onAppActive(std::function<void()> action) const;
    /// Starts with the view and is cancelled with it; a changed `id` cancels it and starts anew.
    View task(std::function<Task<void>()> work) const { return taskWithId(0, std::move(work)); }
    template <class Id>
    View task(const Id& id, std::function<Task<void>()> work) const {
        return taskWithId(hashOf(id), std::move(work));
    }
    /// Runs when the value differs from the one last drawn, after the new body is built and before it is painted.
    /// The action takes nothing, the new value, or the old and the new one.
    template <std::equality_comparable T, class Action>
    View onChange(T value, Action action) const;

    /// Drawn values inside move when `value` differs from the one last drawn.
    template <std::equality_comparable T>
    View animation(Animation animation, T value) const;
    template <std::equality_comparable T>
    View animation(std::nullptr_t, T) const {
        return *this;
    }
    /// How its content comes, goes and gives way to one with another id, when `.animation(…)` around it says so. Put it
    /// around `when(…)`, not inside.
    View transition(Transition transition) const;
    /// Slides from where the view with the same `id` in the same `group` was drawn last.
    View matchedGeometry(std::string id, const void* group) const;

    // Over the window
    /// A sheet over the window while the value is true; closing it from inside sets the value to false. `onDismiss`
    /// runs when the sheet has gone. One sheet is up at a time, the next waits; see SheetQueue.h.
    View sheet(Binding<bool> isPresented, std::function<View()> content, std::function<void()> onDismiss = {}) const;
    /// The same for an optional value: `.sheet(session.failure, [](const Failure& failure) { return … })`.
    template <class Item, class Content>
        requires(!std::convertible_to<Item, Binding<bool>>)
    View sheet(Item&& item, Content content, std::function<void()> onDismiss = {}) const {
        Binding value(std::forward<Item>(item));
        return sheet(
            Binding<bool>([value] { return value.get().has_value(); },
                          [value](bool isUp) {
                              if (!isUp) value.set({});
                          }),
            [value, content] { return View(content(*value.get())); }, std::move(onDismiss));
    }
    /// The items are made when the menu opens; without any, none opens. See Menu.h.
    View contextMenu(std::function<std::vector<MenuItem>()> items) const;
    /// A panel with the file's content, like Quick Look, while there is a path. Space and Escape close it and clear the
    /// path; the arrow keys go through `among`.
    View filePreview(Binding<std::optional<std::string>> path, std::vector<std::string> among = {}) const;

    // Environment
    template <class T>
    View environment(const EnvironmentKey<T>& key, std::type_identity_t<T> value) const {
        return transformEnvironment(
            [&key, value = std::move(value)](const Environment& outer) { return outer.with(key, value); });
    }
    View transformEnvironment(std::function<Environment(const Environment&)> transform) const;
    /// Light or dark from here on.
    View colorScheme(ColorScheme scheme) const;
    View buttonStyle(ButtonStyle style) const;
    View toggleStyle(ToggleStyle style) const;
    template <ViewModifier M>
    View modifier(M modifier) const;

    // Accessibility, which is also how tests find things
    View accessibility(Accessibility words) const;
    View accessibilityLabel(std::string label) const;
    View accessibilityValue(std::string value) const;
    View accessibilityHint(std::string hint) const;
    /// A name for tests that the user never hears.
    View accessibilityIdentifier(std::string identifier) const;
    View accessibilityRole(Role role) const;
    View accessibilitySelected(bool isSelected = true) const;
    View accessibilityAction(std::string name, std::function<void()> action) const;
    View accessibilityHidden(bool isHidden = true) const;
    /// One element: the views inside are not offered by themselves; their texts make its label when it has none.
    View accessibilityElement(Role role = Role::group) const;

protected:
    std::shared_ptr<const Description> description_;

private:
    template <class Id>
    static std::uint64_t hashOf(const Id& id) {
        if constexpr (std::convertible_to<const Id&, std::string_view>)
            return std::hash<std::string_view>{}(id);
        else
            return std::hash<Id>{}(id);
    }
    View withIdentity(std::uint64_t id) const;
    View taskWithId(std::uint64_t id, std::function<Task<void>()> work) const;
    View reaction(std::any value, bool (*areEqual)(const std::any&, const std::any&),
                  std::function<void(const std::any&, const std::any&)> action) const;
    View animationFor(Animation animation, std::any value, bool (*areEqual)(const std::any&, const std::any&)) const;
};

template <class... Views>
concept AllViews = (std::convertible_to<Views, View> && ...);

/// The views inside a stack or another container: `{Text("a"), Text("b")}` or a vector. Nothings are left out.
class Children {
public:
    Children(std::initializer_list<View> views) : views_(views) {}
    Children(std::vector<View> views) : views_(std::move(views)) {}
    /// `HStack{{.spacing = 4}, Symbol("checkmark"), Text("Done")}`
    template <class... Views>
    static Children of(Views&&... views) {
        return {View(std::forward<Views>(views))...};
    }

    const std::vector<View>& views() const { return views_; }

private:
    std::vector<View> views_;
};

/// `when(isLoading, [&] { return Spinner(); })`: nothing otherwise, and then `make` doesn't run.
template <class Make>
View when(bool condition, Make make) {
    return condition ? View(make()) : View();
}

} // namespace mac

#include "Context.h" // completes the templates above

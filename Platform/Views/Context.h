#pragma once

#include <source_location>
#include <string_view>
#include <typeinfo>

#include "View.h"

namespace mac {

class Element;
class ViewTree;

/// What a body can ask for: the environment's values and the state of its place in the tree.
class Context {
public:
    Context(ViewTree& tree, Environment environment, std::uint64_t identity) :
        tree_(&tree), environment_(std::move(environment)), identity_(identity), owner_(identity) {}

    template <class T>
    const T& operator[](const EnvironmentKey<T>& key) const {
        return environment_[key];
    }

    /// The state that this line of the body created when the view first came up.
    ///
    ///     auto isHovered = context.state(false);
    template <class T>
    State<T> state(T initial, std::source_location place = std::source_location::current()) {
        return stateAt(mix(reinterpret_cast<std::uintptr_t>(place.file_name()), place.line() << 12 | place.column()),
                       std::move(initial));
    }
    /// The same under a name, for states that one line makes several of.
    template <class T>
    State<T> state(std::string_view name, T initial) {
        return stateAt(std::hash<std::string_view>{}(name), std::move(initial));
    }

    // The rest is for authors of elements (see Element.h).

    /// The `T` that belongs to this place in the tree: made when first asked for, destroyed when the place is gone.
    template <class T>
    std::shared_ptr<T> remember(std::uint64_t key = 0) {
        auto make = []() -> std::shared_ptr<void> { return std::make_shared<T>(); };
        return std::static_pointer_cast<T>(rememberAny(mix(key, typeTag<T>()), make));
    }
    /// The same for a key that holds in the whole window, wherever it is asked for.
    template <class T>
    std::shared_ptr<T> rememberInWindow(std::uint64_t key) {
        Context everywhere = *this;
        everywhere.identity_ = 0;
        return everywhere.remember<T>(key);
    }
    /// Redraws the view whose body this is, before the next task runs.
    std::function<void()> invalidation() const;
    ViewTree& tree() const { return *tree_; }
    const Environment& environment() const { return environment_; }
    std::uint64_t identity() const { return identity_; }

    /// Builds a view as the child with that number, null for a view that shows nothing.
    std::unique_ptr<Element> build(const View& view, std::uint64_t number = 0);
    /// The same, where the view may be a group of several.
    void buildInto(const View& view, std::uint64_t number, std::vector<std::unique_ptr<Element>>& elements);
    std::vector<std::unique_ptr<Element>> buildAll(const std::vector<View>& views);

    Context with(Environment environment) const {
        Context result = *this;
        result.environment_ = std::move(environment);
        return result;
    }
    template <class T>
    Context with(const EnvironmentKey<T>& key, std::type_identity_t<T> value) const {
        return with(environment_.with(key, std::move(value)));
    }
    Context identifiedBy(std::uint64_t id) const {
        Context result = *this;
        result.identity_ = mix(identity_, id);
        return result;
    }

    /// A copy for elements that build parts of themselves when they are laid out.
    Context forLater() const {
        Context result = *this;
        result.kept_ = nullptr;
        return result;
    }

    static std::uint64_t mix(std::uint64_t a, std::uint64_t b) {
        a = (a ^ (b + 0x9E3779B97F4A7C15u + (a << 6) + (a >> 2))) * 0xBF58476D1CE4E5B9u;
        return a ^ (a >> 31);
    }

private:
    friend class Composite;

    template <class T>
    static std::uint64_t typeTag() {
        return reinterpret_cast<std::uintptr_t>(typeid(T).name());
    }
    template <class T>
    State<T> stateAt(std::uint64_t key, T initial) {
        auto make = [&]() -> std::shared_ptr<void> {
            return std::make_shared<typename State<T>::Cell>(std::move(initial), invalidation());
        };
        return State<T>(std::static_pointer_cast<typename State<T>::Cell>(rememberAny(mix(key, typeTag<T>()), make)));
    }
    std::shared_ptr<void> rememberAny(std::uint64_t key, const std::function<std::shared_ptr<void>()>& make);

    ViewTree* tree_;
    Environment environment_;
    std::uint64_t identity_;
    /// The view whose body is running: its states redraw it.
    std::uint64_t owner_;
    std::vector<std::shared_ptr<void>>* kept_ = nullptr;
};

/// What a `View` holds: it makes the element that is laid out and drawn.
class Description : public std::enable_shared_from_this<Description> {
public:
    virtual ~Description() = default;
    virtual std::unique_ptr<Element> build(Context& context) const = 0;
    /// Groups put several elements into the container that builds them.
    virtual bool isGroup() const { return false; }
    virtual void buildInto(Context& context, std::vector<std::unique_ptr<Element>>& elements) const;
    /// Views of different kinds at the same place don't share state.
    virtual const void* kind() const { return typeid(*this).name(); }
};

/// The description of a struct with a body.
class BodyDescription : public Description {
public:
    virtual View body(Context& context) const = 0;
    std::unique_ptr<Element> build(Context& context) const final;
};

template <Viewable T>
View::View(T value) {
    struct Body final : BodyDescription {
        T value;
        explicit Body(T given) : value(std::move(given)) {}
        View body(Context& context) const override { return value.body(context); }
    };
    description_ = std::make_shared<const Body>(std::move(value));
}

template <ViewModifier M>
View View::modifier(M modifier) const {
    struct Modified {
        M modifier;
        View content;
        View body(Context& context) const { return modifier.body(content, context); }
    };
    return Modified{std::move(modifier), *this};
}

template <std::equality_comparable T, class Action>
View View::onChange(T value, Action action) const {
    return reaction(
        std::any(std::move(value)),
        [](const std::any& a, const std::any& b) { return std::any_cast<const T&>(a) == std::any_cast<const T&>(b); },
        [action](const std::any& before, const std::any& now) {
            if constexpr (std::is_invocable_v<Action, const T&, const T&>)
                action(std::any_cast<const T&>(before), std::any_cast<const T&>(now));
            else if constexpr (std::is_invocable_v<Action, const T&>)
                action(std::any_cast<const T&>(now));
            else
                action();
        });
}

template <std::equality_comparable T>
View View::animation(Animation animation, T value) const {
    return animationFor(animation, std::any(std::move(value)), [](const std::any& a, const std::any& b) {
        return std::any_cast<const T&>(a) == std::any_cast<const T&>(b);
    });
}

} // namespace mac

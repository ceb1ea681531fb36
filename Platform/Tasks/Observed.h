#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

namespace mac {

/// Tells those who show observed values that some of them changed.
class Observation {
public:
    /// Called after code that changed observed values, before the next task runs, for as long as the returned value
    /// lives. Changes that can wait are told of together, at most once a frame.
    [[nodiscard]] static std::shared_ptr<void> subscribe(std::function<void()> changed);
    static void noteChange(bool canWait = false);
    /// How many changes there were: whoever remembers it knows whether it has seen the latest.
    static std::uint64_t changeCount();

    Observation() = delete;
};

/// Whether two values can be compared. The standard's own test says yes for a vector of things that can't.
template <class T>
struct IsComparable : std::bool_constant<std::equality_comparable<T>> {};
template <class T>
    requires requires { typename T::value_type; } && (!std::same_as<T, typename T::value_type>)
struct IsComparable<T> : IsComparable<typename T::value_type> {};
template <class First, class Second>
struct IsComparable<std::pair<First, Second>>
    : std::bool_constant<IsComparable<std::remove_const_t<First>>::value && IsComparable<Second>::value> {};

/// How often one observed value changed, for the values that are worked out from it (see Derived.h).
class ChangeCounter {
public:
    ChangeCounter() = default;
    ChangeCounter(const ChangeCounter&) = delete;
    ~ChangeCounter() { noteChange(); }

    void noteChange() {
        if (count_) ++*count_;
    }
    void noteRead() const {
        if (reader) noteReader();
    }

private:
    friend class ObservedReads;
    void noteReader() const;

    /// The code that is working out a value.
    static inline thread_local constinit class ObservedReads* reader = nullptr;
    /// Made for the first reader.
    mutable std::shared_ptr<std::uint64_t> count_;
};

/// A value of a session that is shown somewhere. Writing an equal value changes nothing. Main thread only.
///
///     stage = Stage::scanning;                 // the views show it, and react to it, before the next task runs
///     stage.setSoon(Stage::running(3, 10));    // progress can wait for the next frame
///
/// Whoever writes decides each time. Readers always get the latest value.
template <class T>
class Observed {
public:
    Observed() = default;
    Observed(T value) : value_(std::move(value)) {}
    Observed(const Observed&) = delete;

    Observed& operator=(T value) {
        set(std::move(value), false);
        return *this;
    }
    Observed& operator=(const Observed& other) { return *this = T(other.get()); }
    void setSoon(T value) { set(std::move(value), true); }

    const T& get() const {
        changes_.noteRead();
        return value_;
    }
    operator const T&() const { return get(); }
    const T& operator*() const { return get(); }
    const T* operator->() const { return &get(); }

    /// Changes a large value in place. Always counts as a change.
    template <class F>
    void edit(F change) {
        change(value_);
        noteChange(false);
    }

private:
    void set(T value, bool canWait) {
        if constexpr (IsComparable<T>::value) {
            if (value_ == value) return;
        }
        value_ = std::move(value);
        noteChange(canWait);
    }
    void noteChange(bool canWait) {
        changes_.noteChange();
        Observation::noteChange(canWait);
    }

    T value_{};
    ChangeCounter changes_;
};

} // namespace mac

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
    /// Called at the end of each turn in which an observed value changed, for as long as the returned value lives.
    [[nodiscard]] static std::shared_ptr<void> subscribe(std::function<void()> changed);
    static void noteChange();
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
struct IsComparable<std::pair<First, Second>> :
    std::bool_constant<IsComparable<std::remove_const_t<First>>::value && IsComparable<Second>::value> {};

/// A value of a session that is shown somewhere. Writing an equal value changes nothing. Main thread only.
template <class T>
class Observed {
public:
    Observed() = default;
    Observed(T value) : value_(std::move(value)) {}
    Observed(const Observed&) = delete;

    Observed& operator=(T value) {
        if constexpr (IsComparable<T>::value) {
            if (value_ == value) return *this;
        }
        value_ = std::move(value);
        Observation::noteChange();
        return *this;
    }

    const T& get() const { return value_; }
    operator const T&() const { return value_; }
    const T& operator*() const { return value_; }
    const T* operator->() const { return &value_; }

    /// Changes a large value in place. Always counts as a change.
    template <class F>
    void edit(F change) {
        change(value_);
        Observation::noteChange();
    }

private:
    T value_{};
};

} // namespace mac

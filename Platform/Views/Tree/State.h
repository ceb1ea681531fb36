#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <utility>

#include <Tasks/Observed.h>

namespace mac {

/// A value that belongs to a view's place in the tree (`context.state(…)`) and lives as long as the view is there.
/// Copies speak of the same value, so closures capture them by value. Setting an equal value changes nothing; another
/// one redraws the view before the next task runs.
template <class T>
class State {
public:
    struct Cell {
        T value;
        std::function<void()> changed;
    };
    explicit State(std::shared_ptr<Cell> cell) : cell_(std::move(cell)) {}

    const T& get() const { return cell_->value; }
    operator const T&() const { return cell_->value; }
    const T& operator*() const { return cell_->value; }
    const T* operator->() const { return &cell_->value; }

    void set(T value) const {
        if constexpr (IsComparable<T>::value) {
            if (cell_->value == value) return;
        }
        cell_->value = std::move(value);
        if (cell_->changed) cell_->changed();
    }
    const State& operator=(T value) const {
        set(std::move(value));
        return *this;
    }

private:
    std::shared_ptr<Cell> cell_;
};

/// A value that a control shows and changes, wherever it is kept.
///
///     Toggle("Show hidden files", session.showsHidden)                       // an Observed<bool>
///     Toggle("Advanced", isAdvanced)                                         // a State<bool>
///     Toggle("Owned", {[&] { return owner == me; }, [&](bool on) { setOwner(on); }})
template <class T>
class Binding {
public:
    Binding(std::function<T()> read, std::function<void(T)> write) : read_(std::move(read)), write_(std::move(write)) {}
    Binding(State<T> state) :
        read_([state] { return state.get(); }), write_([state](T value) { state.set(std::move(value)); }) {}
    /// The observed value must outlive the view, as those of sessions do.
    Binding(Observed<T>& observed) :
        read_([&observed] { return observed.get(); }), write_([&observed](T value) { observed = std::move(value); }) {}

    static Binding constant(T value) {
        return {[value] { return value; }, [](T) {}};
    }

    T get() const { return read_(); }
    void set(T value) const { write_(std::move(value)); }

private:
    std::function<T()> read_;
    std::function<void(T)> write_;
};

} // namespace mac

#pragma once

#include <memory>
#include <utility>

namespace mac {

/// A value that flows down the tree. Any module can define one:
///
///     inline const EnvironmentKey<ModulePalette> modulePalette{ModulePalette::app};
///
/// A view reads it with `context[modulePalette]`; `.environment(modulePalette, value)` sets it for the views inside.
template <class T>
class EnvironmentKey {
public:
    explicit EnvironmentKey(T initial) : initial_(std::move(initial)) {}
    EnvironmentKey(const EnvironmentKey&) = delete;

    const T& initial() const { return initial_; }

private:
    T initial_;
};

/// The values in force at one place of the tree. Cheap to copy.
class Environment {
public:
    template <class T>
    const T& operator[](const EnvironmentKey<T>& key) const {
        for (auto* entry = first_.get(); entry; entry = entry->next.get())
            if (entry->key == &key) return *static_cast<const T*>(entry->value.get());
        return key.initial();
    }

    template <class T>
    Environment with(const EnvironmentKey<T>& key, T value) const {
        Environment result;
        result.first_ = std::make_shared<const Entry>(&key, std::make_shared<const T>(std::move(value)), first_);
        return result;
    }

private:
    struct Entry {
        const void* key;
        std::shared_ptr<const void> value;
        std::shared_ptr<const Entry> next;
    };
    std::shared_ptr<const Entry> first_;
};

} // namespace mac

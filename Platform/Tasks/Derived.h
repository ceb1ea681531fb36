#pragma once

#include "Observed.h"

#include <functional>
#include <optional>
#include <utility>
#include <vector>

namespace mac {

/// The observed values that some code read, and whether one of them has changed since.
class ObservedReads {
public:
    void record(const std::function<void()>& work);
    bool haveChanged() const;
    /// Counts them as read by the code around, too.
    void noteAgain() const;

private:
    friend class ChangeCounter;
    struct Read {
        std::shared_ptr<const std::uint64_t> count;
        std::uint64_t seen;
    };
    void add(const std::shared_ptr<const std::uint64_t>& count);

    std::vector<Read> reads_;
};

/// A value worked out from observed ones: when it is first asked for, and again only after one of them has changed,
/// however often a window redraws. It notices by itself which ones its function reads, other derived ones included; of
/// anything else that the function uses it learns nothing. Main thread only.
///
///     Observed<std::vector<File>> files;
///     Observed<std::string> searchText;
///     Derived<std::vector<File>> shown{[this] { return sorted(matching(*files, *searchText)); }};
template <class T>
class Derived {
public:
    explicit Derived(std::function<T()> work) : work_(std::move(work)) {}
    Derived(const Derived&) = delete;

    /// The reference holds until the value is asked for after a change.
    const T& get() const {
        if (!value_ || reads_.haveChanged()) reads_.record([&] { value_.emplace(work_()); });
        reads_.noteAgain();
        return *value_;
    }
    operator const T&() const { return get(); }
    const T& operator*() const { return get(); }
    const T* operator->() const { return &get(); }

private:
    std::function<T()> work_;
    mutable std::optional<T> value_;
    mutable ObservedReads reads_;
};

} // namespace mac

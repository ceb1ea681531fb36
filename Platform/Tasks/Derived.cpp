/*
 * Notes the counter of each observed value that is read while `record` works, with the number it
 * stood at, so that `haveChanged` only compares numbers.
 */
#include "Derived.h"

#include <algorithm>

namespace mac {

void ChangeCounter::noteReader() const {
    if (!count_) count_ = std::make_shared<std::uint64_t>(0);
    reader->add(count_);
}

void ObservedReads::record(const std::function<void()>& work) {
    struct Reading {
        ObservedReads* outer;
        // Kept so that a derived value read inside another hands the role of reader back, even
        // when its work throws.
        explicit Reading(ObservedReads* reads) : outer(std::exchange(ChangeCounter::reader, reads)) {}
        ~Reading() { ChangeCounter::reader = outer; }
    };
    reads_.clear();
    Reading reading(this);
    work();
}

bool ObservedReads::haveChanged() const {
    return std::ranges::any_of(reads_, [](auto& read) { return *read.count != read.seen; });
}

void ObservedReads::noteAgain() const {
    if (!ChangeCounter::reader) return;
    for (auto& read : reads_)
        ChangeCounter::reader->add(read.count);
}

void ObservedReads::add(const std::shared_ptr<const std::uint64_t>& count) {
    // Code that reads a value for each of its rows mostly reads the same one again.
    if (!reads_.empty() && reads_.back().count == count) return;
    // The first reading stays: seen at 4 and changed to 5 during the work, it counts as changed.
    if (std::ranges::none_of(reads_, [&](auto& read) { return read.count == count; }))
        reads_.push_back({count, *count});
}

} // namespace mac

#pragma once

#include <cstdint>
#include <ranges>
#include <unordered_map>

namespace norvale {

/// What removing a set of items really frees. The data of a hard-linked file goes with its last name, that of a clone
/// with the last clone, so shared data counts once and only when all its owners are in the set.
struct FreedSpace {
    struct DataKey {
        std::int32_t device = 0;
        bool isClone = false;
        std::uint64_t id = 0; ///< of the file, or of the family of clones

        bool operator==(const DataKey&) const = default;
    };

    struct SharedData {
        std::int64_t ownerCount = 0;
        std::int64_t bytes = 0;
        std::int64_t ownersHere = 0;

        bool operator==(const SharedData&) const = default;
    };

    struct KeyHash {
        std::size_t operator()(const DataKey& key) const;
    };

    std::int64_t privateBytes = 0;
    std::unordered_map<DataKey, SharedData, KeyHash> shared;

    std::int64_t bytes() const;
    void merge(const FreedSpace& other);
    /// Notes one more owner of shared data.
    void addOwner(const DataKey& key, std::int64_t ownerCount, std::int64_t sharedBytes);

    /// What removing all the items together frees.
    template <std::ranges::input_range Items>
    static std::int64_t combinedBytes(Items&& items) {
        FreedSpace all;
        for (const FreedSpace& item : items)
            all.merge(item);
        return all.bytes();
    }

    bool operator==(const FreedSpace&) const = default;
};

} // namespace norvale

/*
 * Gathers shared data by key and counts the owners met, so that bytes() can tell whether the set
 * holds them all.
 */
#include "FreedSpace.h"

#include <functional>

namespace norvale {

// The clone flag takes the lowest bit: id 5 gives 10 for a file and 11 for a clone.
std::size_t FreedSpace::KeyHash::operator()(const DataKey& key) const {
    return std::hash<std::uint64_t>()(key.id * 2 + key.isClone) ^ std::hash<std::int32_t>()(key.device);
}

std::int64_t FreedSpace::bytes() const {
    auto total = privateBytes;
    for (const auto& [key, data] : shared)
        if (data.ownersHere >= data.ownerCount) total += data.bytes;
    return total;
}

void FreedSpace::merge(const FreedSpace& other) {
    privateBytes += other.privateBytes;
    for (const auto& [key, data] : other.shared) {
        auto [present, isNew] = shared.try_emplace(key, data);
        // Size and owner count stay as they were; 1 and 2 owners here become 3.
        if (!isNew) present->second.ownersHere += data.ownersHere;
    }
}

void FreedSpace::addOwner(const DataKey& key, std::int64_t ownerCount, std::int64_t sharedBytes) {
    auto& data = shared.try_emplace(key, SharedData{.ownerCount = ownerCount, .bytes = sharedBytes}).first->second;
    ++data.ownersHere;
}

} // namespace norvale

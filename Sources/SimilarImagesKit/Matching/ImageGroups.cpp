/*
 * Builds groups in which every two photos are a pair of the wanted level, so a mere chain of
 * likenesses doesn't bring unlike photos together. The pairs are filtered and sorted, then joined
 * one by one, and each join merges two whole groups or does nothing. A merge is never undone, so
 * the order of the pairs shapes the result.
 */
#include "ImageMatcher.h"

#include <algorithm>
#include <tuple>

namespace norvale {
namespace {

using Numbers = std::vector<std::uint32_t>;

/// Groups that grow: each photo begins as one of its own.
class GrowingGroups {
public:
    explicit GrowingGroups(std::span<const ImagePair> pairs) {
        std::uint32_t count = 0;
        for (const ImagePair& pair : pairs) {
            keys_.push_back(key(pair.first, pair.second));
            count = std::max(count, pair.second + 1);
        }
        // areAllAlike searches the keys by halves, which needs them sorted before the first join.
        std::ranges::sort(keys_);
        for (std::uint32_t photo = 0; photo < count; ++photo) {
            members_.push_back({photo});
            groupOf_.push_back(photo);
        }
    }

    /// Puts the groups of two photos together if every two photos of them are alike.
    void join(const ImagePair& pair) {
        Numbers &one = members_[groupOf_[pair.first]], &other = members_[groupOf_[pair.second]];
        if (&one == &other || !areAllAlike(one, other)) return;
        for (const std::uint32_t photo : other)
            groupOf_[photo] = groupOf_[pair.first];
        one.insert(one.end(), other.begin(), other.end());
        // Emptied but not erased, as groupOf_ holds places in members_ that must stay valid.
        other.clear();
    }

    std::vector<Numbers> finish() {
        // Drops the emptied groups and the photos that stayed alone. The members are moved out, so
        // this must be the last call.
        std::erase_if(members_, [](const Numbers& group) { return group.size() < 2; });
        for (Numbers& group : members_)
            std::ranges::sort(group);
        return std::move(members_);
    }

private:
    static std::uint64_t key(std::uint32_t first, std::uint32_t second) {
        // The order of the two doesn't matter: 2 and 5 give 8589934597 either way.
        return std::uint64_t(std::min(first, second)) << 32 | std::max(first, second);
    }
    bool areAllAlike(const Numbers& one, const Numbers& other) const {
        return std::ranges::all_of(one, [&](auto first) {
            return std::ranges::all_of(
                other, [&](auto second) { return std::ranges::binary_search(keys_, key(first, second)); });
        });
    }

    std::vector<std::uint64_t> keys_;
    std::vector<Numbers> members_;
    Numbers groupOf_;
};

} // namespace

std::vector<Numbers> ImageMatcher::groups(std::span<const ImagePair> pairs, SimilarityLevel level) {
    std::vector<ImagePair> alike;
    std::ranges::copy_if(pairs, std::back_inserter(alike),
                         [&](const ImagePair& pair) { return pair.belongsTo(level); });
    std::ranges::sort(alike, {}, [](const ImagePair& pair) {
        return std::tuple(pair.distance, pair.first, pair.second); // the closest ones come together first
    });
    GrowingGroups groups(alike);
    // With the pairs 0-1 and 1-2 but not 0-2, photos 0 and 1 come together and 2 stays alone.
    for (const ImagePair& pair : alike)
        groups.join(pair);
    return groups.finish();
}

} // namespace norvale

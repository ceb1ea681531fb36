/*
 * Checks, without touching the disk, which copy a group keeps and how many bytes the others would
 * free. Copy is a short notation for a file; stream() turns several into files that share storage,
 * and group() gives each copy a stream of its own. The rules for choosing are listed as a table in
 * which each case names the reason that decides it.
 */
#include <DuplicatesKit/DuplicateGroup.h>

#include <gmock/gmock.h>

namespace norvale {
namespace {

using namespace testing;

struct Copy {
    std::string path;
    std::int64_t freed = 10;
    int added = 0; ///< day; 0 when nobody knows
    bool isLocked = false;
    std::int64_t names = 1;
};

// Needs at least one copy. The bytes belong to the stream as a whole, so only the first copy's
// number is used.
DuplicateStream stream(const std::vector<Copy>& copies) {
    DuplicateStream result{.freedBytes = copies.front().freed};
    for (const Copy& copy : copies) {
        DuplicateFile file;
        file.path = copy.path;
        file.linkCount = copy.names;
        if (copy.added > 0) file.addedDate = mac::Date(std::chrono::days(copy.added));
        if (copy.isLocked) file.lock = DuplicateLock{};
        result.files.push_back(file);
    }
    return result;
}

DuplicateGroup group(const std::vector<Copy>& copies) {
    std::vector<DuplicateStream> streams;
    for (const Copy& copy : copies)
        streams.push_back(stream({copy}));
    return DuplicateGroup(std::move(streams));
}

TEST(DuplicateGroup, KeepsTheBestCopy) {
    struct Case {
        const char* why;
        std::vector<Copy> copies;
        std::int64_t reclaimable;
        std::set<std::string> extras;
    };
    // The cases set the rules against each other. In "frees least", /b stays though /a was added
    // earlier, and the other two give 10 + 10 = 20. In "as people count", /é has two characters
    // and /ab three, while both take three bytes in UTF-8; counting bytes would make it a tie.
    for (const auto& [why, copies, reclaimable, extras] : std::vector<Case>{
             {"outside of Downloads", {{"/a/Downloads/x", 10, 1}, {"/b/x", 10, 2}}, 10, {"/a/Downloads/x"}},
             {"frees least", {{"/a", 10, 1}, {"/b", 0, 2}, {"/c", 10, 3}}, 20, {"/a", "/c"}},
             {"added first", {{"/a", 10, 2}, {"/b", 10, 1}, {"/c"}}, 20, {"/a", "/c"}},
             {"the shorter path, as people count", {{"/ab"}, {"/é"}}, 10, {"/ab"}},
             {"by path", {{"/a"}, {"/b"}}, 10, {"/b"}},
             {"locked", {{"/a"}, {"/b", 10, 0, true}, {"/c"}}, 20, {"/a", "/c"}},
             {"all locked", {{"/a", 10, 0, true}, {"/b", 10, 0, true}}, 0, {}},
             {"not part of a backup", {{"/a", 10, 1}, {"/b", 10, 2}, {"/backup", 0, 3, false, 2}}, 20, {"/b"}},
             {"nothing to free", {{"/a", 0}, {"/b", 0}}, 0, {}},
         }) {
        EXPECT_EQ(group(copies).reclaimableBytes, reclaimable) << why;
        EXPECT_EQ(group(copies).extraCopyPaths(), extras) << why;
    }
}

TEST(DuplicateGroup, ClonesFreeNothingUntilAllOfThemGo) {
    const DuplicateGroup copies({stream({{"/a"}, {"/c"}}), stream({{"/b"}})});
    const auto freed = [&](std::set<std::size_t> places) {
        // Asks by place in the group's list of files, so the caller can mark copies without
        // comparing paths.
        return copies.freedBytes([&](std::size_t place) { return places.contains(place); });
    };
    // One clone alone frees nothing, since the other still holds the storage. A second removal
    // frees 10 either way: it completes the clones or takes the copy with storage of its own.
    EXPECT_EQ(freed({0}), 0);
    EXPECT_EQ(freed({0, 1}), 10);
    EXPECT_EQ(freed({0, 2}), 10);

    EXPECT_EQ(copies.removing({"/b"}), std::nullopt) << "clones alone have nothing to free";
    // A clone and /b remain, in two streams, so there is still something to choose between.
    // Without both clones only /b is left, which is no group.
    EXPECT_EQ(copies.removing({"/a"})->files().size(), 2u);
    EXPECT_EQ(copies.removing({"/a", "/c"}), std::nullopt);
}

} // namespace
} // namespace norvale

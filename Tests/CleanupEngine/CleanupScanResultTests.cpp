/*
 * Checks how paths are matched to owners, how freed space is added up when items share data, and
 * how chosen items become deletion requests. All paths are plain text and no file is read, so the
 * made-up home folder needn't exist. The helpers build an owner table and items, while sizes come
 * from FreedSpace, which tells an item's private bytes from those it shares.
 */
#include <gtest/gtest.h>

#include <CleanupEngine/CleanupScanResult.h>

#include <unistd.h>

namespace norvale {
namespace {

const std::string home = "/Users/ann";

OwnerTable table(std::vector<OwnerEntry> entries) { return {std::move(entries), home}; }

// Turns a missing owner into an empty string, so that the cases can hold plain names.
std::string ownerName(const OwnerTable& owners, const std::string& path) {
    const OwnerEntry* owner = owners.owner(path);
    return owner ? owner->name : "";
}

TEST(OwnerTable, findsTheOwnerByPathThenByName) {
    // The name entry comes first and is in capitals, to show that a path match still wins and that
    // case doesn't matter. Of two entries for the same path the earlier one counts.
    const OwnerTable owners = table({
        {"COM.Example", "By name"},
        {"~/.tool", "Tool"},
        {"~/.tool/plug", "Plug-in"},
        {"~/.tool/plug", "Too late"},
        {"/private/tmp/x-{uid}", "Temporary"},
    });
    // The deepest path wins, so plug/a goes to the plug-in. Matches end at whole parts: .toolbox
    // isn't .tool, and com.examples isn't com.example, while com.example.App is. {uid} stands for
    // the current user's ID, so another user's folder has no owner.
    const struct {
        std::string path;
        const char* owner;
    } cases[] = {
        {home + "/.tool", "Tool"},
        {home + "/.tool/com.example", "Tool"},
        {home + "/.toolbox/a", ""},
        {home + "/.tool/plug/a", "Plug-in"},
        {"/private/tmp/x-" + std::to_string(getuid()) + "/a", "Temporary"},
        {"/private/tmp/x-99999/a", ""},
        {home + "/Library/Caches/com.example.App", "By name"},
        {home + "/Library/Caches/com.examples", ""},
    };
    for (const auto& [path, owner] : cases)
        EXPECT_EQ(ownerName(owners, path), owner) << path;
    EXPECT_EQ(OwnerTable().owner(home + "/.tool"), nullptr);
}

TEST(OwnerTable, knowsApplesNamesInAnyCase) {
    const OwnerTable owners({}, home, {"com.apple.*"});
    EXPECT_TRUE(owners.isApple(home + "/Library/Caches/COM.Apple.helpd"));
    EXPECT_FALSE(owners.isApple(home + "/Library/Caches/com.example.apple"));
}

CleanupItem item(const std::string& path, FreedSpace freed) {
    // Read before the move below, which may leave freed without its contents.
    const std::int64_t bytes = freed.bytes();
    return {.path = path, .root = home + "/Library/Caches", .freedSpace = std::move(freed), .freedBytes = bytes};
}

TEST(CleanupScanResult, countsSharedDataOnce) {
    // Each item has 10 bytes of its own and shares 1000 with the other. Together they free 10 + 10
    // + 1000 = 1020; either one alone frees 10.
    FreedSpace half{.privateBytes = 10};
    half.addOwner({.id = 7}, 2, 1000);
    CleanupGroup one{.items = {item("/a", half)}}, two{.items = {item("/b", half)}};
    const CleanupScanResult result{.categories = {{"junk", "Junk", {one, two}}}};
    EXPECT_EQ(result.categories[0].freedBytes(), 1020);
    EXPECT_EQ(result.freedBytesOfPaths({"/a/."}), 10);

    // The path is normalised to "/a" before it is compared. The emptied group stays, so indices of
    // groups still hold, and "/b" goes on counting just its own 10 bytes.
    const CleanupScanResult rest = result.removing({"/x/../a/"});
    ASSERT_EQ(rest.categories[0].groups.size(), 2u);
    EXPECT_TRUE(rest.categories[0].groups[0].items.empty());
    EXPECT_EQ(rest.freedBytes(), 10);
}

TEST(CleanupGroup, asksForTheRemovalOfChosenItems) {
    CleanupGroup group{.rule = {.deleteMode = CleanupRule::DeleteMode::remove, .apps = {"com.Example.App"}},
                       .items = {item(home + "/.tool/a", {.privateBytes = 5}), item(home + "/.tool/b", {})}};
    group.items[1].isRootItem = true;
    const OwnerTable owners =
        table({{.match = "~/.tool", .name = "Tool", .app = "com.example.app", .usedBy = {{"com.example.other"}}}});

    const auto all = group.deletionRequests(std::nullopt, owners);
    ASSERT_EQ(all.size(), 2u);
    // The rule and the owner table name the same app in different case; it appears once, in the
    // rule's spelling, followed by the app from usedBy.
    const DeletionRequest expected{.url = home + "/.tool/a",
                                   .root = home + "/Library/Caches",
                                   .mode = DeletionMode::remove,
                                   .ownerBundleIDs = {"com.Example.App", "com.example.other"},
                                   .expectedBytes = 5};
    EXPECT_EQ(all[0], expected);
    // For a root item the folder itself stays and just its contents go.
    EXPECT_TRUE(all[1].contentsOnly);
    // No set means all items, while an empty set means none, so the two must not be mixed up.
    EXPECT_EQ(group.deletionRequests(std::set{home + "/.tool/b"}, owners).size(), 1u);
    EXPECT_TRUE(group.deletionRequests(std::set<std::string>(), owners).empty());
}

} // namespace
} // namespace norvale

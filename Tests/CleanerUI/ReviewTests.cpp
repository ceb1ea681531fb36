/*
 * Checks the model behind the review of cleanup findings: grouping items by app, sorting names,
 * applying presets, carrying a selection over a removal and building the export table. The fixture
 * installs one app in a test home, group() turns paths and sizes into a cleanup group, and
 * findings() joins the groups with an owner table and a resolver. Items are addressed by index
 * across the groups in the order given, and an ItemSelection uses the same indices, so it fits
 * just the findings it was sized for.
 */
#include <CleanerUI/ReviewExport.h>
#include <CleanerUI/ReviewOwner.h>
#include <CleanerUI/SelectionPreset.h>

#include <Support/TestHome.h>
#include <gmock/gmock.h>

using namespace norvale;
using namespace testing;

namespace {

/// Findings made by hand, in a home with one installed app.
struct ReviewTest : Test {
    TestHome home;

    ReviewTest() {
        home.write("Applications/Sketchbook.app/Contents/Info.plist",
                   "<plist><dict><key>CFBundleIdentifier</key><string>com.example.Sketch</string></dict></plist>");
    }
    // Uses one size for private and freed bytes so that sums agree. For a path without a slash,
    // such as "a", rfind gives npos, adding 1 wraps to 0 and the whole path becomes the name.
    CleanupGroup group(const std::string& rule, const std::vector<std::pair<std::string, std::int64_t>>& items,
                       CleanupRule::Risk risk = CleanupRule::Risk::safe) {
        CleanupGroup group{.rule = {.id = rule, .title = "Rule " + rule, .risk = risk, .selected = true}};
        for (const auto& [path, bytes] : items)
            group.items.push_back({.path = home / path,
                                   .name = path.substr(path.rfind('/') + 1),
                                   .freedSpace = {.privateBytes = bytes},
                                   .freedBytes = bytes});
        return group;
    }
    // Puts the groups into one category, which is why the tests read categories()[0]. The owner
    // entries cover a path whose app isn't installed, a path whose own app is gone but which the
    // installed app uses, and a bare name.
    CleanupFindings findings(std::vector<CleanupGroup> groups) {
        const OwnerTable table({{.match = "~/.forge", .name = "Forge", .app = "com.example.forge"},
                                {.match = "~/.sketch",
                                 .name = "Sketch",
                                 .app = "com.example.old-sketch",
                                 .usedBy = std::vector<std::string>{"com.example.sketch"}},
                                {.match = "sketch-cli", .name = "Old name", .app = "com.example.sketch"}},
                               home.path(), {"com.apple.*"});
        CleanupScanResult result{.categories = {{"junk", "Junk", std::move(groups)}}, .ownerTable = table};
        return {std::move(result), std::make_shared<OwnerResolver>(table)};
    }
};

} // namespace

TEST_F(ReviewTest, GroupsItemsByTheAppTheyBelongTo) {
    CleanupGroup locked = group("trash", {}, CleanupRule::Risk::caution);
    locked.status = {GroupStatus::Kind::needsFullDiskAccess};
    CleanupGroup unreadable = group("broken", {});
    unreadable.status = {GroupStatus::Kind::unreadable, 13};
    const CleanupFindings found = findings({
        locked,
        unreadable,
        group("caches", {{"Library/Caches/com.example.Sketch.helper", 8},
                         {"Library/Caches/.com.example.Sketch.ab12", 2},
                         {"Library/Caches/sketch-cli", 20},
                         {"Library/Caches/unknown", 900},
                         {"Library/Caches/com.apple.maps", 40}}),
        group("tools", {{".forge/cache", 50}, {"Library/Logs/Sketchbook", 4}, {".sketch/log", 1}}),
    });
    const auto& sections = found.categories()[0].sections;
    const auto owners = reviewOwners(found, sections);

    const auto line = [](const ReviewOwner& owner) {
        return owner.name + " " + std::to_string(owner.freedBytes) + (owner.isNotInstalled ? " gone" : "") +
               (owner.isLocked() ? " locked" : "");
    };
    std::vector<std::string> lines;
    std::ranges::transform(owners, std::back_inserter(lines), line);
    // Sketchbook adds up 8 + 2 + 20 from the caches and 4 + 1 from the tools. Other comes after it
    // in spite of its 900 bytes, the locked group stands last under its rule's title, and the
    // unreadable group gets no line.
    EXPECT_THAT(lines, ElementsAre("Forge 50 gone", "macOS 40", "Sketchbook 35", "Other 900", "Rule trash 0 locked"));
    EXPECT_EQ(owners[2].sections.size(), 2u);
    EXPECT_EQ(owners[2].icon, home / "Applications/Sketchbook.app");
}

TEST_F(ReviewTest, SortsNamesAsTheFinderDoes) {
    const CleanupFindings found = findings({group("caches", {{"x/item10", 3}, {"x/Item9", 1}, {"x/item1", 2}})});
    // The result holds indices, not names: 2 is item1, 1 is Item9 and 0 is item10, so case is
    // ignored and 9 comes before 10.
    EXPECT_THAT(*found.sortedByName(found.allItems()), ElementsAre(2, 1, 0));

    std::vector<ReviewOwner> owners(4);
    owners[0].name = "app10", owners[1].name = "app9", owners[2].name = "Aardvark", owners[3].name = "A";
    owners[2].isOther = true;
    const auto sorted = sortedByName(owners);
    // "A" would come first if it were sorted with the apps, so what follows the isOther entry
    // stays behind too.
    EXPECT_EQ(sorted[0].name, "app9");
    EXPECT_EQ(sorted[2].name, "Aardvark") << "what is no app keeps its place at the end";
}

TEST_F(ReviewTest, PresetsFollowTheRulesAdvice) {
    const CleanupFindings found = findings({
        group("safe", {{"a", 1}, {"b", 1}}),
        group("caution", {{"c", 1}}, CleanupRule::Risk::caution),
        group("critical", {{"d", 1}}, CleanupRule::Risk::critical),
    });
    const auto& sections = found.categories()[0].sections;
    ItemSelection selection(4);
    apply(SelectionPreset::safe, sections, selection);
    // The safe group holds two items, so a count of three shows that this preset takes in a
    // riskier group as well.
    EXPECT_EQ(selection.count(), 3u);
    EXPECT_TRUE(matches(SelectionPreset::safe, sections, selection));
    EXPECT_FALSE(matches(SelectionPreset::all, sections, selection));
    selection.set(0, false);
    EXPECT_FALSE(matches(SelectionPreset::safe, sections, selection));
    apply(SelectionPreset::all, sections, selection);
    EXPECT_EQ(selection.stateOf(found.allItems()), SelectionState::all);
}

TEST_F(ReviewTest, KeepsTheSelectionOfWhatWasNotRemoved) {
    const CleanupFindings before = findings({group("caches", {{"a", 1}, {"b", 2}, {"c", 4}})});
    ItemSelection selection(3);
    selection.set(2, true);
    selection.set(0, true);
    // Removing "a" moves "c" from index 2 to index 1, so the old selection has to be matched up
    // through the findings it was made for.
    const CleanupFindings after = before.removing({home / "a"});
    const ItemSelection kept = after.keptSelection(before, selection);
    EXPECT_THAT(after.paths(kept), ElementsAre(home / "c"));
    EXPECT_EQ(after.freedBytes(after.allItems(), kept), 4);
}

TEST_F(ReviewTest, ExportsEveryItem) {
    const CleanupFindings found = findings({group("caches", {{"Library/Caches/unknown", 1000}})});
    const ExportTable table = reviewTable(found, ItemSelection(1), mac::dateFromUnix(std::int64_t{0}));
    ASSERT_EQ(table.columns.size(), 10u);
    EXPECT_THAT(table.rows, ElementsAre(ElementsAre("Junk", "Rule caches", "Other", "safe", "unknown",
                                                    home / "Library/Caches/unknown", "1 kB", "1000", "0", "No")));
}

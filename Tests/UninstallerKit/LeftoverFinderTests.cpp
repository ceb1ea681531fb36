/*
 * Feeds made-up Library listings to LeftoverFinder and checks which files it groups as leftovers
 * and which it passes over. The shared find function supplies the same surroundings to most tests:
 * one claimed path, two installed apps, this program's own identifier and a lookup that knows one
 * app elsewhere. The finder mostly judges by names in the listings, but whether a job's program
 * exists is a question to the real disk. The last test reads a real folder, because it needs
 * dates.
 */
#include "SampleProfiles.h"

#include <UninstallerKit/LeftoverFinder.h>

#include <Support/TempFolder.h>

#include <chrono>
#include <gmock/gmock.h>

namespace norvale {
namespace {

using testing::ElementsAre;

const std::string preferences = "/Users/ann/Library/Preferences";
const std::vector<InstalledIdentity> installed = {
    {"Photo Editor", {"com.example.photoeditor", "com.example.photoeditor.app"}},
    {"Longhand", {"com.quillmere.Longhand"}}};

std::vector<LeftoverGroup> find(const SampleLibrary& library) {
    return LeftoverFinder::find(library.snapshot, {preferences + "/net.claimed.tool.plist"}, installed,
                                {"org.norvale.App"},
                                [](const std::string& identifier) { return identifier == "com.elsewhere.App"; });
}

TEST(LeftoverFinder, GroupsFilesOfAppsThatAreGone) {
    SampleLibrary library;
    // The first three names belong together: case is ignored, and the helper part and the
    // hexadecimal ending don't make groups of their own. The container joins them once its team
    // prefix and "group." are set aside, which makes 4.
    library.add(preferences, {"com.gone.tool.plist", "Com.Gone.Tool.helper.plist", "com.gone.tool.5F3A9C1D2B.plist",
                              "com.gone.tool10.plist", "com.gone.tool9.plist"});
    library.add("/Users/ann/Library/Group Containers", {"ABCDE12345.group.com.gone.tool"});
    // These two look like leftovers by name, but in these folders they give no group.
    library.add("/Library/QuickLook", {"com.gone.plugin.x"});
    library.add("/var/db/receipts", {"com.gone.receipt.plist"});

    const auto groups = find(library);
    std::vector<std::pair<std::string, std::size_t>> found;
    for (const LeftoverGroup& group : groups)
        found.emplace_back(group.id, group.items.size());
    // Digits are compared as numbers, so tool9 comes before tool10.
    EXPECT_THAT(found, ElementsAre(std::pair("Com.Gone.Tool", 4), std::pair("com.gone.tool9", 1),
                                   std::pair("com.gone.tool10", 1)));
    // The container was added after the preferences but comes first, so the order of adding
    // doesn't decide.
    EXPECT_EQ(groups[0].items[0].path(), "/Users/ann/Library/Group Containers/ABCDE12345.group.com.gone.tool");
    EXPECT_EQ(groups[0].items[0].reason, "leftover of com.gone.tool");
}

TEST(LeftoverFinder, PassesOverWhatMayStillBelongToSomebody) {
    for (const std::string name :
         {"net.claimed.tool.plist", // an app's
          "com.example.photoeditor.x.plist", "com.example.photoeditor.plist",
          "com.elsewhere.App.helper.plist",                                             // its parts
          "org.norvale.App.plist", "org.norvale.App.helper.plist",                      // this program's
          "com.apple.Safari.plist", "group.com.apple.notes", "org.x.com.apple.y.plist", // the system's
          "is.workflow.my.app.plist", "org.cups.printers.plist", "org.freedesktop.dbus.plist", "com.example.plist",
          "Gone Tool", "com..gone.tool", "1com.gone.tool", "com.gone.tööl", "com.gone.tool\xFF"}) {
        // A new library for each name, so that one name can't hide or cause the result of another.
        // The last ones aren't well-formed identifiers: a space, an empty part, a digit in front,
        // a letter outside ASCII and a broken byte.
        SampleLibrary library;
        library.add(preferences, {name});
        EXPECT_TRUE(find(library).empty()) << name;
    }
}

TEST(LeftoverFinder, LeavesTheServicesOfCommandLineTools) {
    SampleLibrary library;
    library.add("/Users/ann/Library/LaunchAgents", {"org.packages.redis.plist", "org.packages.gone.plist"});
    // Refers into the listings, so no listing should be added while it is in use.
    auto& jobs = library.snapshot.listings.at(0).launchd;
    // A folder serves as the program because it exists on the machine running the test. A job
    // whose program exists is kept, and one whose program is missing is a leftover.
    jobs["org.packages.redis.plist"].program = "/usr/local/bin"; // is everywhere
    jobs["org.packages.gone.plist"].program = "/usr/local/bin/gone";
    const auto groups = find(library);
    ASSERT_EQ(groups.size(), 1u);
    EXPECT_EQ(groups[0].id, "org.packages.gone");
}

TEST(LeftoverFinder, LeavesTheFilesOfPluginsThatComeWithoutAnApp) {
    // Audio components and screen savers are installed on their own, so a plug-in there speaks for
    // its vendor's files: com.Vendor.reverb keeps com.vendor.licence, whatever the case. A Quick
    // Look generator doesn't.
    for (const auto& [folder, isNeeded] :
         {std::pair("/Library/Audio/Plug-Ins/Components", true), std::pair("/Users/ann/Library/Screen Savers", true),
          std::pair("/Library/QuickLook", false)}) {
        SampleLibrary library;
        library.add(folder, {"Reverb"}).bundleIdentifiers["Reverb"] = "com.Vendor.reverb";
        library.add(preferences, {"com.vendor.licence.plist"});
        EXPECT_EQ(find(library).empty(), isNeeded) << folder;
    }
}

TEST(LeftoverFinder, HintsAtTheAppThatMayKnowMore) {
    // The first shares "com.quillmere" with an installed identifier, and the second ends in the
    // name of Photo Editor without its space. The last resembles nothing and gets no hint.
    const std::pair<std::string, std::optional<std::string>> cases[] = {
        {"com.quillmere.Notebook", "Same developer as Longhand"},
        {"net.vendor.photoeditor", "Shares “photoeditor” with Photo Editor"},
        {"com.firebase.crash.x", "Written by an analytics library inside an app"},
        {"org.data.helper", std::nullopt},
    };
    for (const auto& [identifier, hint] : cases) {
        SampleLibrary library;
        library.add(preferences, {identifier + ".plist"});
        const auto groups = find(library);
        ASSERT_EQ(groups.size(), 1) << identifier;
        EXPECT_EQ(groups[0].relatedApp, hint) << identifier;
    }
}

TEST(LeftoverFinder, KnowsWhatChangedLately) {
    using namespace std::chrono_literals;
    TempFolder home;
    home.write("Library/Preferences/com.gone.tool.plist", "");
    home.write("Library/Preferences/com.gone.tool.helper.plist", "");
    const auto now = mac::now();
    // One file is made 100 days old while the other stays new. The group must go by its latest
    // change, or it wouldn't be recent at all.
    std::filesystem::last_write_time(home / "Library/Preferences/com.gone.tool.plist",
                                     std::filesystem::file_time_type::clock::now() - 24h * 100);
    const auto snapshot = LibrarySnapshot::read(RelatedLocations::all(home.path(), home / "root"));
    const auto groups = LeftoverFinder::find(snapshot, {}, {}, {}, [](const std::string&) { return false; });
    ASSERT_EQ(groups.size(), 1);
    EXPECT_TRUE(groups[0].isRecent(now + 24h * 29));
    // The files were written before now was read, so a minute beyond 30 days is surely past the
    // limit.
    EXPECT_FALSE(groups[0].isRecent(now + 24h * 30 + 1min));
    // A group without items has no date and isn't recent.
    EXPECT_FALSE(LeftoverGroup().isRecent(now));
}

} // namespace
} // namespace norvale

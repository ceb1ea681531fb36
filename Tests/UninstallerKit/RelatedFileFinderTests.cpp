/*
 * Checks which app each entry of the Library folders is given to, for what reason, and with whom
 * it is shared. Most tests fill a SampleLibrary by hand, make profiles with sampleProfile() and
 * pass both to RelatedFileFinder::find(), along with a lookup that says where apps with an
 * identifier are installed. ownersOf() turns the result into a map from entry to owners, so that
 * one comparison also shows which entries nobody gets. Tests of sharing, order and companions look
 * at the items themselves.
 */
#include "SampleProfiles.h"

#include <UninstallerKit/RelatedFileFinder.h>

#include <Files/Path.h>
#include <SafeDelete/PathRules.h>

#include <Support/TempFolder.h>
#include <gmock/gmock.h>
#include <map>

namespace norvale {
namespace {

using testing::ElementsAre;

// SampleLibrary::add() looks a folder up by its exact text among the known locations, so what is
// appended to these must give such a path, without a slash at the end.
const std::string user = "/Users/ann/Library/", preferences = user + "Preferences";

/// Whose each entry is: "Mail: bundle ID com.example.mail"; apps that share one are joined with ", ".
using Owners = std::map<std::string, std::string>;

// Owners are joined in the order of the profiles, not of the result. Only the last part of the
// path is the key, so entries of one name in two folders would run together; the tests that use
// this give their entries different names.
Owners ownersOf(const std::vector<AppProfile>& profiles, const SampleLibrary& library, const AppLookup& lookup) {
    const RelatedFiles files = RelatedFileFinder::find(profiles, library.snapshot, lookup);
    Owners owners;
    for (const AppProfile& profile : profiles) {
        const auto items = files.find(profile.app.path());
        // An app for which nothing was found has no key in the result.
        if (items == files.end()) continue;
        for (const RelatedItem& item : items->second) {
            std::string& owner = owners[mac::lastComponent(item.url)];
            owner += (owner.empty() ? "" : ", ") + profile.app.name + ": " + item.reason;
            if (item.confidence == MatchConfidence::name) owner += " (by name)";
        }
    }
    return owners;
}

// For tests in which no identifier belongs to an app installed elsewhere.
Owners ownersOf(const std::vector<AppProfile>& profiles, const SampleLibrary& library) {
    return ownersOf(profiles, library, [](const std::string&) { return std::vector<std::string>(); });
}

TEST(RelatedFileFinder, TellsWhoseFileItIsByItsName) {
    auto editor = sampleProfile("Photo Editor", {"com.example.editor", "com.example.editor.helper", "example.tool"});
    auto viewer = sampleProfile("Viewer", {"com.example.editor.helper.viewer"});
    viewer.appGroups = {"ABCDE12345.shared"};
    SampleLibrary library;
    // An identifier matches regardless of case and may go on after a dot, but not in the middle of
    // a word, so "com.example.editors" is nobody's. The longest identifier wins, which gives
    // "com.example.editor.helper.viewer" to Viewer. The two-part "example.tool" matches only as a
    // whole, so "example.tool.x" is left alone, and in this folder the plain name "Photo Editor"
    // isn't enough.
    library.add(preferences, {"com.example.editor.plist", "COM.Example.Editor.Other.plist", "com.example.editors.plist",
                              "com.example.editor.helper.viewer.plist", "example.tool.plist", "example.tool.x.plist",
                              "Photo Editor.plist"});
    // Here the name counts, and a hyphen does for the space. A number after it or "com.apple."
    // before it makes it another name.
    library.add(user + "Application Support", {"Photo-Editor", "Photo Editor 2", "com.apple.Photo Editor", "Data"});
    // An app group has to match as a whole, unlike a long bundle identifier.
    library.add(user + "Group Containers", {"ABCDE12345.shared", "ABCDE12345.shared.x"});
    // The name must end where "_" or "-" begins: "Viewers-2025.ips" goes on with an "s" and so
    // isn't a report of Viewer.
    library.add(user + "Logs/DiagnosticReports", {"Photo Editor_2025.ips", "Viewer-2025.ips", "Viewers-2025.ips"});

    // The maps are compared as a whole, so an entry that was added above but isn't listed here
    // must have no owner.
    EXPECT_EQ(ownersOf({editor, viewer}, library),
              (Owners{{"com.example.editor.plist", "Photo Editor: bundle ID com.example.editor"},
                      {"COM.Example.Editor.Other.plist", "Photo Editor: bundle ID com.example.editor"},
                      {"com.example.editor.helper.viewer.plist", "Viewer: bundle ID com.example.editor.helper.viewer"},
                      {"example.tool.plist", "Photo Editor: bundle ID example.tool"},
                      {"Photo-Editor", "Photo Editor: name (by name)"},
                      {"ABCDE12345.shared", "Viewer: app group ABCDE12345.shared"},
                      {"Photo Editor_2025.ips", "Photo Editor: crash report of Photo Editor"},
                      {"Viewer-2025.ips", "Viewer: crash report of Viewer"}}));
}

TEST(RelatedFileFinder, ReadsWhoseJobsPluginsAndReceiptsAre) {
    auto gate = sampleProfile("Gate", {"com.example.gate"}), other = sampleProfile("Other", {"com.example.other"});
    SampleLibrary library;
    // The reference points into a vector of listings, which the next add() of a new folder may
    // move. It is therefore filled in completely before that call; the same goes for the plugins
    // and receipts below.
    auto& jobs = library.add("/Library/LaunchDaemons", {"a.plist", "com.example.other.b.plist",
                                                        "com.example.gate.c.plist", "d.plist", "e.plist"});
    // The place of the program outweighs the associated identifier: this job names Other but runs
    // from within Gate.app.
    jobs.launchd["a.plist"] = {"/Applications/Gate.app/Contents/MacOS/Gate", {"com.example.other"}};
    // The shell lies in no app, so the associated identifier decides, against the file's own name
    // and regardless of case. The reason shows the identifier as the profile spells it.
    jobs.launchd["com.example.other.b.plist"] = {"/bin/sh", {"COM.example.Gate"}};
    // With nothing known of its program, the job falls back on its file name.
    jobs.launchd["com.example.gate.c.plist"] = {};
    // The program lies in a folder that is Gate's only by name, so the job is no surer than that
    // folder and is marked "by name" too. It depends on the entry "Gate" added below.
    jobs.launchd["d.plist"] = {"/Users/ann/Library/Application Support/Gate/run", {}};
    // "Gate.app2" begins with the path of Gate.app without lying in it, so this job has no owner.
    jobs.launchd["e.plist"] = {"/Applications/Gate.app2/run", {}};
    library.add(user + "Application Support", {"Gate"});
    auto& plugins =
        library.add("/Library/QuickLook", {"Other.qlgenerator", "Preview.qlgenerator", "Apple.qlgenerator"});
    // A plugin's own identifier tells whose it is, whatever its file is called.
    // "Other.qlgenerator" has none here and is found by its name.
    plugins.bundleIdentifiers = {{"Preview.qlgenerator", "com.example.gate.preview"},
                                 {"Apple.qlgenerator", "com.apple.x"}};
    auto& receipts = library.add("/var/db/receipts", {"org.pkg.a.plist", "org.pkg.a.bom", "org.pkg.b.plist"});
    // Receipts give paths without the first slash, and perhaps with one at the end:
    // "Applications/Gate.app/" still means "/Applications/Gate.app". A package installed to
    // "Applications" as a whole belongs to no single app.
    receipts.installPaths = {{"org.pkg.a.plist", "Applications/Gate.app/"}, {"org.pkg.b.plist", "Applications"}};

    EXPECT_EQ(ownersOf({gate, other}, library),
              (Owners{{"a.plist", "Gate: launchd program inside app"},
                      {"com.example.other.b.plist", "Gate: launchd associated com.example.gate"},
                      {"com.example.gate.c.plist", "Gate: bundle ID com.example.gate"},
                      {"d.plist", "Gate: launchd program inside Gate (by name)"},
                      {"Gate", "Gate: name (by name)"},
                      {"Other.qlgenerator", "Other: name (by name)"},
                      {"Preview.qlgenerator", "Gate: plugin com.example.gate.preview"},
                      {"org.pkg.a.plist", "Gate: installed by package"}}));
    const auto files = RelatedFileFinder::find({gate}, library.snapshot, [](auto&) { return PathList(); });
    // The ".bom" is no item of its own but goes along with the ".plist" of the same name. The
    // receipt is taken with back() because it is sorted to the end.
    EXPECT_THAT(files.at("/Applications/Gate.app").back().companions, ElementsAre("/var/db/receipts/org.pkg.a.bom"));
}

TEST(RelatedFileFinder, TwoCopiesOfAnAppShareItsFiles) {
    auto copy = sampleProfile("Mail copy", {"com.example.mail"});
    SampleLibrary library;
    library.add(preferences, {"com.example.mail.plist"});
    auto& jobs = library.add(user + "LaunchAgents", {"job.plist"});
    // The job's name says nothing, but its program lies in a cache folder that both copies own, so
    // the job is shared as well. The folder itself is added below.
    jobs.launchd["job.plist"] = {"/Users/ann/Library/Caches/com.example.mail/run", {}};
    library.add(user + "Caches", {"com.example.mail"});

    const auto files = RelatedFileFinder::find({sampleProfile("Mail", {"com.example.mail"}), copy}, library.snapshot,
                                               [](auto&) { return PathList(); });
    // Three items are the preferences, the job and the cache folder. The count also keeps the loop
    // from passing on an empty list.
    ASSERT_EQ(files.at(copy.app.path()).size(), 3);
    for (const RelatedItem& item : files.at(copy.app.path())) {
        EXPECT_THAT(item.sharedWith, ElementsAre("Mail")) << item.url;
        EXPECT_THAT(item.sharedWithAppPaths, ElementsAre("/Applications/Mail.app")) << item.url;
    }
}

/// They hold contacts, or the backups of a phone.
TEST(RelatedFileFinder, SparesWhatMacOSKeepsUnderTheNameOfAnApp) {
    SampleLibrary library;
    // "AddressBook" and "MobileSync" are spared although apps with these names are among the
    // profiles. "Address Book" with a space is another folder and is found. "com.example.sync"
    // shows that the app called MobileSync still gets what its identifier proves.
    library.add(user + "Application Support", {"Address Book", "AddressBook", "MobileSync", "com.example.sync"});
    library.add(user + "Logs", {"DiscRecording.log"});
    library.add("/Library/Internet Plug-Ins", {"Default Browser.plugin"});
    // Without identifiers, these apps can be matched by name alone.
    EXPECT_EQ(ownersOf({sampleProfile("Address Book", {}), sampleProfile("MobileSync", {"com.example.sync"}),
                        sampleProfile("Disc Recording", {}), sampleProfile("Default Browser", {})},
                       library),
              (Owners{{"Address Book", "Address Book: name (by name)"},
                      {"com.example.sync", "MobileSync: bundle ID com.example.sync"}}));
}

/// "Application Support/Vendorium" may be the app Vendorium's folder, or that of all apps of a developer.
TEST(RelatedFileFinder, AFolderFoundByNameIsSharedWithTheAppsInIt) {
    const auto vendorium = sampleProfile("Vendorium", {"com.vendorium.app"});
    const auto paintbox = sampleProfile("Paintbox", {"com.vendorium.paintbox"});
    // Each case is one file written below Application Support. A folder inside Vendorium's counts
    // as Paintbox's if it bears its name, even as "Paint Box", or its identifier.
    const struct {
        const char* file;
        bool isShared;
    } cases[] = {{"Vendorium/Drawings/a", false},
                 {"Vendorium/Paintbox", false}, // no folder
                 {"Vendorium/Paint Box/a", true},
                 {"Vendorium/com.vendorium.paintbox/a", true},
                 {"com.vendorium.app/Paintbox/a", false}}; // its identifier says whose it is
    for (const auto& [file, isShared] : cases) {
        // What decides lies inside the found folder, so these cases need a real one on disk
        // instead of a SampleLibrary. A new one each time keeps the cases apart.
        TempFolder home;
        home.write(std::string("Library/Application Support/") + file, "");
        // Both paths lie in the temporary folder.
        const auto snapshot = LibrarySnapshot::read(RelatedLocations::all(home.path(), home / "root"));
        const auto files = RelatedFileFinder::find({vendorium, paintbox}, snapshot, [](auto&) { return PathList(); });
        const RelatedItem& folder = files.at(vendorium.app.path()).at(0);
        EXPECT_EQ(folder.sharedWith, isShared ? PathList{"Paintbox"} : PathList()) << file;
        EXPECT_EQ(folder.sharedWithAppPaths, isShared ? PathList{paintbox.app.path()} : PathList()) << file;
    }
}

/// "Longhand 5" may go on with the folder "Longhand".
TEST(RelatedFileFinder, AFolderFoundByNameIsSharedWithTheNextVersion) {
    // A version number after the name makes a next version; a word such as "Pro" doesn't.
    // "Longhand 5.1 copy" doesn't end in its number, so it is the alternate name "Longhand 5.1"
    // that ties it to Longhand.
    const auto longhand = sampleProfile("Longhand", {"com.example.longhand"});
    const struct {
        const char *name, *alternateName;
        bool isShared;
    } cases[] = {{"Longhand 5", "", true},
                 {"Longhand 5.1 copy", "Longhand 5.1", true},
                 {"Longhand Pro", "", false},
                 {"Shorthand 5", "", false}};
    for (const auto& [name, alternateName, isShared] : cases) {
        auto other = sampleProfile(name, {"com.example.other"});
        other.app.alternateNames = {alternateName};
        // Each app is tried with two entries found by name and one found by identifier; the last
        // is never shared. The first tuple is spelled out because the type of the list is deduced
        // from it, which lets the others be plain braces.
        for (const auto& [folder, entry, isByName] : {std::tuple("Application Support", "Longhand", true),
                                                      {"PreferencePanes", "Longhand.prefPane", true},
                                                      {"Application Support", "com.example.longhand", false}}) {
            SampleLibrary library;
            library.add(user + folder, {entry});
            const auto files =
                RelatedFileFinder::find({longhand, other}, library.snapshot, [](auto&) { return PathList(); });
            // The newer app is only named as a sharer under Longhand's item and has no list of its
            // own.
            EXPECT_EQ(files.size(), 1) << "it isn't offered to the other one";
            EXPECT_EQ(files.at(longhand.app.path()).at(0).sharedWith,
                      isShared && isByName ? PathList{name} : PathList())
                << entry << " beside " << name;
        }
    }
}

/// The files of an app in Downloads aren't taken by one whose identifier is the beginning of its own.
TEST(RelatedFileFinder, SparesFilesOfAppsElsewhere) {
    SampleLibrary library;
    library.add(preferences,
                {"com.example.web.beta.plist", "com.example.web.helper.plist", "com.example.web.old.plist"});
    // Answers where the apps with an identifier are, as paths; an empty list means that there is
    // none.
    const AppLookup lookup = [](const std::string& identifier) -> std::vector<std::string> {
        // This app is outside the given profiles, so the beta's file isn't offered with Web,
        // though "com.example.web" is the beginning of its identifier.
        if (identifier == "com.example.web.beta") return {"/Users/ann/Downloads/Web Beta.app"};
        const std::string web = "/Applications/Web.app", copy = "/Volumes/Web/Web.app",
                          helper = "/Contents/A/Helper.app";
        if (identifier == "com.example.web") return {web, copy};
        // The helper has an identifier of its own, but each of its places is inside a copy of Web,
        // so its file stays with Web. For "com.example.web.old" no app is found at all, and that
        // file goes to Web too.
        if (identifier == "com.example.web.helper") return {web + helper, copy + helper};
        return {};
    };
    EXPECT_EQ(ownersOf({sampleProfile("Web", {"com.example.web"})}, library, lookup),
              (Owners{{"com.example.web.helper.plist", "Web: bundle ID com.example.web"},
                      {"com.example.web.old.plist", "Web: bundle ID com.example.web"}}));
}

TEST(RelatedFileFinder, SortsByCategoryAndName) {
    SampleLibrary library;
    // As text, "10" comes before "2", and add() sorts the entries that way. The finder must
    // compare the digits as numbers to bring 2 before 10.
    library.add(preferences, {"com.example.mail.10.plist", "com.example.mail.2.plist"});
    library.add(user + "Caches", {"com.example.mail"});
    library.add(user + "Application Support", {"CrashReporter", "Mail"}); // the first is a location of its own
    library.add(user + "Application Support/CrashReporter", {"Mail_1.plist"});

    const auto files =
        RelatedFileFinder::find({sampleProfile("Mail", {"com.example.mail"}), sampleProfile("CrashReporter", {})},
                                library.snapshot, [](auto&) { return PathList(); });
    std::vector<std::string> names;
    for (const RelatedItem& item : files.at("/Applications/Mail.app"))
        names.push_back(mac::lastComponent(item.url));
    // The folders were added with the preferences first, so this order is the finder's own:
    // support files, caches, preferences, crash reports, and by name within each.
    EXPECT_THAT(names, ElementsAre("Mail", "com.example.mail", "com.example.mail.2.plist", "com.example.mail.10.plist",
                                   "Mail_1.plist"));
    // The app CrashReporter gets nothing: the folder of that name isn't taken for its data.
    EXPECT_EQ(files.size(), 1);
}

} // namespace
} // namespace norvale

/*
 * Fills a temporary home folder with 20,000 Library entries, describes 300 invented apps and times
 * two searches over them. The first finds the entries that belong to the apps, the second looks
 * for leftovers and takes the paths claimed by the first, so they must run in that order. The
 * folder is read into a snapshot once, before the timing, so the figures cover the matching alone.
 * The counts are printed with the times to show that both searches found something.
 */
#include "Support/Measuring.h"
#include "Support/SampleTree.h"

#include <UninstallerKit/LeftoverFinder.h>
#include <UninstallerKit/RelatedFileFinder.h>

#include <cstdio>
#include <fstream>

// Measures how long it takes to say whose each entry of a full Library is and what removed apps have left.
namespace norvale {
namespace {

namespace fs = std::filesystem;

constexpr int appCount = 300, entryCount = 20'000;

// Three apps in a row share a developer: app 7 is com.developer2.Product7. Profiles and files both
// take their names from here, which is what makes them match.
std::string identifier(int app) { return "com.developer" + std::to_string(app / 3) + ".Product" + std::to_string(app); }

std::vector<AppProfile> makeProfiles() {
    std::vector<AppProfile> profiles;
    for (int app = 0; app < appCount; ++app) {
        const std::string name = "Product " + std::to_string(app);
        AppProfile profile{.app = {.url = "/Applications/" + name + ".app", .name = name},
                           .identifiers = {identifier(app)},
                           .appGroups = {"group." + identifier(app)},
                           .matchNames = {*AppProfile::nameKey(name)},
                           .executableNames = {name}};
        // Four more identifiers for each app, so the search deals with 1500 of them.
        for (const char* part : {"helper", "share", "updater", "widget"})
            profile.identifiers.push_back(identifier(app) + "." + part);
        profiles.push_back(std::move(profile));
    }
    return profiles;
}

/// A third belongs to installed apps, a third to removed ones, the rest to nobody.
void fillLibrary(const fs::path& library) {
    const std::pair<const char*, const char*> places[] = {
        {"Preferences", ".plist"},   {"Caches", ""},
        {"Application Support", ""}, {"Saved Application State", ".savedState"},
        {"HTTPStorages", ""},        {"Containers", ""}};
    // The folders must exist first, as opening a file for writing doesn't create them.
    for (const auto& [folder, suffix] : places)
        fs::create_directories(library / folder);
    for (int entry = 0; entry < entryCount; ++entry) {
        // The places take turns. As six is a multiple of three, each kind of owner always meets
        // the same two places: those of installed apps fall into Preferences and Saved Application
        // State.
        const auto& [folder, suffix] = places[static_cast<std::size_t>(entry) % std::size(places)];
        // Goes up by one every 18 entries, so six entries of each kind share a number, which runs
        // from 0 to 1111.
        const int number = entry / 18;
        // Entry 36 has number 2 and becomes com.developer0.Product2.part2.36.plist in Preferences;
        // entry 37 becomes org.removed.App2.37 in Caches.
        const std::string name = entry % 3 == 0   ? identifier(number % appCount) + ".part" + std::to_string(number)
                                 : entry % 3 == 1 ? "org.removed.App" + std::to_string(number)
                                                  : "Somebody's files " + std::to_string(number);
        // The entry's own number keeps the names apart. Opening the stream is enough to create an
        // empty file.
        std::ofstream(library / folder / (name + "." + std::to_string(entry) + suffix));
    }
}

void measure(const std::string& home) {
    const auto snapshot = LibrarySnapshot::read(RelatedLocations::all(home, home + "/root"));
    const auto profiles = makeProfiles();
    // The second search knows the installed apps only by name and identifiers, taken from the same
    // profiles as the first.
    std::vector<InstalledIdentity> installed;
    for (const AppProfile& profile : profiles)
        installed.push_back({profile.app.name, profile.identifiers});

    std::unordered_set<std::string> claimed;
    std::size_t groupCount = 0;
    // Fixed answers to the questions that the searches ask through callbacks, so no lookup outside
    // them is timed: no app has further groups, and nothing else counts as installed.
    const auto noAppGroups = [](const std::string&) { return std::vector<std::string>(); };
    const auto isNotInstalled = [](const std::string&) { return false; };
    // medianTimes runs the two in turns, so the second always sees the claims of its own round.
    const auto times = medianTimes({
        [&] {
            // Each round starts empty, otherwise later ones would only insert paths that are
            // already there.
            claimed.clear();
            for (const auto& [app, items] : RelatedFileFinder::find(profiles, snapshot, noAppGroups))
                for (const RelatedItem& item : items)
                    claimed.insert(item.path());
        },
        [&] { groupCount = LeftoverFinder::find(snapshot, claimed, installed, {}, isNotInstalled).size(); },
    });
    std::printf("%d apps, %d entries: %zu belong to apps, %zu groups of leftovers\n", appCount, entryCount,
                claimed.size(), groupCount);
    std::printf("matching %.3f s, leftovers %.3f s, together %.3f s\n", times[0], times[1], times[0] + times[1]);
}

} // namespace
} // namespace norvale

int main() {
    // In memory, so that the files are made and read quickly. The folder is removed when main
    // returns.
    const norvale::SampleFolder home("/dev/shm");
    norvale::fillLibrary(home.path() / "Library");
    norvale::measure(home.path());
}

#include <UninstallerKit/LeftoverFinder.h>
#include <UninstallerKit/RelatedFileFinder.h>

#include <Data/Dates.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>

// Measures how long it takes to say whose each entry of a full Library is and what removed apps have left.
namespace norvale {
namespace {

namespace fs = std::filesystem;

constexpr int appCount = 300, entryCount = 20'000, rounds = 7;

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
    for (const auto& [folder, suffix] : places)
        fs::create_directories(library / folder);
    for (int entry = 0; entry < entryCount; ++entry) {
        const auto& [folder, suffix] = places[static_cast<std::size_t>(entry) % std::size(places)];
        const int number = entry / 18;
        const std::string name = entry % 3 == 0   ? identifier(number % appCount) + ".part" + std::to_string(number)
                                 : entry % 3 == 1 ? "org.removed.App" + std::to_string(number)
                                                  : "Somebody's files " + std::to_string(number);
        std::ofstream(library / folder / (name + "." + std::to_string(entry) + suffix));
    }
}

double seconds(auto work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void measure(const std::string& home) {
    const auto snapshot = LibrarySnapshot::read(RelatedLocations::all(home, home + "/root"));
    const auto profiles = makeProfiles();
    std::vector<InstalledIdentity> installed;
    for (const AppProfile& profile : profiles)
        installed.push_back({profile.app.name, profile.identifiers});

    double matching = 1e9, leftovers = 1e9;
    std::size_t matchCount = 0, groupCount = 0;
    for (int round = 0; round < rounds; ++round) {
        std::unordered_set<std::string> claimed;
        matching = std::min(matching, seconds([&] {
                                const auto files = RelatedFileFinder::find(
                                    profiles, snapshot, [](const std::string&) { return std::vector<std::string>(); });
                                for (const auto& [app, items] : files)
                                    for (const RelatedItem& item : items)
                                        claimed.insert(item.path());
                            }));
        matchCount = claimed.size();
        leftovers = std::min(leftovers, seconds([&] {
                                 groupCount =
                                     LeftoverFinder::find(snapshot, claimed, installed, {}, [](const std::string&) {
                                         return false;
                                     }).size();
                             }));
    }
    std::printf("%d apps, %d entries: %zu belong to apps, %zu groups of leftovers\n", appCount, entryCount, matchCount,
                groupCount);
    std::printf("matching %.3f s, leftovers %.3f s, together %.3f s\n", matching, leftovers, matching + leftovers);
}

} // namespace
} // namespace norvale

int main() {
    std::string home = "/dev/shm/norvale-benchmark-XXXXXX";
    if (!mkdtemp(home.data())) return 1;
    norvale::fillLibrary(home + "/Library");
    norvale::measure(home);
    std::filesystem::remove_all(home);
}

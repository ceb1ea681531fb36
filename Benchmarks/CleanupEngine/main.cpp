/*
 * Builds a home folder full of tiny files where cleanup rules look, then times the two scans on it
 * and prints the items found and the ratio. The folder must be filled before measure runs, since
 * both scans read it from disk. The cleanup scan is a coroutine that is run to its end inside the
 * timed work, so its whole duration counts.
 */
#include "Support/Measuring.h"
#include "Support/SampleTree.h"

#include <CleanupEngine/CleanupEngine.h>
#include <CleanupEngine/RuleLoader.h>
#include <Data/PropertyList.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>

// Measures a cleanup scan of a home folder beside a size scan of the same folder.
namespace norvale {
namespace {

namespace fs = std::filesystem;

void makeFile(const fs::path& path) {
    fs::create_directories(path.parent_path());
    // The temporary stream closes at the end of the statement, so the files never pile up as open
    // descriptors.
    std::ofstream(path) << "x";
}

/// Every file lies where some rule looks: three quarters of them in folders of a dozen, the others side by side, so
/// that each is an item.
void fillHome(const fs::path& home, int fileCount) {
    constexpr int filesInFolder = 12;
    const std::string places[] = {"Library/Caches/com.example.%",
                                  "Library/Caches/go-build/%",
                                  "Library/Containers/com.example.%/Data/Library/Caches",
                                  "Library/Application Support/App %/Code Cache",
                                  "Library/Developer/Xcode/DerivedData/Project-%",
                                  "Library/Logs/App %",
                                  ".npm/_cacache/content-v2/%",
                                  ".gradle/caches/modules-%"};
    for (int file = 0; file < fileCount / 4 * 3; ++file) {
        const int folder = file / filesInFolder;
        std::string place = places[static_cast<std::size_t>(folder) % std::size(places)];
        // The number moves on once all eight places have had a folder, and starts again after 300.
        // File 100 is in folder 8, which takes places[0] with number 1:
        // Library/Caches/com.example.1/8/100. The folder number in the path keeps repeated places
        // apart. Each pattern needs a '%', or replace throws.
        place.replace(place.find('%'), 1, std::to_string(folder / 8 % 300));
        makeFile(home / place / std::to_string(folder) / std::to_string(file));
    }
    const std::string crowded[] = {".Trash", "Library/Caches", "Library/Logs/DiagnosticReports"};
    for (int file = 0; file < fileCount / 4; ++file)
        makeFile(home / crowded[static_cast<std::size_t>(file) % std::size(crowded)] / std::to_string(file));

    const std::string settings = mac::PropertyList(mac::PropertyList::Dictionary{{"window", "80 60 900 600"}}).binary();
    fs::create_directories(home / "Library/Preferences");
    for (int app = 0; app < 800; ++app)
        std::ofstream(home / "Library/Preferences" / ("com.example." + std::to_string(app) + ".plist")) << settings;
}

// The engine comes by value so that the coroutine owns it while it is suspended.
mac::Task<std::size_t> countItems(CleanupEngine engine) {
    const auto result = co_await engine.scan({true, true});
    std::size_t count = 0;
    for (const CleanupCategory& category : result->categories)
        for (const CleanupGroup& group : category.groups)
            count += group.items.size();
    co_return count;
}

void measure(const std::string& home) {
    RuleSet rules = RuleLoader::load().value();
    // Rules outside the home would look at the real machine and blur the comparison. Only the
    // first root decides, so each rule needs at least one.
    std::erase_if(rules.rules, [](const CleanupRule& rule) { return !rule.roots[0].starts_with("~/"); });
    std::size_t itemCount = 0;
    // The count is assigned, not added to, so repeated runs don't inflate it.
    const auto times = medianTimes({
        [&] { require(FileScanner{{.measuresFreedSpace = true}}.scan(home).has_value(), "Size scan"); },
        [&] { itemCount = mac::runToEnd(countItems(CleanupEngine(rules, home, {}))); },
    });
    std::printf("%zu items found\nsize scan %.3f s, cleanup scan %.3f s, %.2f times as long\n", itemCount, times[0],
                times[1], times[1] / times[0]);
}

} // namespace
} // namespace norvale

/// The number of files as an argument, instead of the usual one.
int main(int count, char** arguments) {
    const norvale::SampleFolder home("/dev/shm");
    norvale::fillHome(home.path(), count > 1 ? std::atoi(arguments[1]) : 500'000);
    norvale::measure(home.path());
}

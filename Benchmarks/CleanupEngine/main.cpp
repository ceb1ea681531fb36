#include <CleanupEngine/CleanupEngine.h>
#include <CleanupEngine/RuleLoader.h>
#include <CleanupEngine/RuleRoots.h>
#include <Data/PropertyList.h>
#include <Files/Attributes.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>

// Measures a cleanup scan of a home folder beside the size scans of all folders that the rules search. Both are run in
// turns, so that other work on the machine slows both, and the best time of each counts.
namespace norvale {
namespace {

namespace fs = std::filesystem;

constexpr int rounds = 7;
constexpr int filesInFolder = 12;

/// Small files in folders of a dozen, in every place where a home folder has many.
void fillHome(const fs::path& home, int fileCount) {
    const std::string places[] = {"Documents",
                                  "Pictures",
                                  "Library/Caches/com.example.%",
                                  "Library/Containers/com.example.%/Data/Library/Caches",
                                  "Library/Developer/Xcode/DerivedData/Project-%",
                                  "Library/Logs/App %",
                                  ".npm/_cacache/content-v2/%",
                                  ".gradle/caches/modules-%"};
    for (int folder = 0; folder * filesInFolder < fileCount; ++folder) {
        std::string place = places[static_cast<std::size_t>(folder) % std::size(places)];
        if (const auto number = place.find('%'); number != place.npos)
            place.replace(number, 1, std::to_string(folder / 8 % 300));
        const fs::path path = home / place / std::to_string(folder);
        fs::create_directories(path);
        for (int file = 0; file < filesInFolder; ++file)
            std::ofstream(path / std::to_string(file)) << "x";
    }
    const std::string settings = mac::PropertyList(mac::PropertyList::Dictionary{{"window", "80 60 900 600"}}).binary();
    fs::create_directories(home / "Library/Preferences");
    for (int app = 0; app < 800; ++app)
        std::ofstream(home / "Library/Preferences" / ("com.example." + std::to_string(app) + ".plist")) << settings;
}

double seconds(auto work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void measure(const std::string& home) {
    RuleSet rules = RuleLoader::load().value();
    std::erase_if(rules.rules, [](const CleanupRule& rule) { return !rule.roots[0].starts_with("~/"); });
    const RootResolver resolver{home, {}};
    std::vector<std::string> roots;
    for (const CleanupRule& rule : rules.rules)
        for (const ResolvedRoot& root : resolver.resolve(rule, true, {}))
            if (mac::fileExists(root.path)) roots.push_back(root.path);

    double sizes = 1e9, cleanup = 1e9;
    std::size_t itemCount = 0;
    for (int round = 0; round < rounds; ++round) {
        sizes = std::min(sizes, seconds([&] {
                             for (const std::string& root : roots)
                                 if (!FileScanner{{.measuresFreedSpace = true}}.scan(root)) std::abort();
                         }));
        cleanup = std::min(cleanup, seconds([&] {
                               const CleanupEngine engine(rules, home, {});
                               const auto result = mac::runToEnd(engine.scan({true, true})).value();
                               itemCount = 0;
                               for (const CleanupCategory& category : result.categories)
                                   for (const CleanupGroup& group : category.groups)
                                       itemCount += group.items.size();
                           }));
    }
    std::printf("%zu folders searched, %zu items found\nsize scans %.3f s, cleanup scan %.3f s (%+.0f%%)\n",
                roots.size(), itemCount, sizes, cleanup, (cleanup / sizes - 1) * 100);
}

} // namespace
} // namespace norvale

int main(int argumentCount, char** arguments) {
    const int fileCount = argumentCount > 1 ? std::atoi(arguments[1]) : 500'000;
    std::string home = "/dev/shm/norvale-benchmark-XXXXXX";
    if (!mkdtemp(home.data())) return 1;
    norvale::fillHome(home, fileCount);
    norvale::measure(home);
    std::filesystem::remove_all(home);
}

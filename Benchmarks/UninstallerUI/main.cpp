#include <UninstallerUI/UninstallerRootView.h>

#include <Files/Path.h>
#include <Services/Users.h>
#include <Views/Screen.h>
#include <Views/ViewTree.h>

#include <QImage>
#include <QPainter>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>

// Measures a whole scan of the Uninstaller beside `du -s` over the same places.
// Both are run in turns, so that other work on the machine slows both, and the
// best time of each counts.
namespace norvale {
namespace {

namespace fs = std::filesystem;

constexpr int appCount = 300, filesInFolder = 12, rounds = 5;

std::string identifier(int app) { return "com.developer" + std::to_string(app / 3) + ".Product" + std::to_string(app); }

void writeFolder(const fs::path& folder) {
    fs::create_directories(folder);
    for (int file = 0; file < filesInFolder; ++file)
        std::ofstream(folder / std::to_string(file)) << "x";
}

/// Half of the files lie in the apps, the others in the Library; a tenth of
/// these belongs to removed apps.
void fillHome(const fs::path& home, int fileCount) {
    for (int app = 0; app < appCount; ++app) {
        const fs::path contents = home / "Applications" / ("Product " + std::to_string(app) + ".app") / "Contents";
        fs::create_directories(contents);
        std::ofstream(contents / "Info.plist")
            << "<plist><dict><key>CFBundleIdentifier</key><string>" << identifier(app) << "</string></dict></plist>";
    }
    const char* places[] = {"Caches", "Application Support", "Containers", "HTTPStorages"};
    for (int folder = 0; folder * filesInFolder < fileCount / 2; ++folder) {
        const int app = folder % appCount;
        const std::string number = std::to_string(folder);
        writeFolder(home / "Applications" / ("Product " + std::to_string(app) + ".app") / "Contents/Resources" /
                    number);
        const std::string owner = folder % 10 == 0 ? "org.removed.App" + std::to_string(app) : identifier(app);
        writeFolder(home / "Library" / places[folder / appCount % 4] / owner / number);
    }
}

double seconds(auto work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void measure(const std::string& home) {
    AccessStore access(Edition::direct);
    UninstallerSession session(access);
    session.findKnownApps = [&] { return mac::KnownApplications::findIn({home}); };
    mac::Screen screen(UninstallerRootView{session}, {1180, 720});
    QImage picture(1180, 720, QImage::Format_ARGB32_Premultiplied);
    const auto redrawing = mac::Observation::subscribe([&] {
        QPainter painter(&picture);
        screen.tree().paint(painter);
    });
    const std::string du = "du -s '" + home + "/Applications' '" + home + "/Library' >/dev/null";
    double sizes = 1e9, scan = 1e9;
    for (int round = 0; round < rounds; ++round) {
        sizes = std::min(sizes, seconds([&] {
                             if (std::system(du.c_str()) != 0) std::abort();
                         }));
        scan = std::min(scan, seconds([&] {
                            session.scan();
                            mac::MainQueue::runUntil([&] { return session.leftoversReady(); });
                        }));
    }
    std::printf("%zu apps, %zu related files and leftovers\n", session.apps().size(),
                session.findings().itemSizes.size());
    std::printf("du -s %.3f s, scan %.3f s (%+.0f%%)\n", sizes, scan, (scan / sizes - 1) * 100);
}

} // namespace
} // namespace norvale

int main(int argumentCount, char** arguments) {
    std::string home = "/dev/shm/norvale-benchmark-XXXXXX";
    if (!mkdtemp(home.data())) return 1;
    norvale::fillHome(home, argumentCount > 1 ? std::atoi(arguments[1]) : 500'000);
    mac::setHomeFolder(home);
    norvale::measure(home);
    std::filesystem::remove_all(home);
}

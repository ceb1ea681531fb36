#include "Support/Measuring.h"
#include "Support/SampleTree.h"

#include <UninstallerUI/UninstallerRootView.h>

#include <Services/Users.h>
#include <Views/Screen.h>
#include <Views/ViewTree.h>

#include <QImage>
#include <QPainter>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>

// Measures a whole scan of the Uninstaller beside `du -s` over the same places.
namespace norvale {
namespace {

namespace fs = std::filesystem;

constexpr int appCount = 300, filesInFolder = 12;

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

void measure(const std::string& home) {
    AccessStore access(Edition::direct);
    UninstallerSession session(access);
    session.scan.findKnownApps = [&] { return mac::KnownApplications::findIn({home}); };
    mac::Screen screen(UninstallerRootView{session}, {1180, 720});
    QImage picture(1180, 720, QImage::Format_ARGB32_Premultiplied);
    const auto redrawing = mac::Observation::subscribe([&] {
        QPainter painter(&picture);
        screen.tree().paint(painter);
    });
    const std::string du = "du -s '" + home + "/Applications' '" + home + "/Library' >/dev/null";
    const auto times = medianTimes({
        [&] { require(std::system(du.c_str()) == 0, "du"); },
        [&] {
            session.scan.start();
            mac::MainQueue::runUntil([&] { return session.scan.leftoversReady(); });
        },
    });
    std::printf("%zu apps, %zu related files and leftovers\n", session.scan.findings().apps.size(),
                session.scan.findings().itemSizes.size());
    std::printf("du -s %.3f s, scan %.3f s, %.2f times as long\n", times[0], times[1], times[1] / times[0]);
}

} // namespace
} // namespace norvale

int main(int argumentCount, char** arguments) {
    const norvale::SampleFolder home("/dev/shm");
    norvale::fillHome(home.path(), argumentCount > 1 ? std::atoi(arguments[1]) : 500'000);
    mac::setHomeFolder(home.path());
    norvale::measure(home.path());
}

/*
 * Builds a throwaway home folder and makes it the process's home folder until the object is
 * destroyed. The constructor creates the folder and its files before it announces the path, and
 * the destructor goes the opposite way.
 */
#include "SampleHome.h"

#include <Services/Users.h>

#include <cstdint>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string_view>

namespace norvale {

namespace {

namespace fs = std::filesystem;

struct SampleFile {
    std::string_view path;
    std::uintmax_t bytes;
};

constexpr SampleFile sampleFiles[] = {
    {"Documents/Annual report 2024.pdf", 18'400'000},
    {"Documents/Plans/Garden house.key", 64'200'000},
    {"Documents/Plans/Kitchen, second draft.key", 41'900'000},
    {"Downloads/Field recordings.zip", 1'204'000'000},
    {"Downloads/Ferry timetable.pdf", 2'300'000},
    {"Downloads/Old installer.dmg", 812'600'000},
    {"Movies/Harbour at dawn.mov", 3'902'000'000},
    {"Movies/Harbour at dawn, first cut.mov", 4'410'000'000},
    {"Music/Rehearsal 12.wav", 412'700'000},
    {"Music/Rehearsal 13.wav", 398'100'000},
    {"Pictures/Poster, print size.tiff", 287'300'000},
    {"Pictures/Scans/Map of the valley.tiff", 196'500'000},
};

} // namespace

SampleHome::SampleHome() {
    // mkdtemp writes the unique name over the trailing X's in this very string, so path_ can be
    // derived only after that call. canonical resolves symbolic links, as in the temporary path of
    // macOS.
    folder_ = (fs::canonical(fs::temp_directory_path()) / "norvale-sample-XXXXXX").native();
    if (!::mkdtemp(folder_.data())) std::abort();
    path_ = folder_ + "/ann";
    for (const auto& [name, bytes] : sampleFiles) {
        auto path = fs::path(path_) / name;
        fs::create_directories(path.parent_path());
        std::ofstream(path).close();
        fs::resize_file(path, bytes); // takes no room on the disk
    }
    mac::setHomeFolder(path_);
}

SampleHome::~SampleHome() {
    // Reset first, so that the home folder does not point at a folder being deleted.
    mac::setHomeFolder({});
    std::error_code error;
    // The overload with an error code keeps a failed deletion from throwing out of the destructor.
    fs::remove_all(folder_, error);
}

} // namespace norvale

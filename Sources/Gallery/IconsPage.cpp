/*
 * Shows the icons for a set of sample paths, first in a row and then larger in a grid with their
 * names. The paths are asked for each time body runs, which also creates the sample folders on
 * disk.
 */
#include <filesystem>

#include <CommonUI/FileIcon.h>

#include "GalleryPage.h"

namespace norvale {

namespace {

/// The icons follow what lies at a path, so the page makes itself a few files.
std::vector<std::string> samples() {
    namespace fs = std::filesystem;
    // Worked out once, on the first call.
    static const fs::path folder = fs::temp_directory_path() / "norvale-gallery";
    std::vector<std::string> paths;
    for (const char* name :
         {"Folder", "Applications", "Documents", "Downloads", "Pictures", "Music", "Movies", "Example.app"}) {
        // Creates missing parents too and accepts a folder that is already there, so later calls
        // get through. Other failures throw.
        fs::create_directories(folder / name);
        paths.push_back((folder / name).string());
    }
    // These are paths only; the loop creates nothing at them.
    for (const char* name : {"Report.pdf", "Photo.jpeg", "Song.mp3", "Film.mov", "Archive.zip", "Image.dmg", "Notes"})
        paths.push_back((folder / name).string());
    return paths;
}

struct IconsPage {
    View body(Context&) const {
        std::vector<View> small, large;
        for (const std::string& path : samples()) {
            std::string name = std::filesystem::path(path).filename();
            small.push_back(FileIcon{path});
            large.push_back(galleryExample(name, fileIcon(path).frame(64, 64)));
        }
        // One icon without a path ends the row, which therefore has 16 icons to the grid's 15.
        small.push_back(FileIcon{});
        return VStack{
            {.spacing = 40},
            HStack({.spacing = 16}, std::move(small)),
            AdaptiveGrid({.minimumColumnWidth = 100, .spacing = 24}, std::move(large)),
        };
    }
};

const GalleryPage page{"File icons", [] { return View(IconsPage{}); }};

} // namespace

} // namespace norvale

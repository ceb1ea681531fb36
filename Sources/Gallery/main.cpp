#include <cstring>
#include <filesystem>
#include <iostream>

#include <CommonUI/AppBackdrop.h>
#include <CommonUI/ModulePaletteStyle.h>
#include <Views/Screen.h>

#include "GalleryPage.h"

using namespace norvale;

namespace {

/// A page as the app would show it: on the backdrop, in a section's colours.
View onBackdrop(const GalleryPage& page) {
    ModulePalette palette = ModulePalette::cleanup;
    return ZStack{Alignment::center, AppBackdrop{palette}, page.content().padding(40)}.modifier(ModuleScreen{palette});
}

int writePictures(const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    for (const GalleryPage* page : GalleryPage::all())
        for (ColorScheme scheme : {ColorScheme::light, ColorScheme::dark}) {
            Screen screen(onBackdrop(*page), page->size, Environment().with(env::colorScheme, scheme));
            std::string name = page->name + (scheme == ColorScheme::dark ? "-dark" : "-light");
            std::ranges::replace(name, ' ', '-');
            screen.savePicture((folder / (name + ".png")).string(), 1);
            screen.savePicture((folder / (name + "@2x.png")).string(), 2);
        }
    std::cout << "Pictures of " << GalleryPage::all().size() << " pages are in " << folder.string() << '\n';
    return 0;
}

} // namespace

int main(int argc, char** argv) {
    if (argc == 3 && !std::strcmp(argv[1], "--pictures")) return writePictures(argv[2]);
    std::cerr << "Usage: Gallery --pictures FOLDER\n";
    return 2;
}

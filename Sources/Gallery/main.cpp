/*
 * Opens the gallery window when run without arguments, or writes pictures of its pages when given
 * --pictures and a folder. Each page is drawn in light and dark, and each of these is saved at
 * scale 1 and 2, so a page gives four PNG files. Other arguments print the usage and end with code
 * 2.
 */
#include <cstring>
#include <filesystem>
#include <iostream>

#include <Views/Screen.h>

#include "GalleryWindow.h"

using namespace norvale;

static int writePictures(const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    auto pages = GalleryPage::all();
    for (size_t number = 0; number < pages.size(); ++number)
        for (ColorScheme scheme : {ColorScheme::light, ColorScheme::dark}) {
            View view = galleryScreen(pages[number]->content().padding(40), galleryPalette(number));
            Screen screen(view, galleryPageSize, Environment().with(env::colorScheme, scheme));
            std::string name = pages[number]->name + (scheme == ColorScheme::dark ? "-dark" : "-light");
            std::ranges::replace(name, ' ', '-');
            screen.savePicture((folder / (name + ".png")).string(), 1);
            screen.savePicture((folder / (name + "@2x.png")).string(), 2);
        }
    std::cout << "Pictures of " << pages.size() << " pages are in " << folder.string() << '\n';
    return 0;
}

int main(int argc, char** argv) {
    if (argc == 3 && !std::strcmp(argv[1], "--pictures")) return writePictures(argv[2]);
    if (argc == 1) return runGallery(argc, argv);
    std::cerr << "Usage: Gallery [--pictures FOLDER]\n";
    return 2;
}

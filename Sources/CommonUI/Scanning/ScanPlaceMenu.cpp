/*
 * Offers the known places to search and a way to choose another folder. The button shows name and
 * symbol of the selected place, and each choice goes straight to the shared ScanPlaces, which
 * therefore must outlive the menu.
 */
#include "ScanPlaceMenu.h"

#include <Text/Localized.h>

#include "ModuleMenu.h"

namespace norvale {

namespace {

std::string symbolOf(ScanLocation::Kind kind) {
    // There is no default case, so a compiler can warn when a kind is added that has no symbol
    // here. A folder leaves the switch for the common return.
    switch (kind) {
    case ScanLocation::Kind::startupDisk: return "internaldrive";
    case ScanLocation::Kind::home: return "house";
    case ScanLocation::Kind::volume: return "externaldrive";
    case ScanLocation::Kind::folder: break;
    }
    return "folder";
}

std::vector<MenuItem> choices(ScanPlaces& places) {
    std::vector<MenuItem> items;
    for (const ScanLocation& place : places.locations()) {
        // Without a selection no place is ticked. Places are compared by their url, so two with
        // the same name stay apart.
        bool isSelected = places.selected() && places.selected()->url == place.url;
        // The place is copied into the action, because the loop's reference ends long before the
        // user chooses.
        items.push_back(ModuleMenuChoice{place.name, isSelected, [&places, place] { places.select(place); }});
    }
    items.push_back(MenuItem::separator());
    items.push_back({.title = localized("Choose Folder…"), .action = [&places] { places.chooseFolder(); }});
    return items;
}

} // namespace

View ScanPlaceMenu::body(Context&) const {
    // Null while nothing is selected; the button then reads "Home" and shows the house.
    const ScanLocation* place = places.selected();
    return View(ModuleMenu{place ? place->name : localized("Home"),
                           symbolOf(place ? place->kind : ScanLocation::Kind::home),
                           [&chosen = places] { return choices(chosen); }})
        .help(help.empty() ? localized("Where to search") : help);
}

} // namespace norvale

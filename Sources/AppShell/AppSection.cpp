/*
 * Keeps the fixed facts of each section in one place, so that the sidebar, menus, help and log
 * agree. `titleOf` localizes the English title, and `visibleSections` decides which sections are
 * offered at all. Names and titles can differ from the enum: `largeFiles` is "bigAndForgotten" in
 * the log and "Big & Forgotten" on screen.
 */
#include "AppSection.h"

#include <Data/CaseNames.h>
#include <Text/Localized.h>

#include <utility>

namespace norvale {

SectionFacts factsOf(AppSection section) {
    switch (section) {
    case AppSection::cleanup: return {"cleanup", "Cleanup", "sparkles", "cleanup", ModulePalette::cleanup};
    case AppSection::uninstaller:
        return {"uninstaller", "Uninstaller", "xmark.app", "uninstaller", ModulePalette::uninstaller};
    case AppSection::largeFiles:
        return {"bigAndForgotten", "Big & Forgotten", "doc.badge.clock", "big-and-forgotten",
                ModulePalette::largeFiles};
    case AppSection::duplicates:
        return {"duplicates", "Duplicates", "square.on.square", "duplicates", ModulePalette::duplicates};
    case AppSection::similarImages:
        return {"similarImages", "Similar Images", "photo.stack", "similar-images", ModulePalette::similarImages};
    case AppSection::spaceLens:
        return {"diskAnatomy", "Disk Anatomy", "chart.pie", "disk-anatomy", ModulePalette::spaceLens};
    case AppSection::performance:
        return {"performance", "Performance", "gauge.with.dots.needle.67percent", "performance",
                ModulePalette::performance};
    case AppSection::maintenance:
        return {"maintenance", "Maintenance", "wrench.and.screwdriver", "maintenance", ModulePalette::maintenance};
    // Leaves the switch for the return below, so that every path returns a value. Without a
    // default, the compiler can warn when a new section has no case.
    case AppSection::privacy: break;
    }
    return {"privacy", "Privacy", "hand.raised", "privacy", ModulePalette::privacy};
}

std::string titleOf(AppSection section) { return localized(factsOf(section).title); }

std::vector<AppSection> visibleSections(bool hasHelper) {
    std::vector<AppSection> sections(allCases<AppSection>.begin(), allCases<AppSection>.end());
    // Leaves 8 of the 9 sections, with the others still in order.
    if (!hasHelper) std::erase(sections, AppSection::maintenance);
    return sections;
}

} // namespace norvale

#include "AppSection.h"

#include <Data/CaseNames.h>
#include <Text/Localized.h>

#include <utility>

namespace norvale {

namespace {

constexpr SectionFacts facts[] = {
    {"cleanup", "Cleanup", "sparkles", "cleanup", ModulePalette::cleanup},
    {"uninstaller", "Uninstaller", "xmark.app", "uninstaller", ModulePalette::uninstaller},
    {"bigAndForgotten", "Big & Forgotten", "doc.badge.clock", "big-and-forgotten", ModulePalette::largeFiles},
    {"duplicates", "Duplicates", "square.on.square", "duplicates", ModulePalette::duplicates},
    {"similarImages", "Similar Images", "photo.stack", "similar-images", ModulePalette::similarImages},
    {"diskAnatomy", "Disk Anatomy", "chart.pie", "disk-anatomy", ModulePalette::spaceLens},
    {"performance", "Performance", "gauge.with.dots.needle.67percent", "performance", ModulePalette::performance},
    {"maintenance", "Maintenance", "wrench.and.screwdriver", "maintenance", ModulePalette::maintenance},
    {"privacy", "Privacy", "hand.raised", "privacy", ModulePalette::privacy},
};
static_assert(std::size(facts) == allCases<AppSection>.size());

} // namespace

const SectionFacts& factsOf(AppSection section) { return facts[std::to_underlying(section)]; }
std::string titleOf(AppSection section) { return localized(factsOf(section).title); }

std::vector<AppSection> visibleSections(bool hasHelper) {
    std::vector<AppSection> sections(allCases<AppSection>.begin(), allCases<AppSection>.end());
    if (!hasHelper) std::erase(sections, AppSection::maintenance);
    return sections;
}

} // namespace norvale

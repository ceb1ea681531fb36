/*
 * Sorts running processes into features of macOS and finds the settings page of each feature. Both
 * functions rest on factsOf(), which pairs a feature with its process names and its pane.
 * featureLoads() goes through the features one by one and adds up the processes that match.
 */
#include "SystemFeature.h"

#include "SystemPaths.h"

#include <algorithm>
#include <span>
#include <string_view>

namespace norvale {
namespace {

using Names = std::span<const std::string_view>;

constexpr std::string_view wallpaper[] = {"WallpaperAerialsExtension"};
constexpr std::string_view spotlight[] = {"mds",
                                          "mds_stores",
                                          "mdworker",
                                          "mdworker_shared",
                                          "corespotlightd",
                                          "spotlightknowledged",
                                          "spotlightknowledged.updater"};
constexpr std::string_view siri[] = {"Siri AI",           "assistantd",           "siriactionsd",
                                     "siriinferenced",    "siriknowledged",       "generativeexperiencesd",
                                     "intelligenceflowd", "intelligencecontextd", "TGOnDeviceInferenceProviderService"};
constexpr std::string_view photos[] = {"mediaanalysisd", "photoanalysisd"};

struct Facts {
    Names processNames;
    std::string_view pane;
};

Facts factsOf(SystemFeature feature) {
    switch (feature) {
    case SystemFeature::animatedWallpaper: return {wallpaper, "com.apple.Wallpaper-Settings.extension"};
    case SystemFeature::spotlight: return {spotlight, "com.apple.Spotlight-Settings.extension"};
    case SystemFeature::siriAndIntelligence: return {siri, "com.apple.Siri-Settings.extension"};
    case SystemFeature::photoAnalysis: break;
    }
    // photoAnalysis leaves the switch with break and ends here. Its pane is empty, which
    // settingsURL() turns into nothing.
    return {photos, {}};
}

} // namespace

std::optional<std::string> settingsURL(SystemFeature feature) {
    const auto pane = factsOf(feature).pane;
    return pane.empty() ? std::nullopt : std::optional("x-apple.systempreferences:" + std::string(pane));
}

std::vector<FeatureLoad> featureLoads(const std::vector<ProcessLoad>& processes) {
    std::vector<FeatureLoad> loads;
    for (SystemFeature feature : mac::allCases<SystemFeature>) {
        FeatureLoad found{feature, {}};
        // The name alone does not decide: a program called "mds" in /usr/local/bin is not counted,
        // because isSystemPath() turns that folder down.
        for (const ProcessLoad& process : processes)
            if (isSystemPath(process.path) && std::ranges::count(factsOf(feature).processNames, process.name()) > 0)
                found.load.add(process);
        // The count decides, not memory or processor time, so a feature whose processes are idle
        // is still listed.
        if (found.load.processCount > 0) loads.push_back(found);
    }
    return loads;
}

} // namespace norvale

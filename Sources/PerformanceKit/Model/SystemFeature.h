#pragma once

#include "Load.h"

#include <Data/CaseNames.h>

#include <optional>
#include <vector>

namespace norvale {

/// What macOS does in the background.
enum class SystemFeature : std::uint8_t { animatedWallpaper, spotlight, siriAndIntelligence, photoAnalysis };

struct FeatureLoad {
    SystemFeature feature{};
    Load load;

    bool operator==(const FeatureLoad&) const = default;
};

/// The page of System Settings where it can be turned off or narrowed down, if there is one.
std::optional<std::string> settingsURL(SystemFeature feature);

/// The features of which processes run, with what these use.
std::vector<FeatureLoad> featureLoads(const std::vector<ProcessLoad>& processes);

} // namespace norvale

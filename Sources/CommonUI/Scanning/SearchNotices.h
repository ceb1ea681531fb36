#pragma once

#include <SectionKit/ScanPlaces.h>

#include "Views.h"

namespace norvale {

/// Asks for the home folder when that is searched and can't be. The same on a section's start screen and results.
struct HomeAccessCallout {
    const ScanPlaces& places;
    AccessStore& access;
    /// What the section needs it for.
    std::string text;
    /// Searches again, unless nothing was searched yet: after the user was asked for the folder, and for "Scan Again".
    std::function<void()> searchAgain;
    View body(Context& context) const;
};

/// What a search can't show, above its results: the home folder, and folders that need Full Disk Access.
struct SearchNotices {
    HomeAccessCallout home;
    /// What the last search left out.
    std::vector<std::string> privacySkips;
    View body(Context& context) const;
};

/// In place of results: why a place can't be searched, and the way to another one.
struct SearchFailed {
    std::string message;
    ScanPlaces& places;
    View body(Context& context) const;
};

} // namespace norvale

#pragma once

#include "Domain.h"

#include <string>
#include <vector>

/// What the system notes about everything that may work in the background, and whether the user allows it: the records
/// behind the page of the system's settings.
namespace mac::launchd {

struct BackgroundItem {
    std::string label, name;
    std::string file; ///< its job file in one of launchd's folders; empty for apps and what lies inside them
    Domain domain;
    bool isAllowed = false;
};

/// Those of the person at the Mac. None when the records are damaged.
std::vector<BackgroundItem> backgroundItems();

/// Nothing for a job file without a record.
std::optional<bool> isAllowed(const std::string& file);

/// Answers whether it could be stored.
bool setAllowed(const std::string& label, bool isAllowed);

} // namespace mac::launchd

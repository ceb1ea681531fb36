#pragma once

#include "SpaceLensSession.h"

#include <CommonUI/Views.h>

#include <vector>

namespace norvale {

/// The items of a menu about what the map shows now. The menu may still be open when the disk has gone or was measured
/// anew: the items then do nothing, as their rows would mean others.
std::vector<MenuItem> mapMenu(const SpaceLensSession& session, std::vector<MenuItem> items);

} // namespace norvale

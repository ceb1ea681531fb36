#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include <Views/Menu.h>

namespace mac {

/// What the Finder offers for the items that the person Control-clicked. `moved` is called when they lie elsewhere.
std::vector<MenuItem> finderMenu(const std::set<std::string>& paths, const std::function<void()>& moved);

} // namespace mac

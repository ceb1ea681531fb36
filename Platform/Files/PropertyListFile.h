#pragma once

#include <Data/PropertyList.h>

#include <string>

namespace mac {

/// The dictionary in a file that anyone may have made; an empty one when it can't be read or holds something else.
PropertyList readPropertyList(const std::string& file);

} // namespace mac

/*
 * Gives the home folder and compares a path with it only after putting both into canonical form.
 */
#include "HomeDirectory.h"

#include "CanonicalPath.h"

#include <Services/Users.h>

namespace norvale {

std::string HomeDirectory::url() { return mac::homeFolder(); }

bool HomeDirectory::isHome(const std::string& path) { return canonicalPath(path) == canonicalPath(url()); }

} // namespace norvale

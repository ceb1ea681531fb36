#pragma once

#include <optional>
#include <string>
#include <sys/types.h>

namespace mac {

/// The identifier by which the system's databases know a user: "FFFFEEEE-DDDD-CCCC-BBBB-AAAA000001F5".
std::optional<std::string> userIdentifier(uid_t user);

} // namespace mac

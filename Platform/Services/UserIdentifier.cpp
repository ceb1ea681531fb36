#include "UserIdentifier.h"

#include <fmt/format.h>

namespace mac {

/// Users without an identifier of their own have one made from their number.
std::optional<std::string> userIdentifier(uid_t user) {
    return fmt::format("FFFFEEEE-DDDD-CCCC-BBBB-AAAA{:08X}", user);
}

} // namespace mac

#include "LoginItemsScan.h"

namespace norvale {

std::string LoginSourceStatus::summary() const {
    return isRead() ? std::to_string(count) : "unavailable (" + *reason + ")";
}

} // namespace norvale

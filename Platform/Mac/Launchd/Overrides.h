#pragma once

#include "Domain.h"

#include <string>

/// Which jobs were switched off, kept where the system keeps it.
namespace mac::launchd {

bool isDisabled(const Domain& domain, const std::string& label);
bool setDisabled(const Domain& domain, const std::string& label, bool isDisabled);

} // namespace mac::launchd

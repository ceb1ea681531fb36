#pragma once

/// The one header through which UI modules get the view vocabulary.
#include <Views/Views.h>

namespace norvale {

using namespace mac;

} // namespace norvale

#pragma once

#include <nlohmann/json_fwd.hpp>

namespace mac {

/// For headers that only name the type; <Data/Json.h> is slow to compile.
using Json = nlohmann::json;

} // namespace mac

#pragma once

#include "PrivacySource.h"

#include <Data/JsonForward.h>

#include <string_view>

/// Whether Chrome syncs a kind of data with an account.
namespace norvale::ChromiumSync {

/// `kind` is Chrome's name for it: "typed_urls" or "autofill". `info` is what "Local State" says of the profile,
/// `preferences` the profile's own file, null when that can't be read.
TraceSync state(std::string_view kind, const mac::Json& info, const mac::Json& preferences);

/// The object under the key; null when it isn't there or the value is no object.
const mac::Json* object(const mac::Json* json, std::string_view key);

} // namespace norvale::ChromiumSync

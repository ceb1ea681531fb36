#pragma once

#include "RelatedCategory.h"

#include <string_view>

namespace norvale {

/// Whether macOS itself keeps a file or folder of this name in the locations of the category. An app that happens to
/// have the same name, such as "Address Book", doesn't own it.
bool isSystemEntry(RelatedCategory category, std::string_view name);

} // namespace norvale

#pragma once

#include "Descriptor.h"

#include <array>
#include <ctime>
#include <expected>
#include <sys/stat.h>

/// The parts of copying one file or folder, between two that are open. `status` is the original's from before it was
/// read, so that a later comparison shows what changed meanwhile. Errors are macOS's numbers (see ErrorCodes.h).
namespace mac {

/// The holes of a sparse file stay holes; any other one takes as much room as before, whether it is written to or not.
std::expected<void, int> copyContent(const Descriptor& from, const Descriptor& to, const struct statx& status);

/// Extended attributes, owner, rights and dates.
std::expected<void, int> copyFacts(const Descriptor& from, const Descriptor& to, const struct statx& status);

/// When it was last read and changed, as the system sets them.
std::array<timespec, 2> datesOf(const struct statx& status);

} // namespace mac

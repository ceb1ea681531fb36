#pragma once

#include <malloc.h>

/// For services, which wait for hours and seldom need much memory.
namespace mac::ServiceMemory {

/// Called before there are other threads. Each would take from a place of its own, and only the first place can be
/// given back whole.
inline void useOnePlace() { mallopt(M_ARENA_MAX, 1); }

/// Gives the memory that the program has freed back to the system.
inline void giveBack() { malloc_trim(0); }

} // namespace mac::ServiceMemory

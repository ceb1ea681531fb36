#pragma once

#include <malloc.h>

/// What a program has freed stays with it, for its next need, until it is given back.
namespace mac::ProgramMemory {

/// For services, which wait for hours and seldom need much memory. Called before there are other threads: each would
/// take from a place of its own, and only the first place can be given back whole.
inline void useOnePlace() { mallopt(M_ARENA_MAX, 1); }

/// Gives the memory that the program has freed back to the system. Worth it after work that took a hundred megabytes.
inline void giveBack() {
#if !__has_feature(address_sanitizer) && !__has_feature(thread_sanitizer) // they keep it; two calls at once crash
    malloc_trim(0);
#endif
}

} // namespace mac::ProgramMemory

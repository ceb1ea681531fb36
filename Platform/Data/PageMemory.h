#pragma once

#include <cstddef>

namespace mac {

/// Memory straight from the system, for tables of many megabytes: it takes up room only where it was written to, and is
/// given back at once. All bytes are zero. Throws `std::bad_alloc`.
void* allocatePages(std::size_t size);
void freePages(void* start, std::size_t size);

} // namespace mac

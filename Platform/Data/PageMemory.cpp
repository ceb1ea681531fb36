#include "PageMemory.h"

#include <cstdint>
#include <new>
#include <sys/mman.h>

namespace mac {
namespace {

/// Each page is made when it is first written to, which takes longer than filling it. So tables get large ones, if they
/// would fill at least half of one.
constexpr std::size_t largePage = 2 * 1024 * 1024;

std::size_t roundedSize(std::size_t size) {
    if (size < largePage / 2) return size;
    return (size + largePage - 1) / largePage * largePage;
}

void* map(std::size_t size) {
    auto* pages = ::mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
    if (pages == MAP_FAILED) throw std::bad_alloc();
    return pages;
}

} // namespace

void* allocatePages(std::size_t size) {
    auto rounded = roundedSize(size);
    if (rounded < largePage) return map(rounded);
    // Large pages begin at multiples of their size: what lies before and behind these goes back.
    auto* start = static_cast<std::byte*>(map(rounded + largePage));
    auto before = (largePage - reinterpret_cast<std::uintptr_t>(start) % largePage) % largePage;
    if (before > 0) ::munmap(start, before);
    ::munmap(start + before + rounded, largePage - before);
    ::madvise(start + before, rounded, MADV_HUGEPAGE);
    return start + before;
}

void freePages(void* start, std::size_t size) { ::munmap(start, roundedSize(size)); }

} // namespace mac

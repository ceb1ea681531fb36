#pragma once

#include <Data/PageMemory.h>
#include <cstddef>
#include <memory>
#include <new>
#include <type_traits>
#include <vector>

namespace norvale {

/// Gives large pieces of memory back to the system at once. The usual allocator keeps what threads have freed, so that
/// each scan of a disk would make the program larger. New numbers aren't set to zero.
template <class T>
struct PageAllocator {
    using value_type = T;

    PageAllocator() = default;
    template <class U>
    PageAllocator(const PageAllocator<U>&) {}
    bool operator==(const PageAllocator&) const = default;

    T* allocate(std::size_t count) {
        auto size = count * sizeof(T);
        if (size < smallestPaged) return static_cast<T*>(::operator new(size));
        return static_cast<T*>(mac::allocatePages(size));
    }
    void deallocate(T* start, std::size_t count) {
        auto size = count * sizeof(T);
        size < smallestPaged ? ::operator delete(start) : mac::freePages(start, size);
    }

    template <class U, class... Arguments>
    void construct(U* at, Arguments&&... arguments) {
        if constexpr (sizeof...(Arguments) == 0 && std::is_trivially_default_constructible_v<U>)
            ::new (static_cast<void*>(at)) U;
        else
            ::new (static_cast<void*>(at)) U(std::forward<Arguments>(arguments)...);
    }

private:
    static constexpr std::size_t smallestPaged = 64 * 1024;
};

/// One value for each row of a large table.
template <class T>
using Column = std::vector<T, PageAllocator<T>>;

} // namespace norvale

#pragma once

#include <cstddef>
#include <cstdint>

// The figures and the debris of a fight are more than the caches hold, and a plain walk over them would mostly wait.

constexpr size_t CACHE_LINE = 64;   // bytes
constexpr size_t PREFETCH_STEP = 4; // so many small things are done in the time that memory takes to answer

/// Asks for memory that will be needed shortly.
inline void prefetch(const void* start, size_t size)
{
    // The number of rounds doesn't depend on where the lines begin, or the processor would guess it wrong.
    const char* bytes = static_cast<const char*>(start);
    for (size_t offset = 0; offset < size; offset += CACHE_LINE)
        __builtin_prefetch(bytes + offset);
    if (size > 0)
        __builtin_prefetch(bytes + size - 1);
    asm volatile(""); // or the compiler drops all calls, as being without effect
}

/// The fields of one object, from the first to the last.
template <class First, class Last>
void prefetchFields(const First& first, const Last& last)
{
    prefetch(&first, reinterpret_cast<uintptr_t>(&last + 1) - reinterpret_cast<uintptr_t>(&first));
}

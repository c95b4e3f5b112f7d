/*
 * Replaces the global new and delete, counting calls to new and, while a measured piece of work
 * runs, tracking the usable bytes held and their peak.
 */
#include "bench/Allocations.h"

#include <malloc.h>

#include <algorithm>
#include <cstdlib>
#include <new>

uint64_t allocations = 0;

namespace {

bool watched = false;
int64_t held = 0, most = 0;

void Free(void* memory) {
    // Blocks taken before the watch began are subtracted too, so held can fall below zero while
    // most stays at 0 or more.
    if (watched) held -= int64_t(malloc_usable_size(memory));
    std::free(memory);
}

}  // namespace

int64_t MostMemoryDuring(const std::function<void()>& work) {
    held = most = 0;
    watched = true;
    work();
    watched = false;
    return most;
}

void* operator new(size_t size) {
    ++allocations;
    void* memory = std::malloc(size ? size : 1);
    if (!memory) throw std::bad_alloc();
    if (watched) most = std::max(most, held += int64_t(malloc_usable_size(memory)));
    return memory;
}
void operator delete(void* memory) noexcept { Free(memory); }
void operator delete(void* memory, size_t) noexcept { Free(memory); }

#pragma once

#include <cstdint>
#include <functional>

/// How often memory was taken from the heap: what happens all the time takes none.
extern uint64_t allocations;

/// How many bytes were taken at once, beside those held before. For work on one thread.
int64_t MostMemoryDuring(const std::function<void()>& work);

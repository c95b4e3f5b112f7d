#pragma once

#include <cstdint>

/// How often memory was taken from the heap: what happens all the time takes none.
extern uint64_t allocations;

#pragma once

#include <cstdint>

namespace game::tests {

/// Ten in the morning of 6 January 2027, when most festivals run. Tests begin then, whenever they run: accounts live by the calendar, and a
/// test that holds in the morning alone would stop whoever pushes in the evening.
constexpr int64_t Today = 1'799'229'600'000;

}  // namespace game::tests

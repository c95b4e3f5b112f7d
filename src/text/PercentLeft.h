#pragma once

#include <cmath>
#include <cstdint>

namespace game {

/// Of a hero, a lamp or a squad: 0 only once nothing is left.
inline int32_t PercentLeft(float share) { return int32_t(std::ceil(share * 100 - 0.001f)); }

}  // namespace game

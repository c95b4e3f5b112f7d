#pragma once

namespace engine {

/// Seconds between its halves. Many click twice out of habit: the second half belongs to the first, whatever stands there by then.
inline constexpr double DoubleClick = 0.4;

}  // namespace engine

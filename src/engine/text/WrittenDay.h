#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace engine {

/// A day as people write it: "14 October 2027", or "14 October" for what happens each year.
///
/// In numbers it's the moment at which the day begins, in milliseconds since 1970 UTC. What comes each year lies in 1972: a year that no
/// game tells of, and that has all days.
struct WrittenDay {
    /// Nothing when that is no day. 29 February needs a year.
    static std::optional<int64_t> Read(std::string_view text);
    static bool ComesEachYear(int64_t ms);
    /// That moment in a given year.
    static int64_t In(int year, int64_t ofEachYear);
};

}  // namespace engine

#pragma once

#include <cstdint>
#include <string_view>

namespace game {

struct AdventureCoreData;
struct AdventureSchema;

/// For companies that don't begin at the road's beginning.
struct PassedLamps {
    /// Lights the lamps of the main road up to that quest's, each on an evening of its own, the last one yesterday. Those that burn already
    /// stay as they are.
    static void Light(const AdventureCoreData& story, std::string_view lastQuest, int32_t rank, int64_t now, AdventureSchema& road);
};

}  // namespace game

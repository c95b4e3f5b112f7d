#pragma once

#include <array>
#include <cstdint>

#include "core/Game.h"
#include "engine/object/Event.h"

namespace game {

/// Switches parts of a battle off for as long as somebody wants them off. Whoever raises a flag lowers it again.
struct BattleViewController {
    enum Flag : int32_t {
        DisablePlayerController = 1,
        DisablePlayable = 2,
        DisableHudRoot = 4,
        DisableOffscreenIndicator = 8,
        All = 15,
        AllButHud = 11
    };
    static constexpr int FlagNum = 4;

    static void Reset() { *_cntDict = {}; }
    static void IncFlag(int32_t flags) { Count(flags, 1); }
    static void DecFlag(int32_t flags) { Count(flags, -1); }
    static bool IsOff(Flag flag);
    /// The parts hear of it here, so whoever switches them off needn't know them.
    static inline Event<> Changed;

private:
    static void Count(int32_t flags, int32_t by);
    static inline PerWorld<std::array<int32_t, FlagNum>> _cntDict;  // by bit
};

}  // namespace game

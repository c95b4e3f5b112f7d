#pragma once

#include <cstdint>

namespace game {

/// What kind of hit it was, as bits.
struct HitTypeDefine {
    enum : int32_t {
        None = 0,
        Melee = 2,
        Range = 4,
        Skill = 8,
        UltimateSkill = 16,
        Absorb = 32,
        Sacrifice = 64,
        Bleeding = 128,
        Poisoning = 256,
        Reflect = 512,
        AreaOfEffect = 1024,
        Burning = 2048,
        ProjPenetrate = 4096,
        ProjExplosion = 8192
    };
};

}  // namespace game

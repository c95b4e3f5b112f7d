#pragma once

#include <cmath>

#include "battle/rules/actor/IActor.h"
#include "engine/base/Math.h"
#include "engine/object/World.h"

namespace game {

/// How near one of ours is to his end: his face in the list and the edges of the picture warn in the same beat.
struct Danger {
    /// 0: he is well, or beyond all danger; 1: the next blow may be the last.
    static float Of(const IActor& hero) {
        constexpr float Begins = 0.4f, Worst = 0.1f;
        return hero.IsDead() ? 0 : Clamp01((Begins - hero.CurHpRatio()) / (Begins - Worst));
    }
    /// The strength of a warning just now.
    static float Beat(const World& world) {
        constexpr float Speed = 7, Calm = 0.75f;
        return Calm + (1 - Calm) * float(std::sin(world.Clock().time * Speed));
    }
};

}  // namespace game

#pragma once

#include "battle/rules/actor/ActorSystem.h"
#include "engine/object/Ref.h"

namespace engine {
class Figure;
}

namespace game {

struct DamageInfo;
struct RimConfig;

/// Makes blows felt, in the frame in which they land: the struck body lights up and trembles, and a critical one shakes the camera. Healing
/// is seen too.
class HitEffects : public ActorSystem {
public:
    void Init(IActor& actor) override;

private:
    void Flash(const RimConfig& light);
    void Tremble(const IActor& actor, const DamageInfo& blow);
    void Step(float seconds);

    Ref<Figure> _figure;
    float _seconds = 0;   // of light left
    float _strength = 0;  // above 1 the whole body lights up, not only its edges
    float _trembles = 0;  // seconds
};

}  // namespace game

#pragma once

#include "battle/actor/ActorSystem.h"
#include "engine/object/Ref.h"

namespace engine {
class Figure;
}

namespace game {

struct DamageInfo;

/// Makes blows felt, in the frame in which they land: the struck body lights up, and a critical one shakes the camera.
class HitEffects : public ActorSystem {
public:
    void Init(IActor& actor) override;

private:
    void Strike(const DamageInfo& blow);
    void Step(float seconds);

    Ref<Figure> _figure;
    float _flash = 0;  // seconds left
};

}  // namespace game

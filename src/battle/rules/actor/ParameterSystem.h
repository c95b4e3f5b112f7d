#pragma once

#include "battle/rules/actor/ActorSystem.h"

namespace game {

/// Brings back what its actor has lost of health and mana, by the second and with each victory, and lets his buffs run out.
class ParameterSystem : public ActorSystem {
public:
    void Init(IActor& actor) override;

private:
    /// Seconds towards the next recovery; below 0 while its ability is 0.
    struct Timer {
        float seconds = -1;
        bool Passes(float rate, float step);
    };
    void OnTimeUpdate(float seconds);
    void OnKill();
    float WithHealing(float amount) const;

    IActor* _body = nullptr;
    Timer _mp, _hp;
    float _restOfMp = 0;  // less than one, for the next time
};

}  // namespace game

#pragma once

#include "battle/rules/actor/Character.h"

namespace game {

/// Somebody on the field: one of the party, or whoever stands or strolls there.
struct AdventureCharacterParam {
    String name;
    game::ActorType type = game::ActorType::Npc;
    int32_t race = 0, costume = 0;
    Vec3 pos, lookPos;
    // Whoever isn't of the party strolls about that place, and rests so many seconds between.
    std::optional<Vec3> walkCenterPos = {};
    float walkRange = 0, sleepTime = 0;
    bool isWalkAnimationMode = false;
    float speedFactor = 1;
};

class AdventureCharacter : public Character {
    COMPONENT(AdventureCharacter, Character)
public:
    /// Null when there is no figure for it.
    static AdventureCharacter* Create(const AdventureCharacterParam& param);
    float MoveSpeed() const override { return Character::MoveSpeed() * _speedFactor * _pace; }
    /// So many times as fast as usual, legs and all.
    void SetPace(float times);

private:
    float _speedFactor = 1, _pace = 1;
};

}  // namespace game

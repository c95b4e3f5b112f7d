#pragma once

#include "battle/rules/actor/Character.h"

namespace game {

/// Somebody who belongs to the camp's scene: a figure that can be touched, and may show itself only to owners of a certain hero.
class PlacedCampCharacter : public Component {
    COMPONENT(PlacedCampCharacter, Component)
public:
    AnimationStateType TouchState() const { return AnimationStateType(touchState); }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    static constexpr int32_t Always = -1;
    int32_t startState = 0;
    int32_t touchState = 0;
    int32_t requireActorType = Always;
    String modelRefName;  // kept loaded while this one is here
};

}  // namespace game

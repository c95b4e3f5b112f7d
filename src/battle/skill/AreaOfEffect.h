#pragma once

#include "battle/skill/ActionArg.h"
#include "battle/skill/Skill.h"
#include "engine/object/Component.h"

namespace game {

/// A place on the ground where a skill goes on working.
class AreaOfEffect : public Component {
    COMPONENT(AreaOfEffect, Component)
public:
    static void Create(IActor& owner, const ActionArg::CreateAoE& arg);
    void UpdateByTime(float seconds);

protected:
    void OnUpdate() override;

private:
    Ref<IActor> _owner;
    const ActionArg::CreateAoE* _arg = nullptr;
    int32_t _skillType = 0;
    float _left = 0, _untilNext = 0;
};

}  // namespace game

#pragma once

#include "battle/show/screen/SkillButtons.h"

namespace game {

/// A skill that came with an awakening: its hero uses it by himself, so it only shows when. Some first gather grit, and then hold out on it
/// for a while.
class UIAutoSkillController : public UIControlActorSkillControllerBase {
    COMPONENT(UIAutoSkillController, UIControlActorSkillControllerBase)
public:
    void Set(game::Skill* skill) override;

protected:
    void UpdateCoolTime(const game::Skill& skill) override;

private:
    Ref<GameObject> objNotReady;  // neither gathered nor spent
    int32_t _gritInvokeIdx = -1;  // the operation that gathers; -1: it needs no grit
    float _gritKeepTime = 0;      // seconds
};

}  // namespace game

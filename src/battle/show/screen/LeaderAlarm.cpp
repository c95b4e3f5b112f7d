#include <cmath>

#include "battle/rules/actor/IActor.h"
#include "battle/rules/stage/Stage.h"
#include "engine/base/Math.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIPanel.h"

namespace game {

/// Nobody falls unseen: when whom the player leads has little health left, the picture's edges turn red, the redder the less he has, and he
/// says so.
class LeaderAlarm : public Component {
    COMPONENT(LeaderAlarm, Component)
protected:
    void OnUpdate() override {
        constexpr float Begins = 0.4f, Worst = 0.1f, Rested = 0.6f, Beat = 7, Calm = 0.75f;
        UIPanel* panel = Object().Get<UIPanel>();
        IActor* hero = Stage::CurrentMode().IsPlayed() && !Stage::CurrentMode().IsEnded() ? Stage::PlayerActor() : nullptr;
        const float left = hero && !hero->IsDead() ? hero->CurHpRatio() : 1;
        const float danger = Clamp01((Begins - left) / (Begins - Worst));
        if (panel) panel->SetAlpha(danger * (Calm + (1 - Calm) * std::sin(float(GetWorld().Clock().time) * Beat)));
        if (left > Rested) hasSaid = false;
        if (danger <= 0 || std::exchange(hasSaid, true)) return;
        hero->Events().Said(*hero, "ui.battle.hurt");
    }

private:
    bool hasSaid = false;
};
MEMBERS(LeaderAlarm)

}  // namespace game

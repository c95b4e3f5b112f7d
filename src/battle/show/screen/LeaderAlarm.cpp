#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/Danger.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "data/tables/SoundTables.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/ui/UIPanel.h"

namespace game {

/// Nobody falls unseen: when whom the player leads has little health left, the picture's edges turn red, the redder the less he has, and he
/// says so. It is heard, once.
class LeaderAlarm : public Component {
    COMPONENT(LeaderAlarm, Component)
protected:
    void OnUpdate() override {
        constexpr float Rested = 0.6f;
        UIPanel* panel = Object().Get<UIPanel>();
        const bool isFought = Stage::CurrentMode().IsPlayed() && !Stage::CurrentMode().IsEnded() && !CutsceneEventManager::IsPlaying();
        IActor* hero = isFought ? Stage::PlayerActor() : nullptr;
        const float danger = hero ? Danger::Of(*hero) : 0;
        if (panel) panel->SetAlpha(danger * Danger::Beat(GetWorld()));
        if (hero && hero->CurHpRatio() > Rested) hasSaid = false;
        if (danger <= 0 || std::exchange(hasSaid, true)) return;
        UISoundTable::PlaySound(UISoundType::Impact_3);
        hero->Events().Said(*hero, "ui.battle.hurt");
    }

private:
    bool hasSaid = false;
};
MEMBERS(LeaderAlarm)

}  // namespace game

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/HitType.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/hud/HudRoot.h"
#include "battle/show/screen/BattleViewController.h"
#include "battle/show/screen/PlayerController.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "ui/OptionalParts.h"

namespace game {

/// Counts what the skills of the hero who is led strike in a row, and what that took.
class UIBattleMeterInfo : public Component {
    COMPONENT(UIBattleMeterInfo, Component)
protected:
    void OnStart() override {
        ActorManager::Instance().ActorAdded.Add(this, [this](IActor& actor) { Follow(actor); });
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor) Follow(*actor);
    }
    void OnUpdate() override {
        constexpr float ActiveTime = 3;
        const IActor* led = Stage::PlayerActor();
        if (hits > 0 && ((time += GetWorld().Clock().delta) >= ActiveTime || led != hero.Get())) End();
        // A rest shows the fight itself, and scenes and the end have the stage to themselves. It stands beside the buttons at once:
        // sliding in from the edge it would cover them just when they are pressed most.
        // What is told there of a live battle comes first.
        const HudRoot* hud = HudRoot::Instance();
        const bool isTaken = hud && labelDamage && hud->Clear(labelDamage->Object().Position()) <= 0;
        const bool wanted = hits >= CountToActivate && !isTaken && PlayerController::Instance().ControlState() == ControlState::Playing &&
                            !BattleViewController::IsOff(BattleViewController::DisablePlayable);
        if (root && root->ActiveSelf() != wanted) root->SetActive(wanted);
    }

private:
    void Follow(IActor& actor) {
        const GameModeType mode = Stage::CurrentMode().Type;
        const bool isAgainstPeople = GameModeUtility::IsFlagPvp(mode) || mode == GameModeType::Dominion || mode == GameModeType::Duel;
        if (actor.ActorType != ActorType::Hero || isAgainstPeople) return;  // there it would lie over who has fallen
        actor.Events().Attack.Add(this, [this](IActor& who, IActor& target, const DamageInfo& info) {
            if (&who == Stage::PlayerActor() && target.ActorType == ActorType::Npc && info.hitType & HitTypeDefine::Skill)
                Count(who, info.amount);
        });
    }
    void Count(IActor& who, int32_t amount) {
        if (hero != &who) End();
        hero = &who;
        time = 0;
        ++hits;
        damage += amount;
        if (hits < CountToActivate) return;
        Write(labelHits, Format("{0}", hits));
        Write(labelDamage, Format("{0:N0}", damage));
        if (!labelHits) return;
        TweenOptions pulse;
        pulse.seconds = 0.18f;
        pulse.ease = Ease::OutCubic;
        labelHits->Object().SetLocalScale(1.5f);
        GetWorld().GetTweens().Scale(labelHits->Object(), {1, 1, 1}, pulse);
    }
    void End() {
        hits = 0;
        damage = 0;
    }

    static constexpr int CountToActivate = 3;
    Ref<GameObject> root;
    Ref<UILabel> labelHits, labelDamage;
    Ref<IActor> hero;
    int hits = 0;
    int64_t damage = 0;
    float time = 0;
};
MEMBERS(UIBattleMeterInfo, root, labelHits, labelDamage)

}  // namespace game

/*
 * Binds the skill buttons of a battle to heroes: a row for the actor in front, a row for his
 * awakened skills, and one button for each further controllable hero of his group, as far as there
 * are buttons. Invalidate finds the actor in front through FindFirst and gives him to Switch,
 * which rebinds the rows. This happens when the controller option changes, when OnUpdate finds
 * that the actor in front is dead, and when other code asks for it. Switch first remembers which
 * skills the group's buttons showed, and SkillFor draws on that memory.
 */
#include "battle/show/screen/UIPlayerController.h"

#include <algorithm>

#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/PlayerController.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(UIPlayerController, skills, nonControlHeroSkills, autoSkills)

void UIPlayerController::OnCreate() { controller = this; }
void UIPlayerController::OnStart() {
    GameOptionManager::Instance().PlayerControllerChanged.Add(this, [](PlayerControllerType) { Invalidate(false); });
    for (const auto& button : nonControlHeroSkills) {
        if (!button) continue;
        button->SelectModeChanged.Add(this, [this](UINonControlActorSkillController& selecting, bool on) {
            // While one hero's skill is being selected his own button has alpha 0.6 and the others
            // 0.2. When the selecting ends all of them return to 1.
            constexpr float Busy = 0.6f, Away = 0.2f;
            for (const auto& other : nonControlHeroSkills)
                if (other) other->SetAlpha(!on ? 1 : other.Get() == &selecting ? Busy : Away);
        });
    }
}

/// Whose buttons stand in front: who is led, or whoever goes ahead while the battle plays itself.
static IActor* FindFirst() {
    const PlayerController& player = PlayerController::Instance();
    const GameMode& rules = Stage::CurrentMode();
    // The group's anchor counts only if the mode supports a controller, runs fully by itself and a
    // group is set. In other cases it is the controlled actor, who may be null; Switch expects
    // that.
    const bool playsItself = rules.IsSupportedController() && rules.AutoBattleMode() == AutoBattleModeType::FullAuto;
    return playsItself && player.ControlGroup() ? player.ControlGroup()->Anchor() : player.ControlActor();
}
void UIPlayerController::Invalidate(bool force) {
    if (!controller) return;
    controller->Object().SetActive(true);
    controller->Switch(FindFirst(), force);
}
void UIPlayerController::OnUpdate() {
    // Who stands in front is read from the first skill button, not from PlayerController. If
    // FindFirst has nobody else to offer, nothing is rebound and the question is asked again in
    // the next update.
    const IActor *first = skills.empty() || !skills[0] ? nullptr : skills[0]->Body(), *now = first && first->IsDead() ? FindFirst() : first;
    if (now && now != first) Invalidate(false);  // he has fallen, and another one goes ahead
}
void UIPlayerController::Hide() {
    if (controller) controller->Object().SetActive(false);
}

void UIPlayerController::Switch(IActor* controlActor, bool force) {
    // The front row's old skills go back to the AI before the buttons change, because afterwards
    // they can no longer be reached from here.
    for (const auto& button : skills)
        if (Skill* skill = button ? button->Skill() : nullptr) skill->AutoUseByAi = true;
    for (const auto& button : nonControlHeroSkills) {
        const Skill* skill = button ? button->Skill() : nullptr;
        if (!skill) continue;
        // The hero's older entry makes way for the new one, and entries whose hero no longer
        // exists go with it. So there is at most one entry for a hero.
        std::erase_if(selectedNonControlHeroSkillTypes, [&](const Chosen& known) { return !known.hero || known.hero == &skill->Body(); });
        selectedNonControlHeroSkillTypes.push_back({&skill->Body(), skill->Type()});
    }
    if (!controlActor) {
        for (const auto& button : nonControlHeroSkills)
            if (button) button->Set(nullptr);
        return;
    }
    const std::vector<Skill*>& own = controlActor->SkillSystem().ControllSkills();
    // Buttons beyond the hero's skills are emptied: with two skills and three buttons the third
    // gets null.
    for (size_t i = 0; i < skills.size(); ++i)
        if (skills[i]) skills[i]->Set(i < own.size() ? own[i] : nullptr);
    const std::vector<Skill*>& awakened = controlActor->SkillSystem().AwkSkills();
    for (size_t i = 0; i < autoSkills.size(); ++i)
        if (autoSkills[i]) autoSkills[i]->Set(i < awakened.size() ? awakened[i] : nullptr);

    std::vector<IActor*> candidates;
    for (const auto& hero : controlActor->Group().Actors())
        if (hero && hero.Get() != controlActor && hero->IsControllable) candidates.push_back(hero.Get());
    std::vector<UINonControlActorSkillController*> free;
    for (const auto& button : nonControlHeroSkills) {
        if (!button) continue;
        // The erase answers whether the button's hero is still a candidate and also takes him off
        // the list, so that he does not get a second button below. When forced it is not reached,
        // and all buttons are dealt out again in the group's order.
        const bool keeps = !force && button->Skill() && std::erase(candidates, button->Body()) > 0;
        if (!keeps) free.push_back(button.Get());
    }
    size_t next = 0;
    // A hero without a fitting skill is passed over and costs no button: with A, B and C waiting,
    // two free buttons and no skill for A, they go to B and C. Once the candidates run out, the
    // remaining buttons are set to null.
    for (UINonControlActorSkillController* button : free) {
        Skill* skill = nullptr;
        while (!skill && next < candidates.size()) skill = SkillFor(*candidates[next++]);
        button->Set(skill);
    }
    // Also of those that stay: who is led may have changed.
    for (const auto& button : nonControlHeroSkills)
        if (Skill* skill = button ? button->Skill() : nullptr) skill->AutoUseByAi = !PlayerController::Instance().ControlActor();
}

/// What the player chose for heroes of his kind, what he showed before, or his greatest. A younger one may not know yet what was chosen.
Skill* UIPlayerController::SkillFor(IActor& hero) {
    const ISkillSystem& skills = hero.SkillSystem();
    const TeamSaveData* save = Session::Instance().TeamSaveData();
    if (Skill* chosen = save ? skills.FindSkill(save->GetCurrentlySelectedFriendSkillByRaceType(hero.Parameter().RaceType())) : nullptr)
        return chosen;
    // FindSkill is asked again because the remembered type need not be among his skills any more;
    // then the ultimate skill is taken.
    for (const Chosen& known : selectedNonControlHeroSkillTypes)
        if (Skill* shown = known.hero == &hero ? skills.FindSkill(known.skillType) : nullptr) return shown;
    return skills.UltimateSkill();
}

}  // namespace game

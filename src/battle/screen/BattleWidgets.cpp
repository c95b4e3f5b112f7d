/*
 * Keeps the hero and skill widgets of a battle in step with what they show. Set binds a widget to
 * its actor or skill, OnUpdate reads the state anew in each frame, and a touch is handed to
 * PlayerController, which does the work.
 */
#include "battle/screen/BattleWidgets.h"

#include "battle/screen/PlayerController.h"
#include "battle/skill/Skill.h"
#include "data/HeroRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"

namespace game {

MEMBERS(UIBattleHero, texturePortrait, barHp, barMp, markLed, markFallen)
METHODS(UIBattleHero, Select)
MEMBERS(UISkillButton, textureIcon, labelCooldown, spriteShade)
METHODS(UISkillButton, Press)

void UIBattleHero::Set(IActor& value) {
    actor = &value;
    const ActorSchema& schema = *value.Parameter().Schema();
    if (texturePortrait) texturePortrait->SetPicture(PortraitTable::Instance().GetTexture(schema.race, schema.costume));
}
void UIBattleHero::Select() {
    // A fallen hero cannot take the lead.
    if (actor && !actor->IsDead()) PlayerController::Instance().ChangePlayer(*actor);
}
void UIBattleHero::OnUpdate() {
    if (!actor) return;
    if (barHp) barHp->Set(actor->CurHpRatio());
    if (barMp) barMp->Set(actor->CurMpRatio());
    if (markLed) markLed->SetActive(actor->IsControlled());
    if (markFallen) markFallen->SetActive(actor->IsDead());
}

void UISkillButton::Set(Skill* skill) {
    Object().SetActive(skill != nullptr);
    if (!skill) return;
    owner = &skill->Body();
    skillType = skill->Type();
    // No countdown gives -1 here, so the label is written afresh for the new skill.
    shown = -1;
    if (textureIcon) textureIcon->SetPicture(SkillIconTable::Instance().GetTexture(skillType, -1, skill->Data().maxGradation));
}
void UISkillButton::Press() {
    // The skill is looked up by its type at each use instead of being kept, so one that is gone is
    // simply not found.
    if (Skill* skill = owner ? owner->SkillSystem().FindSkill(skillType) : nullptr) PlayerController::Instance().UseSkill(*skill);
}
void UISkillButton::OnUpdate() {
    const Skill* skill = owner ? owner->SkillSystem().FindSkill(skillType) : nullptr;
    if (!skill) return;
    // A gauge of 0.25 leaves 0.75 of the icon shaded; from 1 on there is no shade.
    if (spriteShade) spriteShade->SetFillAmount(1 - std::min(1.0f, skill->CoolDownGauge()));
    // Rounded up, so 2.3 seconds show as 3, and the text goes empty when nothing is left.
    const int seconds = int(std::ceil(skill->CoolDownDelay()));
    if (seconds == shown || !labelCooldown) return;
    shown = seconds;
    labelCooldown->SetText(seconds > 0 ? String(std::to_string(seconds)) : String(Empty));
}

}  // namespace game

/*
 * Shows one hero's portrait, bars and marks. Set binds the actor and picks the picture by race and
 * costume; from then on OnUpdate polls the actor, so no event has to reach the widget. Select
 * hands the lead to this hero through PlayerController.
 */
#include "battle/show/screen/BattleWidgets.h"

#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/PlayerController.h"
#include "data/HeroRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"

namespace game {

MEMBERS(UIBattleHero, texturePortrait, barHp, barMp, markLed, markFallen)
METHODS(UIBattleHero, Select)

void UIBattleHero::Set(IActor& value) {
    actor = &value;
    const ActorSchema& schema = *value.Parameter().Schema();
    if (texturePortrait) texturePortrait->SetPicture(PortraitTable::Instance().GetTexture(schema.race, schema.costume));
}
Vec3 UIBattleHero::Face() const { return texturePortrait ? texturePortrait->Object().Position() : Object().Position(); }
void UIBattleHero::Select() {
    // Refused for the dead and under full auto; in semi-auto one may still change the hero.
    if (actor && !actor->IsDead() && Stage::CurrentMode().AutoBattleMode() != AutoBattleModeType::FullAuto)
        PlayerController::Instance().ChangePlayer(*actor);
}
void UIBattleHero::OnUpdate() {
    if (!actor) return;
    if (barHp) barHp->Set(actor->CurHpRatio());
    if (barMp) barMp->Set(actor->CurMpRatio());
    if (markLed) markLed->SetActive(actor->IsControlled());
    if (markFallen) markFallen->SetActive(actor->IsDead());
}

}  // namespace game

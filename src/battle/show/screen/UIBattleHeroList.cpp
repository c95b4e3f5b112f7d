/*
 * Shows heroes one below another and lets the player choose whom he leads. The list makes an
 * element for each hero, up to MaxItem, and moves them towards their places every frame. An
 * element copies its hero's state into its parts every frame, and looks for him again when its
 * reference has gone empty. What choosing an element does is decided by its trait.
 */
#include "battle/show/screen/UIBattleHeroList.h"

#include <algorithm>
#include <limits>

#include "account/team/SquadDescTool.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/Danger.h"
#include "battle/show/screen/PlayerController.h"
#include "data/HeroRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(UIBattleHeroListElem, texPortrait, barHp, barRp, labelLevel, labelAIAggression, labelAITarget, controlState, aliveState, deadState,
        dangerMark, changeState, masterState, disconnectState, labelReviveDuration)
MAY_LACK(UIBattleHeroListElem, labelAIAggression, labelAITarget, changeState, masterState, disconnectState, labelReviveDuration)
METHODS(UIBattleHeroListElem, Select)
MEMBERS(UIBattleHeroList, elem, refHeight, spacing, spacingSelectedTop, selectedScale, unselectedScale, smoothSpeed)

bool UIBattleHeroListElemTrait::CanSendIn(const IActor& hero) {
    const GameMode& mode = Stage::CurrentMode();
    // Also asked in every frame for changeState, so the mark and what choosing him does go by the
    // same condition.
    return hero.IsDead() && mode.SupportChangeDeadActor() && mode.IsPlayed() && !mode.IsEnded() && mode.CanChangeDeadActor(hero);
}

void UIBattleHeroListElemTrait::TellHowToLead() {
    const GameMode& mode = Stage::CurrentMode();
    const String reason = mode.GetReasonWhyCantUseAutoBattleMode(AutoBattleModeType::Manual);
    // The general text is for when Manual could be had; otherwise the mode's own reason is shown,
    // and an empty one says nothing.
    if (mode.CanUseAutoBattleMode(AutoBattleModeType::Manual)) UIAlert::Tell("ui.battle.auto");
    else if (!reason.empty()) UIAlert::Show(reason);
}
void UIBattleHeroListElemTrait::OnSelected(UIBattleHeroListElem& elem) {
    IActor* hero = elem.Actor();
    // Has to come before the next check, which turns every dead hero away.
    if (hero && CanSendIn(*hero)) return Stage::CurrentMode().ChangeActorOnDead(*hero);
    if (!hero || hero->IsDead() || !hero->IsControllable) return;
    if (Stage::CurrentMode().AutoBattleMode() == AutoBattleModeType::FullAuto) return TellHowToLead();
    hero->AISystem().CancelReservedAction(true, true);
    PlayerController::Instance().ChangePlayer(*hero);
}

void UIBattleHeroListElem::Set(IActor& value) {
    // Compared before actorId is overwritten below. A hero who was made anew under the same id
    // keeps his trait; MakeTrait runs only for another one.
    const bool isAnother = actorId.empty() || actorId != value.Parameter().ActorId();
    actor = &value;
    actorId = value.Parameter().ActorId();
    netId = value.NetId;
    if (MakeTrait && isAnother) trait = MakeTrait(value);
    const ActorSchema& schema = *value.Parameter().Schema();
    if (texPortrait) texPortrait->SetPicture(PortraitTable::Instance().GetTexture(schema.race, schema.costume));
    Write(labelLevel, String(std::to_string(value.Parameter().Level())));
    Write(labelAIAggression, SquadDescTool::BuildSquadAIAggressionName(value.AIAggressionTactics));
    Write(labelAITarget, SquadDescTool::BuildSquadAITargetName(value.AITargetTactics));
    // The trait isn't checked here or in OnUpdate, so there has to be one by the end of the first
    // Set.
    trait->Set(*this);
}
const GameObject* UIBattleHeroListElem::FaceObject() const { return texPortrait ? &texPortrait->Object() : &Object(); }

/// Live servers make a hero anew when he gets up, and when their line was lost.
void UIBattleHeroListElem::Find() {
    if (netId != 0) {
        // With a net id only this search counts: if nobody has it yet, the element stays as it is,
        // and OnUpdate asks again in the next frame.
        if (IActor* again = ActorManager::Instance().FindActorByNetId(netId)) Set(*again);
        return;
    }
    const ActorGroup* group = Stage::PlayerGroup();
    if (!group || actorId.empty()) return;
    for (const auto& hero : group->Actors())
        if (hero && hero->Parameter().ActorId() == actorId) return Set(*hero);
}

void UIBattleHeroListElem::ShowCompany(bool isMaster, bool isAway, float untilRevival) {
    if (masterState) masterState->SetActive(isMaster);
    if (disconnectState) disconnectState->SetActive(isAway);
    if (!labelReviveDuration) return;
    // Below 0.05 there is no text, as it would round to 0.0. Then 0.34 reads 0.3, and whole
    // seconds are counted from above: 4.2 reads 5.
    const String text = untilRevival < 0.05f ? String(Empty)
                        : untilRevival < 1   ? Format("{0:F1}", untilRevival)
                                             : Format("{0}", int32_t(untilRevival) + 1);
    if (text == shownDuration) return;
    shownDuration = text;
    labelReviveDuration->SetText(text);
}

void UIBattleHeroListElem::OnUpdate() {
    if (!actor) Find();
    if (!actor) return;
    if (barHp) barHp->Set(actor->CurHpRatio());
    if (barRp) barRp->Set(actor->CurMpRatio());
    if (dangerMark) dangerMark->SetAlpha(Danger::Of(*actor) * Danger::Beat(GetWorld()));
    if (controlState) controlState->SetActive(actor->IsControlled());
    if (aliveState) aliveState->SetActive(!actor->IsDead());
    if (deadState) deadState->SetActive(actor->IsDead());
    if (changeState) changeState->SetActive(UIBattleHeroListElemTrait::CanSendIn(*actor));
    trait->Update(*this);
}

void UIBattleHeroList::Set(const ActorGroup* group) {
    std::vector<IActor*> heroes;
    if (group)
        for (const auto& hero : group->Actors())
            if (hero) heroes.push_back(hero.Get());
    Set(heroes);
}
void UIBattleHeroList::Set(const std::vector<IActor*>& heroes) {
    // Elements are kept only if the count is the same and none of them has gone. The pointers must
    // not be null; the overload for a group leaves those out.
    if (heroes.size() == elems.size() && std::ranges::all_of(elems, [](const auto& known) { return bool(known); })) {
        for (size_t i = 0; i < heroes.size(); ++i) elems[i]->Set(*heroes[i]);  // a finger on one of them stays there
        return;
    }
    for (const auto& elem : elems)
        if (elem) elem->Object().Destroy();
    elems.clear();
    for (IActor* hero : heroes) {
        GameObject* object = elems.size() < MaxItem ? UILoader::Instantiate(elem) : nullptr;
        UIBattleHeroListElem* made = object ? object->Get<UIBattleHeroListElem>() : nullptr;
        if (!made) continue;
        object->SetParent(&Object(), true);
        made->Set(*hero);
        elems.emplace_back(made);
    }
    // One for each element and all at rest, since Lay uses the same index for both. Laying at once
    // then spares new elements the glide from where they were instantiated.
    motions.assign(elems.size(), {});
    Lay(true);
}

void UIBattleHeroList::OnUpdate() { Lay(false); }

void UIBattleHeroList::Lay(bool atOnce) {
    constexpr float NoLimit = std::numeric_limits<float>::max();
    // Unscaled, so that the list keeps gliding while the battle is slowed or stands still.
    const float seconds = GetWorld().Clock().unscaledDelta;
    float down = 0;
    for (size_t i = 0; i < elems.size(); ++i) {
        if (!elems[i]) continue;
        const bool isLed = elems[i]->Actor() && elems[i]->Actor()->IsControlled();
        const float scale = isLed ? selectedScale : unselectedScale, half = refHeight * scale / 2;
        if (isLed) down -= spacingSelectedTop;
        const Vec3 place{0, down - half, 0}, size{scale, scale, scale};
        // With refHeight 100, spacing 10, spacingSelectedTop 20 and scales of 1.2 and 1, a led
        // hero on top has his middle at -80 and leaves down at -150; the next one is at -200 and
        // leaves -260. The height is then 260, the last spacing included.
        down -= 2 * half + spacing;
        GameObject& object = elems[i]->Object();
        if (atOnce) {
            object.SetLocalPosition(place);
            object.SetLocalScale(size);
            continue;
        }
        // Skipped once it has arrived. Till then `way` and `growth` carry the speed of SmoothDamp
        // from frame to frame.
        if (object.LocalPosition() != place)
            object.SetLocalPosition(SmoothDamp(object.LocalPosition(), place, motions[i].way, smoothSpeed, NoLimit, seconds));
        if (object.LocalScale() != size)
            object.SetLocalScale(SmoothDamp(object.LocalScale(), size, motions[i].growth, smoothSpeed, NoLimit, seconds));
    }
    height = -down;
}

}  // namespace game

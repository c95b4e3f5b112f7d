/*
 * Shows a squad with its name, powers, leader and cards. OnRefresh fills the labels and the leader
 * and leaves the cards to ShowHeroes, which lets UsableActorListElemConfig choose their size.
 * Slots hold only the ids of heroes, so each id is looked up in the team that the parameter names,
 * or else in the player's own.
 */
#include "screens/parts/team/UISquadInfo.h"

#include "account/team/Session.h"
#include "account/team/SquadDescTool.h"
#include "account/team/SquadSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/MissionRecords.h"
#include "engine/object/MayLack.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UILabel.h"
#include "ui/OptionalParts.h"

namespace game {

RECORD_IN(UISquadInfo, ActorListElemConfig, minActorNum, maxActorNum, elemPrefab, gridWidth)
MEMBERS(UISquadMemberList)
MEMBERS(UISquadInfo, labelName, labelBattlePower, labelBattlePowerOnlyMainActors, labelBattlePowerOnlyBreakIntoActors,
        labelSurvivalPvpDefaultScore, leaderInfo, actorList, actorListElemConfigs, nullActorPadding)
MAY_LACK(UISquadInfo)

static void Say(const Ref<UILabel>& label, const String& text) { Write(label, text); }

void UISquadInfo::OnRefresh() {
    const Ptr<UISquadInfoSource> source = Source();
    Say(labelName, SquadDescTool::BuildSquadName(source ? source->squadIdx : 0));
    if (!source || !source->squadSchema) {
        Say(labelBattlePower, "0");
        // An ActorSchema without content stands for nobody, here and in the cards.
        if (leaderInfo) leaderInfo->SetSource(std::make_shared<ActorSchema>());
        if (actorList) actorList->SetSourceList(Empty).Renew();  // another squad may have stood here
        return;
    }
    const SquadSchema& squad = *source->squadSchema;
    // The cast gives null for a missing parameter and for one of another type; both lead to the
    // player's own team.
    const auto* param = dynamic_cast<const UISquadInfoParam*>(Param().get());
    const TeamSchema& team = param && param->teamSchema ? *param->teamSchema : Team();
    Say(labelBattlePower, Format("{0:N0}", team.CalcSquadBattlePower(source->squadIdx, &source->actorBuffOps)));
    // The label is tested first, so a layout without it doesn't pay for the calculation.
    if (labelBattlePowerOnlyMainActors)
        Say(labelBattlePowerOnlyMainActors,
            Format("{0:N0}", team.CalcSquadBattlePowerOnlyMainActors(source->squadIdx, &source->actorBuffOps)));
    if (labelBattlePowerOnlyBreakIntoActors) {
        const int32_t power = team.CalcSquadBattlePowerOnlyBreakIntoActors(source->squadIdx, &source->actorBuffOps);
        // Below 1 the label is emptied, so no "(+0)" stands beside the power; 250 is written as
        // "(+250)".
        Say(labelBattlePowerOnlyBreakIntoActors, power < 1 ? String(Empty) : Format("(+{0:N0})", power));
    }
    if (labelSurvivalPvpDefaultScore) {
        List<Ptr<ActorSchema>> heroes = Empty;
        // Empty slots, and ids that the team doesn't know, don't enter the score.
        for (const auto& slot : squad.slots)
            if (const auto hero = slot ? team.FindActor(slot->actorId) : nullptr) heroes.push_back(hero);
        Say(labelSurvivalPvpDefaultScore, Format("{0:N0}", StageRows().CalcSurvivalPvpDefaultScore(heroes)));
    }
    // The equipment preset follows from the type of the squad; ShowHeroes derives the same one for
    // the cards.
    const auto preset = int32_t(EquipPresetIdxUtil::GetEquipPresetIdxBySquadType(SquadSchemaUtil::GetSquadType(source->squadIdx)));
    if (leaderInfo) {
        const Ptr<SquadSlotSchema> leader = squad.GetControlActor();
        const Ptr<ActorSchema> hero = leader ? team.FindActor(leader->actorId) : nullptr;
        leaderInfo->SetSource(hero ? hero : std::make_shared<ActorSchema>(), UIActorInfoParam::Own(preset));
    }
    if (actorList) ShowHeroes(team);
}

const UISquadInfo::ActorListElemConfig* UISquadInfo::UsableActorListElemConfig() const {
    if (!Source()) return nullptr;
    const int32_t most = SquadSchemaUtil::GetMaxActorNumInSquad(Source()->squadIdx, Source()->stageData);
    // What counts is how many may go, not how many are in the squad. The first fitting entry wins:
    // with ranges 1 to 5 and 5 to 10, a limit of five takes the first.
    for (const auto& config : actorListElemConfigs)
        if (config && most >= config->minActorNum && most <= config->maxActorNum) return config.get();
    return nullptr;
}

void UISquadInfo::ShowHeroes(const TeamSchema& team) {
    const Ptr<SquadSchema> squad = Source()->squadSchema;
    if (const ActorListElemConfig* config = UsableActorListElemConfig()) {
        // The list is cleared before its card changes, so that no element made from the former
        // card remains. If no entry fits, card and width stay as they are.
        actorList->Clear();
        actorList->SetCard(config->elemPrefab);
        if (UIGrid* grid = actorList->Grid()) grid->cellWidth = config->gridWidth;
    }
    List<Ptr<ActorSchema>> heroes = Empty;
    for (const auto& slot : squad->slots) {
        const Ptr<ActorSchema> hero = slot ? team.FindActor(slot->actorId) : nullptr;
        // Of three slots with the middle one empty, padding makes three cards with a blank
        // between, and no padding makes two.
        if (hero || nullActorPadding) heroes.push_back(hero ? hero : std::make_shared<ActorSchema>());
    }
    const int32_t squadIdx = Source()->squadIdx;
    // Set before the list is renewed, so that the new elements pass through it. Squad and index
    // are captured by value and stay valid if the source changes meanwhile.
    actorList->postProcessor = [squad, squadIdx](UIActorListElem& element) {
        const auto slot = element.Source() ? squad->FindSquadSlotByActorId(element.Source()->_id) : nullptr;
        // Without a slot both tactics go back to 0, so a reused element doesn't keep those of
        // another hero.
        element.AIAggressionTactics = slot ? slot->aiAggressionTactics : 0;
        element.AITargetTactics = slot ? slot->aiTargetTactics : 0;
        element.squadIdx = squadIdx;
        element.SetParamOnly(
            UIActorInfoParam::Own(int32_t(EquipPresetIdxUtil::GetEquipPresetIdxBySquadType(SquadSchemaUtil::GetSquadType(squadIdx)))));
    };
    actorList->SetSourceList(heroes).Renew();
}

}  // namespace game

/*
 * Decides whether a squad may fight a step of a manor and leads it into the battle: the rules come
 * first, then the question about a full bag, then the server, whose answer updates the account and
 * fills the battle's parameters. The other functions choose the squad whose turn it is and tell
 * why a series has to stop. No state is kept here; each call reads the team's data and the clock
 * anew. After StartBattle returns, the rest runs in callbacks.
 */
#include "screens/manor/StartManorDefenseBattleUtil.h"

#include "account/adventure/ExpeditionUtil.h"
#include "account/adventure/MissionSchemaUtil.h"
#include "account/modes/ManorDeals.h"
#include "account/team/Session.h"
#include "account/team/SquadSchemaUtil.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/manor/GameMode_ManorDefense.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ManorDataUtil.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/record/Copy.h"
#include "screens/manor/ManorDefenseView.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "screens/parts/hero/HeroPower.h"
#include "server/AskServer.h"
#include "server/requests/ManorRequests.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

// Null while there are no balance rows, or when they don't hold this manor.
const ManorData* Find(int32_t manorType) {
    const ManorDefenseBalanceData* rows = BalanceManager::GetManorDefenseBalanceData();
    return rows ? rows->FindManor(manorType) : nullptr;
}
const StageData* StageOf(int32_t manorType, int32_t degree) {
    const ManorData* manor = Find(manorType);
    return manor ? RowOf::Stage(ManorDataUtil::GetStageId(*manor, degree)) : nullptr;
}
bool IsInReport() { return ViewLoader::Instance().CurrentViewType() == ViewType::ReportView; }

/// With a full bag the player may go all the same. False: he is asked.
bool AskAboutBags(const StageData& stage, Func<void()> goOn) {
    // With room in the bag goOn runs before this returns; otherwise it runs later from the popup,
    // and only if the player accepts the overflow. It is copied into that callback, so it must not
    // refer to locals of the caller.
    GameResources notAppliable;
    if (ViewCommonUtil::CheckBagSpace(stage, notAppliable)) {
        goOn();
        return true;
    }
    using Popup = GameResourceNotAppliablePopupUtil;
    Popup::Show(notAppliable, Popup::RewardOption::CanBattle, [goOn](Popup::Result result) {
        if (result == Popup::Result::OverflowInventory) goOn();
    });
    return false;
}

}  // namespace

void StartManorDefenseBattleUtil::OfferEnergy() {
    // Marks the page of the manors' screen, if there is one, to show this popup again. From the
    // report no such mark is passed on.
    const auto keep = [] {
        if (auto* page = ViewLoader::Instance().GetViewParam<ManorDefenseViewParam>(ViewType::ManorDefenseView))
            page->showGameResourceLocationInfoPopup = true;
    };
    UIGameResourceLocationInfoPopup::Show(Localizer::LT("code.startmanordefensebattleutil.2"), !IsInReport(), GameResourceType::Energy,
                                          IsInReport() ? Func<void()>() : keep, nullptr);
}

bool StartManorDefenseBattleUtil::CanStartBattle(int32_t manorType, int32_t degree, int32_t squadIdx, bool showMsg) {
    using enum ManorDeals::Obstacle;
    // This also guards the dereference of Find below: without a manor there is no stage either.
    if (!StageOf(manorType, degree)) return false;
    const ManorDeals::Obstacle obstacle = ManorDeals::ToStart(Team(), *Find(manorType), degree, squadIdx, Now());
    // Without showMsg the answer is silent, so a screen can ask it just to set the state of a
    // button.
    if (obstacle == None || !showMsg) return obstacle == None;
    if (obstacle == NoEnergy) OfferEnergy();
    else
        UIAlert::Refuse(obstacle == Closed       ? "code.startmanordefensebattleutil.6"
                        : obstacle == StepLocked ? "code.startmanordefensebattleutil.1"
                        : obstacle == NoHeroes   ? "code.startmanordefensebattleutil.4"
                                                 : "code.startmanordefensebattleutil.5");
    return false;
}

bool StartManorDefenseBattleUtil::StartBattle(int32_t manorType, int32_t degree, int32_t squadIdx, bool doContinuousBattle,
                                              const Ptr<BattleViewOutput>& battleViewOutput) {
    // Has to come first: the stage is dereferenced next, and only a passed check proves that it
    // exists.
    if (!CanStartBattle(manorType, degree, squadIdx, true)) return false;
    const StageData& stage = *StageOf(manorType, degree);
    // Everything is captured by value, because this runs when the server answers, after
    // StartBattle has returned.
    const auto begin = [=](const GameRequest::StartManorDefenseBattle::ResponseData& answer) {
        ManorDefenseSchema& own = *Team().GetManorDefense();
        // Read before Follow brings the answer into the account, so that it tells the tries left
        // before this battle. With 1 left the manor is saved as going on; with 0 left, 0 is saved.
        const bool costsTry = own.GetRemainedBattleCount(Now()) > 0;
        if (TeamSaveData* saved = Session::Instance().TeamSaveData()) saved->SetManorGoingOn(costsTry ? manorType : 0);
        ManorDeals::Follow(own, manorType, *answer.manorDefense, *answer.manor);
        ManorSchema& manor = *own.GetManor(manorType);

        const auto battle = std::make_shared<ManorBattle>();
        battle->manor = Find(manorType);
        // The battle gets a copy of the layout, apart from the one in the account.
        battle->layout = Clone(*manor.GetLayout(degree));
        // A slot of 0 is free and is skipped, as is a hand that isn't found among the hired.
        for (const int32_t hand : manor.mercSlots)
            if (const auto posted = hand ? own.FindMercenary(hand) : nullptr) battle->hands.push_back(posted);
        const Ptr<BattleViewParam> param = ManorBattle::ParamOf(battle);
        param->battleSeed = answer.battleSeed;
        param->squadIdx = squadIdx;
        param->battleViewOutput = battleViewOutput;
        param->doContinuousBattle = doContinuousBattle;
        UISoundTable::PlaySound(UISoundType::BattleStart);
        // From the report the battle takes the place of the current view; from elsewhere it is
        // pushed on top of it.
        if (IsInReport()) ViewLoader::Instance().ChangeCurrent(ViewType::BattleView, param, Unasked());
        else ViewLoader::Instance().Push(ViewType::BattleView, param);
    };
    // True means that the request was handed over, not that it was granted. The stage's id is
    // copied, as the popup may be answered much later.
    return AskAboutBags(stage, [manorType, stageId = stage.stageId, begin] {
        AskServer<GameRequest::StartManorDefenseBattle>({manorType, stageId}, begin);
    });
}

String StartManorDefenseBattleUtil::CostOfNext() {
    if (Team().GetManorDefense()->GetRemainedBattleCount(Now()) < 1) return Localizer::LT("code.uimanorinfo.5");
    return Format("{0}", ManorDefenseRows().energyCost);
}

bool StartManorDefenseBattleUtil::IsAway(int32_t manorType, int32_t squadIdx) {
    // Squads of a manor are numbered from 1 here: if its first index were 40, squad 42 would be
    // number 3.
    const int32_t number = squadIdx - SquadSchemaUtil::GetManorDefenseSquadIdx(manorType, 0) + 1;
    const auto expedition = Team().GetExpedition(ExpeditionSchemaUtil::MakeUidOfManorDefense(manorType, number));
    // No expedition, or one in any state but Started, counts as being at home.
    return expedition && ExpeditionUtil::GetExpeditionState(Team(), *expedition, Now()) == ExpeditionState::Started;
}

/// After midnight those who are still out count as rested, too.
int32_t StartManorDefenseBattleUtil::GetAvailableSquadIdx(int32_t manorType, int32_t squadIdx) {
    // The account must already have this manor, as the pointer isn't checked.
    const List<String> used = Team().GetManorDefense()->GetManor(manorType)->GetUsedActorIds(Now());
    const List<int32_t> all = SquadSchemaUtil::GetManorDefenseSquadIdxList(manorType);
    const auto find = [&](auto fits) {
        for (const int32_t idx : all) {
            const Ptr<SquadSchema> squad = fits(idx) ? Team().GetSquad(idx) : nullptr;
            if (squad && !SquadSchemaUtil::IsEmptySquad(*squad) && !SquadSchemaUtil::HasAnyUsedActorInSquad(*squad, used) &&
                !IsAway(manorType, idx))
                return idx;
        }
        return -1;
    };
    // Two rounds over the same list: with squads 10, 11 and 12 and squadIdx 11, 12 is tried first,
    // then 10, and 11 itself last. With -1 the first round covers them all.
    const int32_t later = find([squadIdx](int32_t idx) { return idx > squadIdx; });
    return later >= 0 ? later : find([squadIdx](int32_t idx) { return idx <= squadIdx; });
}

bool StartManorDefenseBattleUtil::IsAnybodyRested(int32_t manorType) {
    // The best power among those not yet used; 0 means that nobody is left.
    return HeroPower::OfBest(1, 0, Team().GetManorDefense()->GetManor(manorType)->GetUsedActorIds(Now())) > 0;
}
int32_t StartManorDefenseBattleUtil::WhoseTurnItIs(int32_t manorType, int32_t squadIdx) {
    // One less, so that the search, which looks for greater indices first, begins with squadIdx
    // itself.
    const int32_t next = GetAvailableSquadIdx(manorType, squadIdx - 1);
    if (next >= 0) return next;
    // An empty squad, or one that doesn't exist yet, is offered only while somebody rested could
    // fill it. Failing that, the index asked about comes back, though that squad may not be able
    // to fight.
    for (const int32_t idx : IsAnybodyRested(manorType) ? SquadSchemaUtil::GetManorDefenseSquadIdxList(manorType) : List<int32_t>(Empty))
        if (const Ptr<SquadSchema> squad = Team().GetSquad(idx); !squad || SquadSchemaUtil::IsEmptySquad(*squad)) return idx;
    return squadIdx;
}

ContinuousBattleBrokenType StartManorDefenseBattleUtil::GetContinuousBattleBrokenType(bool isCleared, int32_t manorType,
                                                                                      const StageData& stage) {
    using enum ContinuousBattleBrokenType;
    const ManorData* manor = Find(manorType);
    // The first reason that applies wins: a lost battle without energy left is a Defeat, not
    // NoEnergy. The test for a missing manor must stay ahead of IsOpen, which dereferences it.
    if (!isCleared) return Defeat;
    if (!manor) return Error;
    if (!ManorDataUtil::IsOpen(*manor, Now())) return NotOpenTime;
    if (Team().GetManorDefense()->GetRemainedBattleCount(Now()) < 1) return NoBattleCount;
    // Any squad of the manor will do here, not just the one that fought last.
    if (GetAvailableSquadIdx(manorType, -1) < 0) return NoUsableSquad;
    if (Team().GetCurEnergy(Now()) < ManorDefenseRows().energyCost) return NoEnergy;
    GameResources notAppliable;
    return ViewCommonUtil::CheckBagSpace(stage, notAppliable) ? None : NoBagSpace;
}

}  // namespace game

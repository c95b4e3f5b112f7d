/*
 * Runs the tab where a manor, one of its steps and a squad are chosen and a battle begins.
 * ChooseManor sets _manor and _squad and fills the lists; the OnSelected methods write what is
 * picked there to Param, for the way back. Refresh works out labels and switches anew from _manor,
 * _degree and _squad, so it can follow a change of any of them. Timers renew the lists when a
 * squad comes home or the battles are reset, and OnExit ends them. Begin hands over a
 * BattleViewOutput, which OnEnter evaluates on the way back.
 */
#include "screens/manor/ManorDefenseViewContextManorList.h"

#include <algorithm>

#include "account/adventure/MissionSchemaUtil.h"
#include "account/modes/ManorDeals.h"
#include "account/modes/ManorDefenseDescTool.h"
#include "account/modes/StageRank.h"
#include "account/team/Session.h"
#include "account/team/SquadDescTool.h"
#include "account/team/SquadSchemaUtil.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ManorDataUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/record/Copy.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/manor/ManorPopups.h"
#include "screens/manor/ManorTowerLayoutView.h"
#include "screens/manor/MercenarySlotView.h"
#include "screens/manor/StartManorDefenseBattleUtil.h"
#include "screens/mission/UIBattleContinuousInfo.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/parts/menu/UIContentsNoticePopup.h"
#include "screens/parts/mission/MissionViewParams.h"
#include "screens/parts/team/SquadViewParam.h"
#include "screens/team/ShownPower.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/ManorRequests.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

MEMBERS(UIManorListElem, labelName, labelRemainedTime, texBannerImage, switcherByIsAlwaysOpen)
MEMBERS(UIManorList)
MEMBERS(UIManorSquadListElem, labelNumber, switcherByState)
MEMBERS(UIManorSquadList)
MEMBERS(ManorDefenseViewContextManorList, manorList, degreeList, squadList, rewardList, labelName, labelRemainedResetTime,
        labelRemainedBattleCnt, labelCost, labelMercenarySlotState, labelEnergyCost, labelSquadPower, switcherCanDoBattle,
        switcherCanDoContinuousBattle, switcherHasSquad, switcherByHasRemainedBattleCnt, switcherCanChoose, switcherMaySend)
METHODS(ManorDefenseViewContextManorList, OnSelectedManorListElem, OnSelectedDegreeListElem, OnSelectedSquad, StartBattle,
        StartContinuousBattle, MoveToSquadView, MoveToLayoutView, MoveToMercenarySlotView, MoveToExpeditionView, ShowRanking, ShowRulePopup)

// ---- manors on strings ----

void UIManorListElem::OnRefresh() {
    const ManorData* data = Source() ? Source()->CachedData() : nullptr;
    if (!data) return;
    Write(labelName, ManorDefenseDescTool::BuildManorName(data->type));
    if (texBannerImage) texBannerImage->SetPicture(Format("poster/Tex_ManorDefense_Banner_{0}.jpg", data->type));
    const bool isAlwaysOpen = ManorDataUtil::IsAlwaysOpen(*data);
    Switch(switcherByIsAlwaysOpen, isAlwaysOpen);
    if (isAlwaysOpen) return;
    const bool isOpen = ManorDataUtil::IsOpen(*data, Now());
    // While open, the time runs to the end of the current range; while closed, to the start of the
    // next. If now is 1000 and the range ends at 1600, 600 is left.
    const int64_t until = isOpen ? PlanSchemaUtil::GetContinuousTimeRange(data->openPlan.get(), Now()).end
                                 : PlanSchemaUtil::GetNextTimeRangeOfPlan(data->openPlan.get(), Now()).start;
    Write(labelRemainedTime,
          Localizer::LTFormat(isOpen ? "code.uimanorinfo.3" : "code.uimanorinfo.4", TimeFormatter::GetRemainTimeString(until - Now())));
}

void UIManorSquadListElem::OnRefresh() {
    if (!Source()) return;
    // Places count from 0, the numbers on the screen from 1.
    Write(labelNumber, Format("{0}", Source()->place + 1));
    if (switcherByState) switcherByState->Switch(Source()->state);
}

// ---- one of them ----

void ManorDefenseViewContextManorList::OnEnter() {
    const ManorData* wanted = ManorDefenseRows().FindManor(Param()->manorType);
    // A manor in Param that isn't found, such as the -1 of no choice, gives way to the house last
    // looked at. This has to run first: ChooseManor still needs battleViewOutput, which
    // ShowWhatHasOpened takes away, and it sets the _manor that the others read.
    ChooseManor(wanted ? wanted->type : View()->ManorType());
    WatchReset();
    ShowWhatHasOpened();
    // The flag is taken out, so the offer is made once, and not if something other than energy
    // stands in the way.
    if (std::exchange(Param()->showGameResourceLocationInfoPopup, false) &&
        ManorDeals::ToStart(Team(), Manor(), _degree, GetSquadIdx(), Now()) == ManorDeals::Obstacle::NoEnergy)
        StartManorDefenseBattleUtil::OfferEnergy();
}
// The callbacks of the timers hold a plain this, so they mustn't outlast the stay on this tab.
void ManorDefenseViewContextManorList::OnExit() { TimeEventSystem::Attach(Object()).Clear(); }

void ManorDefenseViewContextManorList::OnSelectedManorListElem(UIManorListElem& elem) {
    // Step and squad were chosen for the manor before; at -1 ChooseManor looks for fitting ones.
    Param()->degree = Param()->squadSubIdx = -1;
    ChooseManor(elem.Source()->type);
}

void ManorDefenseViewContextManorList::ChooseManor(int32_t manorType) {
    const Ptr<ManorDefenseSchema> own = Team().GetManorDefense();
    _manor = own->GetManor(manorType);
    Param()->manorType = manorType;
    Write(labelName, ManorDefenseDescTool::BuildManorName(manorType));
    List<Ptr<ManorSchema>> others = Empty;
    for (const auto& manor : ManorDefenseRows().manors)
        if (manor->type != manorType) others.push_back(own->GetManor(manor->type));
    if (manorList) manorList->SetSourceList(others).Renew();

    // No choice, -1, becomes the first place, and a place beyond the last becomes the last.
    _squad = std::clamp(Param()->squadSubIdx, 0, ManorDefenseRows().maxBattleCnt - 1);
    const int32_t first = SquadSchemaUtil::GetManorDefenseSquadIdx(manorType, 0);
    // Without a choice, or after a battle, WhoseTurnItIs names the squad. It deals in the
    // company's squad numbers, so first is added and taken off again: if first were 20 and place 1
    // is asked about, an answer of 22 means place 2.
    if (Param()->squadSubIdx < 0 || Param()->battleViewOutput)
        _squad = StartManorDefenseBattleUtil::WhoseTurnItIs(manorType, first + _squad) - first;
    // _squad has to be settled before this, because FittingDegree needs its squad number.
    RenewSteps();
    RenewSquads();
    KeepTowers();
}

/// The hardest open step that the company's best are up to; otherwise the first.
int32_t ManorDefenseViewContextManorList::FittingDegree() const {
    const int32_t last = int32_t(Manor().degrees.size()) - 1;
    const int32_t own = HeroPower::OfBest(size_t(SquadSchemaUtil::GetMaxActorNumInSquad(GetSquadIdx(), GetStageData())));
    // _manor->degree counts the steps already held, and so is also the first one not held. With
    // ten of ten held it is 10, and last brings it back to 9. An answer below 0 becomes the first
    // step.
    return std::max(0, ExpeditionSchemaUtil::GetManorDefenseExpeditionDegree(_manor->type, std::min(_manor->degree, last), own + 1));
}

void ManorDefenseViewContextManorList::RenewSteps() {
    List<Ptr<UIDegreeInfoSource>> steps = Empty;
    for (const auto& row : Manor().degrees) {
        const auto step = std::make_shared<UIDegreeInfoSource>();
        const StageData* stage = RowOf::Stage(row->stageId);
        const int32_t wholeId = Manor().achievementBeginId;  // held once without losing anything
        // A manor's achievements follow each other by step: if the first were 500, step 2 would
        // have 502. Without a first one no step counts as perfect.
        const bool isPerfect = wholeId > 0 && Team().FindAchievementValueById(wholeId + row->degree) != 0;
        step->name = ManorDefenseDescTool::BuildManorDegreeName(row->degree);
        // With three steps held, 0 to 2 are cleared, 3 is open and those from 4 on are locked,
        // unless the manor opens them all.
        step->locked = !ManorDataUtil::IsUnlockAllDegree(Manor()) && _manor->degree < row->degree;
        step->cleared = row->degree < _manor->degree;
        step->degree = row->degree;
        step->stageData = stage;
        step->rank = isPerfect && stage ? StageRank::GetPerfectRank(*stage) : 0;
        step->desc = step->locked ? Localizer::LTFormat("ui.manor.first", row->degree)
                     : isPerfect  ? Localizer::LT("ui.manor.whole")
                                  : Localizer::LTFormat("ui.manor.asks", row->life, stage ? AdvisedPower(*stage) : 0);
        steps.push_back(step);
    }
    // The hardest stands at the top, so a step's place in the list isn't its number; the selection
    // below compares degree instead.
    std::ranges::sort(steps, [](const auto& a, const auto& b) { return a->degree > b->degree; });
    const TeamSaveData* saved = Session::Instance().TeamSaveData();
    // A choice kept in Param goes first, then the step last fought at if the manor has been held,
    // then what fits the company's strength.
    _degree = Param()->degree >= 0                         ? Param()->degree
              : saved && saved->HasHeldManor(_manor->type) ? saved->LoadLastBattleManorDefense(_manor->type)
                                                           : FittingDegree();
    // A remembered step may lie beyond what is open. The clamp after it is for a manor held
    // throughout, where 10 of 10 becomes 9.
    if (!ManorDataUtil::IsUnlockAllDegree(Manor())) _degree = std::min(_degree, _manor->degree);
    _degree = std::clamp(_degree, 0, int32_t(steps.size()) - 1);
    degreeList->SetSourceList(steps).Renew();
    degreeList->SelectAndFocus([this](UIDegreeListElem& elem) { return elem.Source()->degree == _degree; });
}
void ManorDefenseViewContextManorList::OnSelectedDegreeListElem(UIDegreeListElem& elem) {
    // Param keeps it, so that the next RenewSteps comes to the same step.
    Param()->degree = _degree = elem.Source()->degree;
    Refresh();
}

String ManorDefenseViewContextManorList::StateOf(int32_t place) const {
    const Ptr<SquadSchema> squad = Team().GetSquad(SquadSchemaUtil::GetManorDefenseSquadIdx(_manor->type, place));
    // Being away is asked first and outweighs the rest. The words returned here also drive the
    // switcher of the list and are compared in WriteSquad, so they have to change together.
    if (IsAway(place)) return "Away";
    if (!squad || SquadSchemaUtil::IsEmptySquad(*squad)) return "Empty";
    const bool isForScore = Team().GetManorDefense()->GetRemainedBattleCount(Now()) < 1;  // then whoever has fought may go again
    // One hero who has fought is enough to make the whole squad rest.
    return !isForScore && SquadSchemaUtil::HasAnyUsedActorInSquad(*squad, _manor->GetUsedActorIds(Now())) ? "Rests" : "Ready";
}
void ManorDefenseViewContextManorList::RenewSquads() {
    List<Ptr<UIManorSquadSource>> squads = Empty;
    for (int32_t i = 0; i < ManorDefenseRows().maxBattleCnt; ++i) squads.push_back(std::make_shared<UIManorSquadSource>(i, StateOf(i)));
    squadList->SetSourceList(squads).Renew();
    squadList->Select([this](UIManorSquadListElem& elem) { return elem.Source()->place == _squad; });
    WatchRoad();
}
/// A squad that comes home can hold the door.
void ManorDefenseViewContextManorList::WatchRoad() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    for (int32_t i = 0; i < ManorDefenseRows().maxBattleCnt; ++i) {
        const String name = Format("Road_{0}", i);
        times.RemoveEventByName(name);  // may be another manor's
        if (!IsAway(i)) continue;
        // Expeditions count the squads from 1, so place 0 is asked for as 1.
        const Ptr<ExpeditionSchema> road = Team().GetExpedition(ExpeditionSchemaUtil::MakeUidOfManorDefense(_manor->type, i + 1));
        // One past the end, so that the squad's time is over when the list is renewed: an end at
        // 1600, seen from 1000, gives 601.
        times.SetTimeout(name, TimeEventPriority::Medium, road->endTime + 1 - Now())
            .SetOnUpdate([this, i](int64_t) {
            // Each squad on the road has a timer, but the label belongs to the chosen one.
            if (i == _squad) WriteSquad();
        }).SetOnTime([this](int64_t) {
            // Leads back to WatchRoad, which removes this timer by its name and sets those still
            // needed.
            RenewSquads();
            return TimeEventOnTimeResult::KeepRunning;
        });
    }
}
bool ManorDefenseViewContextManorList::IsAway(int32_t place) const {
    return StartManorDefenseBattleUtil::IsAway(_manor->type, SquadSchemaUtil::GetManorDefenseSquadIdx(_manor->type, place));
}
void ManorDefenseViewContextManorList::OnSelectedSquad(UIManorSquadListElem& elem) {
    Param()->squadSubIdx = _squad = elem.Source()->place;
    // A squad on the road can't stand before the house, so -1 leaves the place empty.
    View()->ShowManor(_manor->type, IsAway(_squad) ? -1 : GetSquadIdx());
    Refresh();
}

// ---- what is chosen ----

int32_t ManorDefenseViewContextManorList::GetSquadIdx() const { return SquadSchemaUtil::GetManorDefenseSquadIdx(_manor->type, _squad); }
const StageData* ManorDefenseViewContextManorList::GetStageData() const {
    // There may be no such row, which is why Refresh, WriteSquad and MoveToSquadView ask before
    // they use it.
    return RowOf::Stage(ManorDataUtil::GetStageId(Manor(), _degree));
}
bool ManorDefenseViewContextManorList::CanRepeat() const {
    // Repeating needs a battle that still counts and a step already held: with three held, 0 to 2.
    // Where all steps are open, the battle alone is enough.
    return Team().GetManorDefense()->GetRemainedBattleCount(Now()) > 0 &&
           (ManorDataUtil::IsUnlockAllDegree(Manor()) || _degree < _manor->degree);
}

void ManorDefenseViewContextManorList::Refresh() {
    const int32_t left = Team().GetManorDefense()->GetRemainedBattleCount(Now());
    // Three cases: no battle is left, somebody rested can use one, or there are battles but nobody
    // rested to fight them.
    const char* battles = left == 0 ? "ui.manor.left" : IsAnybodyRested() ? "ui.manor.leftonce" : "ui.manor.leftrest";
    Write(labelRemainedBattleCnt, Localizer::LTFormat(battles, left, ManorDefenseRows().maxBattleCnt));
    Write(labelCost,
          Localizer::LTFormat("ui.manor.of", _manor->GetLayout(_degree)->GetCurrentCost(), ManorDataUtil::GetMaxCost(Manor(), _degree)));
    // Free slots are taken off the whole, so what is written is the number filled: of 5 with 2
    // free, 3.
    Write(labelMercenarySlotState,
          Localizer::LTFormat("ui.manor.of", ManorDefenseRows().mercenarySlotCount - _manor->GetAssignableMercenarySlotCount(),
                              ManorDefenseRows().mercenarySlotCount));
    Write(labelEnergyCost, StartManorDefenseBattleUtil::CostOfNext());
    // The false asks about a single battle; StartContinuousBattle asks the same with true.
    const bool canBattle = !IsAway(_squad) && StartManorDefenseBattleUtil::CanStartBattle(_manor->type, _degree, GetSquadIdx(), false);
    const Ptr<SquadSchema> squad = Team().GetSquad(GetSquadIdx());
    const bool hasSquad = squad && !SquadSchemaUtil::IsEmptySquad(*squad);
    Switch(switcherHasSquad, hasSquad);
    Switch(switcherMaySend, hasSquad && (_manor->degree > 0 || ManorDataUtil::IsUnlockAllDegree(Manor())));  // where one has won oneself
    WriteSquad();
    Switch(switcherCanChoose, IsAnybodyRested());
    Switch(switcherByHasRemainedBattleCnt, left > 0);  // after them one fights for the score alone
    Switch(switcherCanDoBattle, canBattle);
    Switch(switcherCanDoContinuousBattle, canBattle && CanRepeat());
    // Rewards tagged as hidden are kept off the list.
    List<Ptr<RewardGenData>> rewards = Empty;
    if (const StageData* stage = GetStageData())
        for (const auto& reward : stage->rewardGens)
            if (reward->tag != int32_t(GameResourceTag::Hidden)) rewards.push_back(reward);
    if (rewardList) rewardList->SetSourceList(rewards).Renew();
}

/// How strong they are, or why they can't go now.
void ManorDefenseViewContextManorList::WriteSquad() {
    const String state = StateOf(_squad);
    // An empty squad has no branch of its own and comes to the last one, as a ready one does.
    // WatchRoad calls this again while the chosen squad is away, so the time is seen running down.
    if (state == "Away") {
        const int64_t left = Team().GetExpedition(ExpeditionSchemaUtil::MakeUidOfManorDefense(_manor->type, _squad + 1))->endTime - Now();
        Write(labelSquadPower, Localizer::LTFormat("ui.guestnight.away", SquadDescTool::BuildTimeAway(left)));
    } else if (state == "Rests") {
        Write(labelSquadPower, Localizer::LT("ui.manor.rest"));
    } else if (const StageData* stage = GetStageData()) {
        ShownPower::WriteSquad(labelSquadPower, GetSquadIdx(), AdvisedPower(*stage));
    }
}

int32_t ManorDefenseViewContextManorList::AdvisedPower(const StageData& stage) const {
    return SuggestedTeamBattlePowerCalculator::Calc(GetSquadIdx(), stage);
}

void ManorDefenseViewContextManorList::WatchReset() {
    const int64_t left = PlanSchemaUtil::GetNextTimeRangeOfPlan(ManorDefenseRows().resetPlan.get(), Now()).start - Now();
    // Without a reset ahead there is nothing to count down to, and the label stays as it is.
    if (left <= 0) return;
    TimeEventSystem::Attach(Object())
        .SetTimeout("ManorReset", TimeEventPriority::Medium, left)
        .SetOnUpdate([this](int64_t remaining) {
        Write(labelRemainedResetTime,
              Localizer::LTFormat("code.manordefenseviewcontextmanorlist.1", TimeFormatter::GetRemainTimeString(remaining)));
    }).SetOnTime([this](int64_t) {
        ChooseManor(_manor->type);  // everybody is rested
        // This timer ends here, so the reset after it needs one of its own.
        WatchReset();
        return TimeEventOnTimeResult::StopRunning;
    });
}

/// A first victory opens the next step.
void ManorDefenseViewContextManorList::ShowWhatHasOpened() {
    // Taken out, so that one battle plays the effect once.
    const Ptr<BattleViewOutput> output = std::exchange(Param()->battleViewOutput, nullptr);
    // Begin wrote storedStageRank before the battle, and 0 means that the step hadn't been held
    // then. Once step 3 is won for the first time _manor->degree is 4, and the element of step 4
    // plays. After the last step none matches.
    if (!output || !output->outWasCleared || output->storedStageRank > 0 || ManorDataUtil::IsUnlockAllDegree(Manor())) return;
    for (UIDegreeListElem* elem : degreeList->ContElems())
        if (elem && elem->Source()->degree == _manor->degree) elem->PlayFrontEffect();
}
/// Those that have held a step stand at the next one, too, until the player places them otherwise. Nobody goes there without any.
void ManorDefenseViewContextManorList::KeepTowers() {
    const int32_t next = _manor->degree;
    // Nothing is carried over while no step is held, when none comes after, or where towers
    // already stand.
    if (next < 1 || next >= std::ssize(Manor().degrees) || !_manor->GetLayout(next)->towers.empty()) return;
    // A copy, since the layout of the step before must stay as it is. With three held, the towers
    // of step 2 go to step 3.
    const Ptr<ManorLayoutSchema> layout = Clone(_manor->GetLayout(next - 1));
    // Set before FindFault, which thus gets the layout as one of the new step.
    layout->degree = next;
    if (layout->towers.empty() || ManorDeals::FindFault(Manor(), *layout) != ManorDeals::LayoutFault::None) return;
    const GameClient::Glance glance;  // nobody waits for it
    // The layout kept here changes after the server's answer, not before. Meanwhile the player may
    // have left or chosen another manor: the towers still go to the one they were meant for, but
    // the labels are renewed only if that one is shown.
    AskServer<GameRequest::SaveManorLayout>({_manor->type, layout}, [self = Ref(this), manor = _manor, layout] {
        ManorDeals::SaveLayout(*manor, *layout);
        if (self && self->_manor == manor) self->Refresh();
    }, Silently());
}

// ---- the buttons ----

void ManorDefenseViewContextManorList::Begin(bool doContinuousBattle) {
    // Asked here too, since time may have passed while the popup of StartContinuousBattle was
    // open.
    if (IsAway(_squad)) return UIAlert::Refuse("code.uimanordefenseentrypopup.5");
    const auto output = std::make_shared<BattleViewOutput>();
    output->storedSquadIdx = GetSquadIdx();
    // Tells what was held before the battle: with three held, step 2 gives 3 and step 3 gives 0.
    // ShowWhatHasOpened knows a first victory by it.
    output->storedStageRank = _degree < _manor->degree ? _degree + 1 : 0;
    // The same object goes to StartBattle below, so what is written to it there can be read on
    // coming back.
    Param()->battleViewOutput = output;
    // RenewSteps falls back on this when Param names no step.
    if (TeamSaveData* saved = Session::Instance().TeamSaveData()) saved->SaveLastBattleManorDefense(_manor->type, _degree);
    if (doContinuousBattle) UIBattleContinuousInfo::Begin();
    StartManorDefenseBattleUtil::StartBattle(_manor->type, _degree, GetSquadIdx(), doContinuousBattle, output);
}
void ManorDefenseViewContextManorList::StartContinuousBattle() {
    // Asked one by one, so that each obstacle gets its own words. When CanRepeat is reached a
    // battle is left, so its refusal means that the step isn't held yet.
    if (IsAway(_squad)) return UIAlert::Refuse("code.uimanordefenseentrypopup.5");
    if (Team().GetManorDefense()->GetRemainedBattleCount(Now()) < 1) return UIAlert::Refuse("code.uimanordefenseentrypopup.2");
    if (!CanRepeat()) return UIAlert::Refuse("code.uimanordefenseentrypopup.3");
    if (!StartManorDefenseBattleUtil::CanStartBattle(_manor->type, _degree, GetSquadIdx(), true)) return;
    // The answer comes later, when this tab may be gone.
    UIContinuousBattleNoticePopup::ShowCommonPopup([self = Ref<ManorDefenseViewContextManorList>(this)](UIPopupResult result) {
        if (self && result == UIPopupResult::Yes) self->Begin(true);
    });
}

/// Somebody hasn't fought here today.
bool ManorDefenseViewContextManorList::IsAnybodyRested() const { return StartManorDefenseBattleUtil::IsAnybodyRested(_manor->type); }

void ManorDefenseViewContextManorList::MoveToSquadView() {
    const Ptr<SquadSchema> squad = Team().GetSquad(GetSquadIdx());
    // A squad with heroes in it can be opened even when everybody is tired; for an empty one there
    // would be nobody to put in.
    if ((!squad || SquadSchemaUtil::IsEmptySquad(*squad)) && !IsAnybodyRested()) return UIAlert::Refuse("ui.missionentry.allrest");
    if (const StageData* stage = GetStageData())
        ViewLoader::Instance().Push(ViewType::SquadView, SquadViewParamCreator::CreateForManorDefense(*stage, *_manor, GetSquadIdx()));
}
void ManorDefenseViewContextManorList::MoveToLayoutView() {
    const auto param = std::make_shared<ManorTowerLayoutViewParam>();
    param->type = _manor->type;
    // Towers are kept separately for each step, so the other view has to know which one is meant.
    param->degree = _degree;
    ViewLoader::Instance().Push(ViewType::ManorTowerLayoutView, param);
}
void ManorDefenseViewContextManorList::MoveToMercenarySlotView() {
    const auto param = std::make_shared<ManorDefenseMercenarySlotViewParam>();
    param->manorType = _manor->type;
    ViewLoader::Instance().Push(ViewType::ManorDefenseMercenarySlotView, param);
}
void ManorDefenseViewContextManorList::MoveToExpeditionView() {
    const auto param = std::make_shared<ExpeditionViewParam>();
    // Counted from 1 here as well, to name the same expedition as WatchRoad does.
    param->startupExpeditionUid = ExpeditionSchemaUtil::MakeUidOfManorDefense(_manor->type, _squad + 1);
    ViewLoader::Instance().PushAndRemoveCurViewWhenNextPush(ViewType::ExpeditionView, param);
}
void ManorDefenseViewContextManorList::ShowRanking() { UIManorDefenseRankingListPopup::Show(_manor->type); }
void ManorDefenseViewContextManorList::ShowRulePopup() { UIManorDefenseRulePopup::Show(); }

}  // namespace game

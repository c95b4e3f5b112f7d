/*
 * Lets the player pick a mission, one of its degrees and a squad, and starts the battle. The
 * choice runs downwards: a picked mission rebuilds the degrees, a picked degree rebuilds the
 * squads, and either ends in new prices and buttons. What is picked lives in _missionSchema,
 * _degree and _multiSquadSubIdx, and Chosen() bundles the three into a ChosenMission, which knows
 * the rules of the fight. KeepSelection() writes them to Param() before the screen is left or
 * rebuilt, and the refreshing methods take them out again. Timers rebuild the lists when a visit
 * or period ends and when a squad comes home.
 */
#include "screens/mission/AdventMissionView.h"

#include <algorithm>

#include "account/modes/StageDescTool.h"
#include "account/team/Session.h"
#include "account/team/SquadDescTool.h"
#include "account/team/SquadSchemaUtil.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/TextureTables.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/team/UISquadInfo.h"
#include "screens/team/ShownPower.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

MEMBERS(UIMissionSquadListElem, labelName, labelState, infoSquad, switcherByState)
METHODS(UIMissionSquadListElem, Edit)
MEMBERS(UIMissionSquadList)
MEMBERS(AdventMissionView, listMission, listDegree, listSquad, infoMission, infoMissionSet, rewardList, textureMission,
        labelSuggestedTeamBattlePower, labelSquadPower, labelRemainedMissionResetTime, labelEnergyCost, switcherCanDoBattle,
        switcherCanDoContinuousBattle, switcherHasMissionSetBattleCnt, switcherHasSquad, switcherIsNextSquadsTurn, switcherIsOverForToday,
        switcherHasNobodyFit, switcherSellsTry, switcherCanChoose, labelTryPrice, sprTryPrice, labelStars)
METHODS(AdventMissionView, OnSelectedMissionElem, OnSelectedDegreeElem, OnSelectedSquad, OnBattle, OnContinuousBattle, OnMoveToSquadView,
        OnNextSquad, MoveToExpeditionView)

namespace {

// Without a param the title is the same as for a set that isn't an event.
ScreenTitle Title(const ScreenState& state) {
    const auto* param = state.Param<AdventMissionViewParam>();
    return param && param->selectedMissionSetType == MissionSetType::Event ? "code.uitopbar.43" : "code.uitopbar.17";
}
const Screen<AdventMissionView> screen({.title = Title, .music = SoundCategory::AdventMissionView});

/// Festivals have a first and a last day. Guests come every night.
bool IsSelectable(const MissionData& data) {
    // A plan that lacks either date sets no limit here. The end is exclusive: with dates 100 and
    // 200, the mission can be chosen at 100 and at 199, but no longer at 200.
    const PlanSchema* plan = data.plan.get();
    return !plan || plan->startDate <= 0 || plan->endDate <= 0 || (plan->startDate <= Now() && Now() < plan->endDate);
}

}  // namespace

// ---- a squad ----

void UIMissionSquadListElem::OnRefresh() {
    if (!Source()) return;
    const ChosenMission& mission = Source()->mission;
    const Ptr<SquadSchema> squad = Team().GetSquad(mission.squadIdx);
    labelName->SetText(Localizer::LTFormat("code.uiexpeditionsquadinfopopup.2", Source()->place + 1));
    infoSquad->SetSource(std::make_shared<UISquadInfoSource>(mission.squadIdx, squad, mission.Stage()));

    // State and words change together, so that no label is left over from the state before.
    const auto show = [this](const char* state, const String& words) {
        switcherByState->Switch(state);
        labelState->SetText(words);
    };
    // The order of these checks decides what is shown. An empty squad comes first, since the
    // checks below need its members, and it tells apart whether somebody could still be chosen for
    // it.
    if (!squad || SquadSchemaUtil::IsEmptySquad(*squad))
        return mission.IsAnybodyRested() ? show("Empty", Localizer::LT("ui.missionentry.nobody"))
                                         : show("NobodyLeft", Localizer::LT("ui.guestnight.nobodyleft"));
    // The road comes before the rest: a squad that has fought and is also travelling shows its
    // time away.
    if (mission.IsSquadInExpedition()) {
        switcherByState->Switch("Away");
        // The expedition can be read without a check, because IsSquadInExpedition() has just found
        // it by the same uid.
        return ShowTimeAway(Team().GetExpedition(mission.ExpeditionUid())->endTime - Now());
    }
    if (SquadSchemaUtil::HasAnyUsedActorInSquad(*squad, mission.UsedActorIds())) {
        const PlanSchema* plan = MissionUtil::DataOf(*mission.mission)->plan.get();
        // Whoever has fought is rested when the plan's present time range ends, so its end is the
        // hour to show.
        const int64_t rested = PlanSchemaUtil::GetLastTimeRangeOfPlan(plan, Now()).end;
        return show("Rests", Localizer::LTFormat("ui.guestnight.rests", TimeFormatter::GetHourHere(rested)));
    }
    show("Ready", Localizer::LTFormat("ui.missionentry.power", Team().CalcSquadBattlePower(mission.squadIdx)));
}

// WatchRoad() calls this at every update of its timer. It writes the label alone and relies on
// OnRefresh() having switched the state to "Away".
void UIMissionSquadListElem::ShowTimeAway(int64_t left) {
    labelState->SetText(Localizer::LTFormat("ui.guestnight.away", SquadDescTool::BuildTimeAway(left, 1)));
}

// ---- what is chosen ----

const MissionSetData& AdventMissionView::Set() const { return *StageRows().FindMissionSetData(Param()->selectedMissionSetType); }
// Built anew at each call from the present fields, so a result kept in a variable doesn't follow a
// later choice. A mission with several squads finds its squad by place, any other by type and
// degree. _missionSchema must be set.
ChosenMission AdventMissionView::Chosen() const {
    const bool hasSquads = MissionUtil::DataOf(*_missionSchema)->useMultiSquad;
    return {_missionSchema, _degree,
            hasSquads ? MissionUtil::MultiSquadIdx(_missionSchema->type, _multiSquadSubIdx)
                      : SquadSchemaUtil::GetSquadIdxFromMissionTypeAndDegree(_missionSchema->type, _degree)};
}
/// Of the next squad that can meet the guest, or else of one for which somebody can still be chosen. -1: there is none.
int32_t AdventMissionView::NextPlace() const {
    // Two rounds over the other places: first the squads that have members, then the empty ones.
    // Counting starts behind the chosen place and wraps around: with maxBattleCnt 3 and place 1
    // chosen, it tries 2, then 0. The chosen place itself is left out, and a mission without
    // several squads gets -1.
    const MissionData& data = *MissionUtil::DataOf(*_missionSchema);
    for (const bool isChosen : {true, false})
        for (int32_t i = 1; data.useMultiSquad && i < data.maxBattleCnt; ++i) {
            const int32_t place = (_multiSquadSubIdx + i) % data.maxBattleCnt;
            const ChosenMission other{_missionSchema, _degree, MissionUtil::MultiSquadIdx(_missionSchema->type, place)};
            const Ptr<SquadSchema> squad = Team().GetSquad(other.squadIdx);
            if (isChosen != (squad && !SquadSchemaUtil::IsEmptySquad(*squad))) continue;
            // A squad with members is free if none of them has fought. An empty one is free if
            // anybody rested is left to fill it.
            const bool isFree = isChosen ? !SquadSchemaUtil::HasAnyUsedActorInSquad(*squad, other.UsedActorIds()) : other.IsAnybodyRested();
            if (isFree && !other.IsSquadInExpedition() && IsAnybodyStrongEnough(place)) return place;
        }
    return -1;
}
/// Those who are still rested may be too few even for the first step.
bool AdventMissionView::IsAnybodyStrongEnough(int32_t place) const {
    // Measured at degree 0, whatever degree is chosen. For an empty squad PowerOfSquad() counts
    // the best who are still rested, so this also answers for a squad that is yet to be filled.
    const ChosenMission first{_missionSchema, 0, MissionUtil::MultiSquadIdx(_missionSchema->type, place)};
    return float(first.PowerOfSquad()) >= ChosenMission::Dares * float(first.SuggestedPower());
}
void AdventMissionView::KeepSelection() {
    // Before any mission is chosen there is nothing to keep, and what Param() already holds must
    // not be overwritten.
    if (!_missionSchema) return;
    Param()->selectedMissionType = _missionSchema->type;
    Param()->selectedDegree = _degree;
    Param()->selectedMultiSquadIdx = _multiSquadSubIdx;
}

// The empty _missionSchema stands for "nothing chosen yet". KeepSelection(), Begin() and
// ShowWhatHasOpened() test it before they use the other two fields.
void AdventMissionView::ResetPrivateVariables() {
    _missionSchema = nullptr;
    _degree = _multiSquadSubIdx = 0;
}

// The mission list has to be filled before ShowWhatHasOpened(), which works on the mission and
// degree that its selection has set.
void AdventMissionView::OnStartup() {
    switcherHasMissionSetBattleCnt->Switch(Set().maxSetBattleCnt > 0);
    if (!IsAnybodyThere()) return;
    infoMissionSet->SetSource(Team().GetMissionSet(int32_t(Param()->selectedMissionSetType)));
    RefreshMissionList();
    ShowWhatHasOpened();
}

/// Where nobody comes any more, the player reads so and goes back.
bool AdventMissionView::IsAnybodyThere() const {
    // One live mission that can be chosen is enough. The way back is taken when the popup is
    // answered, and until then the screen stays, so callers must stop on false.
    if (std::ranges::any_of(Set().missionDatas, [](const auto& data) { return data->isLive && IsSelectable(*data); })) return true;
    UIMessagePopup::Show(Localizer::LT("code.adventmissionview.3"), [](UIPopupResult) { ViewLoader::Instance().BackToPrev(); });
    return false;
}

void AdventMissionView::RefreshMissionList() {
    List<Ptr<MissionSchema>> missions = Empty;
    for (const auto& data : Set().missionDatas)
        if (data->isLive && IsSelectable(*data)) missions.push_back(Team().GetMission(data->missionType));
    // Sorted before the cards are numbered and the first mission is taken, since both go by this
    // order.
    if (Param()->selectedMissionSetType == MissionSetType::Advent) UIMissionListSorter::AdventMissionSorter(missions);
    else UIMissionListSorter::EventMissionSorter(missions);
    listMission->SetSourceList(missions).Renew();
    // Numbers start at 1 and follow the sorted order. An empty place in the list uses up none.
    int32_t number = 0;
    for (UIMissionListElem* card : listMission->ContElems())
        if (card) card->SetNumber(++number);

    // The wish is taken out of Param(), so it counts once. If that mission isn't among those
    // shown, the first one steps in: wanted 7 among types 3 and 5 selects 3.
    const int32_t wanted = std::exchange(Param()->selectedMissionType, -1);
    const bool isThere = std::ranges::any_of(missions, [wanted](const auto& mission) { return mission->type == wanted; });
    const int32_t first = isThere || missions.empty() ? wanted : missions[0]->type;
    listMission->SelectAndFocus([first](UIMissionListElem& elem) { return elem.Source()->type == first; });
}

void AdventMissionView::OnSelectedMissionElem(UIMissionListElem& elem) {
    _missionSchema = elem.Source();
    infoMission->SetSource(_missionSchema);
    textureMission->SetPicture(MissionTypeTextureTable::Instance().GetTexture(_missionSchema->type));
    // A place kept from before wins and is used up here, so the next mission picked by hand starts
    // without one.
    _multiSquadSubIdx = std::exchange(Param()->selectedMultiSquadIdx, -1);
    if (_multiSquadSubIdx < 0) {  // whoever is rested
        // FindNextSquad() gives a squad index, while the field holds a place from 0. If the
        // mission's first squad is 20 and 22 is found, the place is 2. With nobody found it is 0.
        const int32_t next = StartMissionBattleUtil::FindNextSquad(*_missionSchema, MissionUtil::MultiSquadIdx(_missionSchema->type, 0));
        _multiSquadSubIdx = next < 0 ? 0 : next - MissionUtil::MultiSquadIdx(_missionSchema->type, 0);
    }
    // The place must be settled before this, because the fitting degree depends on it.
    // WatchTimes() comes last, as it walks the squad rows that the selected degree has filled.
    RenewDegree();
    WatchTimes();
}

void AdventMissionView::RenewDegree() {
    const MissionData& data = *MissionUtil::DataOf(*_missionSchema);
    const int32_t count = int32_t(data.stageIdsByDegree.size());
    List<Ptr<UIDegreeInfoSource>> degrees;
    for (int32_t degree = 0; degree < count; ++degree) {
        const auto source = std::make_shared<UIDegreeInfoSource>();
        source->name = StageDescTool::BuildMissionDegree(MissionType(_missionSchema->type), degree);
        source->locked = !StartMissionBattleUtil::CheckDegree(*_missionSchema, degree, false);
        // The ranks are asked rather than the highest open degree. Where all degrees are unlocked
        // from the start, none is marked as cleared.
        source->cleared = !data.forceUnlockAllDegrees && _missionSchema->ranks.ValueAt(degree, 0) > 0;  // a victory opens more than one
        source->degree = degree;
        source->stageData = RowOf::Stage(data.GetStageIdByDegree(degree));
        degrees.push_back(source);
    }
    const TeamSaveData* saved = Session::Instance().TeamSaveData();
    // A kept degree wins if it is in range, and is used up here. Otherwise the last one fought is
    // taken and held within what exists and what is open: with 5 degrees, a saved 9 becomes 4, and
    // with degree 2 as the highest open it becomes 2.
    _degree = std::exchange(Param()->selectedDegree, -1);
    if (_degree < 0 || _degree >= count) {
        _degree = saved ? std::clamp(saved->LoadLastBattleAdventMission(_missionSchema->type), 0, count - 1) : 0;
        if (!data.forceUnlockAllDegrees) _degree = std::min(_degree, _missionSchema->degree);
        if (Param()->beginsWithWhatSuits) {  // the last fight there may be from long ago, or other friends'
            const int32_t suits = ChosenMission::FittingDegree(_missionSchema);
            // For the first squad the fitting degree can only raise the start, for a later one it
            // replaces it. With 3 remembered and 1 fitting, place 0 begins at 3 and place 2 at 1.
            _degree = _multiSquadSubIdx > 0 ? suits : std::max(_degree, suits);
        }
    }
    listDegree->SetSourceList(degrees).Renew();
    listDegree->SelectAndFocus([this](UIDegreeListElem& elem) { return elem.Source()->degree == _degree; });
}

// The squad rows carry a copy of the degree in their ChosenMission, so they have to be rebuilt
// whenever it changes.
void AdventMissionView::OnSelectedDegreeElem(UIDegreeListElem& elem) {
    _degree = elem.Source()->degree;
    RefreshSquads();
    RefreshDegree();
}

void AdventMissionView::RefreshSquads() {
    const int32_t count = MissionUtil::DataOf(*_missionSchema)->useMultiSquad ? MissionUtil::DataOf(*_missionSchema)->maxBattleCnt : 1;
    List<Ptr<UIMissionSquadSource>> squads = Empty;
    const int32_t chosen = _multiSquadSubIdx;
    // Chosen() reads the place from the field, so the loop borrows the field to build one source
    // for each place. It must be put back before the list is renewed, because the selection and
    // the edit buttons compare with it.
    for (_multiSquadSubIdx = 0; _multiSquadSubIdx < count; ++_multiSquadSubIdx)
        squads.push_back(std::make_shared<UIMissionSquadSource>(_multiSquadSubIdx, Chosen()));
    _multiSquadSubIdx = chosen;
    listSquad->postProcessor = [this](UIMissionSquadListElem& elem) {
        // Edit on the chosen row opens the squad view. On any other row it just chooses that row,
        // and a second press is needed.
        elem.onEdit = [this, &elem] {
            if (elem.Source()->place == _multiSquadSubIdx) return OnMoveToSquadView();
            listSquad->Select([&elem](UIMissionSquadListElem& other) { return &other == &elem; });  // its pencil can't be seen yet
        };
    };
    listSquad->SetSourceList(squads).Renew();
    // The place is captured by value, since OnSelectedSquad() writes the field during the
    // selection.
    listSquad->Select([chosen](UIMissionSquadListElem& elem) { return elem.Source()->place == chosen; });
}

// The rows aren't rebuilt here: RefreshSquads() ends by selecting a row, which would start the
// selection again from within its own handler.
void AdventMissionView::OnSelectedSquad(UIMissionSquadListElem& elem) {
    _multiSquadSubIdx = elem.Source()->place;
    RefreshDegree();
}

// Also needed after a change of squad, not just of degree: the rewards depend on the races in the
// squad, and the advised power may be calculated for the squad.
void AdventMissionView::RefreshDegree() {
    const ChosenMission chosen = Chosen();
    chosen.ShowRewards(*rewardList);
    Write(labelStars, chosen.StarsAsked());
    const int32_t advised = chosen.SuggestedPower();
    labelSuggestedTeamBattlePower->SetText(Localizer::LTFormat("ui.entry.advised", FormatValue(advised).Text("N0")));
    ShownPower::WriteSquad(labelSquadPower, chosen.squadIdx, advised);
    for (const auto& label : labelEnergyCost) Write(label, FormatValue(chosen.Data().GetEnergyCostByDegree(_degree)).Text("N0"));
    RefreshButtons();
}

void AdventMissionView::RefreshButtons() {
    const ChosenMission chosen = Chosen();
    // Asked with false here, while ChosenMission::Check() asks with true when the battle is about
    // to begin.
    const bool isRested = StartBattleCommonUtil::CheckSquad(chosen.squadIdx, chosen.UsedActorIds(), false);
    const Ptr<SquadSchema> squad = Team().GetSquad(chosen.squadIdx);
    const bool rests = squad && SquadSchemaUtil::HasAnyUsedActorInSquad(*squad, chosen.UsedActorIds());
    switcherHasSquad->Switch(squad && !SquadSchemaUtil::IsEmptySquad(*squad));
    Switch(switcherCanChoose, chosen.IsAnybodyRested());
    const int32_t next = NextPlace();
    const bool hasNext = next >= 0;
    // Without a next squad this falls back to the chosen one, just to have a valid index. hasNext
    // keeps that case from lighting the button below.
    const ChosenMission others{_missionSchema, _degree, hasNext ? MissionUtil::MultiSquadIdx(_missionSchema->type, next) : chosen.squadIdx};
    switcherIsNextSquadsTurn->Switch(rests && hasNext && others.CanBattle());  // also while these are out on the road
    // Tries are left or on sale, but these have fought and no other squad could take over. The day
    // then counts as over too, and the second switcher tells the reason apart from tries that have
    // run out.
    const bool hasNobodyFit = rests && !hasNext && !chosen.IsOverForToday();
    switcherIsOverForToday->Switch(chosen.IsOverForToday() || hasNobodyFit);
    Switch(switcherHasNobodyFit, hasNobodyFit);
    switcherCanDoBattle->Switch(chosen.CanBattle() && isRested);
    // ShowPriceOfTry() stands last because it also writes the price: the labels are touched only
    // when a battle could begin. While tries are left there is no price, and the switcher is off.
    Switch(switcherSellsTry, chosen.CanBattle() && isRested && chosen.ShowPriceOfTry(labelTryPrice, sprTryPrice));
    switcherCanDoContinuousBattle->Switch(chosen.CanRepeat() && isRested);
}

/// New battles come with the set's period where its battles are counted together, else with the mission's own.
void AdventMissionView::WatchTimes() {
    // This runs again for each mission chosen, so the timers of the last one go first. Clearing
    // after WatchRoad() or WatchVisits() would remove what they have just set.
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    times.Clear();
    WatchRoad();
    WatchVisits(times);
    const Ptr<PlanSchema>& plan = Set().maxSetBattleCnt > 0 ? Set().resetSetBattleCntPlan : MissionUtil::DataOf(*_missionSchema)->plan;
    // Without a range that still runs there is nothing to count down, and the label stays as it
    // is.
    const int64_t end = PlanSchemaUtil::GetLastTimeRangeOfPlan(plan.get(), Now()).end, left = end - Now();
    if (left <= 0) return;
    // If the range ends at 500 and the plan at 900, the first text is used. If both end at 900,
    // nothing follows and the second is used.
    const char* const words = end < plan->endDate ? "code.adventmissionview.6" : "code.uimissioninfo.3";  // a festival's last day
    times.SetTimeout("RemainedMissionBattleCntResetTime", TimeEventPriority::Medium, left)
        .SetOnUpdate([this, words](int64_t remaining) {
        labelRemainedMissionResetTime->SetText(Localizer::LTFormat(words, TimeFormatter::GetRemainTimeString(remaining)));
    }).SetOnTime([this](int64_t) { return LookAgain(); });
}

// The selection must be kept before the list is renewed, or the renewal would find no wish in
// Param() and jump to the first mission. If the kept mission has gone, that jump is right.
// Choosing a mission sets new timers through WatchTimes(), so this one needn't go on.
TimeEventOnTimeResult AdventMissionView::LookAgain() {
    if (!IsAnybodyThere()) return TimeEventOnTimeResult::StopRunning;
    KeepSelection();
    infoMissionSet->Refresh();
    RefreshMissionList();
    return TimeEventOnTimeResult::StopRunning;
}

/// Whoever isn't here for ever says how long he stays, or when he comes again.
void AdventMissionView::WatchVisits(TimeEventSystem& times) {
    for (UIMissionListElem* elem : listMission->ContElems()) {
        if (!elem || !elem->Source()) continue;
        elem->ClearRemainedTimes();  // the card may have been that of a festival
        const PlanSchema* plan = MissionUtil::DataOf(*elem->Source())->plan.get();
        const bool isWeekly = plan && plan->repeatType == int32_t(PlanRepeatType::Weekly);
        // Left are weekly plans and those with both dates. Any other card shows no time.
        if (!isWeekly && !(plan && plan->startDate > 0 && plan->endDate > 0)) continue;
        const int64_t now = Now();
        const PlanTimeRangeSchema visit =
            isWeekly ? PlanSchemaUtil::GetContinuousTimeRange(plan, now) : PlanTimeRangeSchema{plan->startDate, plan->endDate};
        // The next change is the end of the visit if he is here, else the start of the next one.
        // With a visit from 100 to 200 and now at 150, the timer runs 50 and the bar measures it
        // against 100.
        const bool isHere = visit.start <= now && now < visit.end;
        const int64_t change = isHere ? visit.end : PlanSchemaUtil::GetNextTimeRangeOfPlan(plan, now).start;
        if (change <= now) continue;
        // The mission's type is part of the name, so that each card has a timer of its own.
        times.SetTimeout(Format("Visit_{0}", elem->Source()->type), TimeEventPriority::High, change - now)
            .SetOnUpdate([kept = Ref(elem), isHere, whole = visit.end - visit.start](int64_t left) {
            // The timer may outlast the card, so the card is held by a Ref and checked at every
            // update.
            if (!kept) return;
            const String time = TimeFormatter::GetSpecifiedTimeString(left, 1);  // his card is small
            isHere ? kept->SetRemainedTimeForCloseLabel(time) : kept->SetRemainedTimeForOpenLabel(time);
            if (isHere) kept->SetRemainedTimeForCloseProgressBar(whole, left);
        }).SetOnTime([this](int64_t) { return LookAgain(); });
    }
}

/// A squad that comes home can meet the guest.
void AdventMissionView::WatchRoad() {
    for (UIMissionSquadListElem* elem : listSquad->ContElems()) {
        const ChosenMission& mission = elem->Source()->mission;
        if (!mission.IsSquadInExpedition()) continue;
        // One more than endTime, because IsSquadInExpedition() still counts endTime itself as
        // away. With an end at 1000 the rows are rebuilt at 1001. At 1000 they would show the
        // squad on the road again.
        TimeEventSystem::Attach(Object())
            .SetTimeout(Format("RemainedExpeditionCompleteTime_{0}", mission.ExpeditionUid()), TimeEventPriority::Medium,
                        Team().GetExpedition(mission.ExpeditionUid())->endTime + 1 - Now())
            .SetOnUpdate([squad = Ref<UIMissionSquadListElem>(elem)](int64_t left) {
            if (squad) squad->ShowTimeAway(left);
        }).SetOnTime([this](int64_t) {
            RefreshSquads();
            RefreshButtons();
            return TimeEventOnTimeResult::KeepRunning;
        });
    }
}

/// A first victory opens the next degree, or several, and leads on to the one that suits whoever is still rested. There the player also
/// begins the next day.
void AdventMissionView::ShowWhatHasOpened() {
    // Taken out of Param(), so that a result is celebrated once. storedStageRank is the rank from
    // before the battle: above 0 the stage had already been won, and nothing new has opened.
    const Ptr<BattleViewOutput> output = std::exchange(Param()->battleViewOutput, nullptr);
    if (!_missionSchema || !output || !output->outWasCleared || output->storedStageRank > 0) return;
    if (MissionUtil::DataOf(*_missionSchema)->forceUnlockAllDegrees) return;
    // The step never leads below the degree just fought. It is saved as well, so that a later
    // visit starts from it.
    const int32_t next = std::max(_degree, ChosenMission::NextDegree(_missionSchema));
    listDegree->SelectAndFocus([next](UIDegreeListElem& elem) { return elem.Source()->degree == next; });
    if (TeamSaveData* saved = Session::Instance().TeamSaveData()) saved->SaveLastBattleAdventMission(_missionSchema->type, next);
    // storedDegree is the highest degree open before the battle. If it was 2 and is now 4, the
    // effect plays on degree 4 alone, though 3 has opened with it.
    if (_missionSchema->degree <= output->storedDegree) return;  // it was open before
    for (UIDegreeListElem* elem : listDegree->ContElems())
        if (elem && elem->Source()->degree == _missionSchema->degree) elem->PlayFrontEffect();
}

// ---- the buttons ----

void AdventMissionView::Begin(bool doContinuousBattle) {
    if (!_missionSchema) return;
    // The battle may begin much later, after several popups, so the screen hands over what to do
    // at each point: keep before it is left, changed after tries were bought, setOut right before
    // the start.
    Chosen().Begin({.owner = this,
                    .keep = [this] { KeepSelection(); },
                    .changed =
                        [this] {
        infoMission->Refresh();
        infoMissionSet->Refresh();
        RefreshButtons();
    },
                    .setOut =
                        [this](const Ptr<BattleViewOutput>& output) {
        // Left in Param() for ShowWhatHasOpened(), which reads it when the player comes back.
        Param()->battleViewOutput = output;
        if (TeamSaveData* saved = Session::Instance().TeamSaveData()) saved->SaveLastBattleAdventMission(_missionSchema->type, _degree);
    }},
                   doContinuousBattle);
}

void AdventMissionView::OnMoveToSquadView() {
    KeepSelection();
    const ChosenMission chosen = Chosen();
    const Ptr<SquadSchema> squad = Team().GetSquad(chosen.squadIdx);
    // A squad with members can be opened even if all of them rest. An empty one is refused when
    // nobody is left to put in it.
    if ((!squad || SquadSchemaUtil::IsEmptySquad(*squad)) && !chosen.IsAnybodyRested()) return UIAlert::Refuse("ui.missionentry.allrest");
    if (const StageData* stage = chosen.Stage()) StartMissionBattleUtil::SetupMissionSquad(*stage, *_missionSchema, chosen.squadIdx);
}

/// Those who have rested in camp go where they can win.
void AdventMissionView::OnNextSquad() {
    const int32_t next = NextPlace();
    if (next < 0) return;
    // The squad changes first, then the degree, and the degree can only go down. At degree 4, a
    // fitting 2 leads to 2, while a fitting 6 stays at 4.
    listSquad->Select([next](UIMissionSquadListElem& elem) { return elem.Source()->place == next; });
    const int32_t suits = std::min(_degree, ChosenMission::NextDegree(_missionSchema));
    if (suits != _degree) listDegree->SelectAndFocus([suits](UIDegreeListElem& elem) { return elem.Source()->degree == suits; });
}

void AdventMissionView::MoveToExpeditionView() {
    KeepSelection();
    const auto param = std::make_shared<ExpeditionViewParam>();
    // The uid belongs to the chosen squad, so that the expedition screen can start with that one.
    param->startupExpeditionUid = Chosen().ExpeditionUid();
    ViewLoader::Instance().PushAndRemoveCurViewWhenNextPush(ViewType::ExpeditionView, param);
}

void AdventMissionView::OnCleanup() {
    KeepSelection();
    // The timers' callbacks use this view, so they must not run on after it is left.
    TimeEventSystem::Attach(Object()).Clear();
}

}  // namespace game

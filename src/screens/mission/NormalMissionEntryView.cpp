/*
 * Runs the screen on which a difficulty and a degree of one mission are picked, its squad, rewards
 * and costs are shown, and the battle or an expedition begins. The choice is the pair
 * _higherDegree and _lowerDegree, from which the flat degree, the difficulty and the squad are
 * derived. Startup settles a first pair, SelectDifficulty fills the list and selects in it, and
 * OnSelectedLowerDegree takes over the selected element and refreshes what depends on it. The pair
 * is also written to the screen's parameters, from which the next startup reads it back. Timers
 * refresh the display when an expedition or the open hours end.
 */
#include "screens/mission/NormalMissionEntryView.h"

#include <algorithm>
#include <numeric>

#include "account/adventure/ExpeditionUtil.h"
#include "account/modes/StageDescTool.h"
#include "account/team/Session.h"
#include "account/team/SquadDescTool.h"
#include "account/team/SquadSchemaUtil.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/PlanSchemaUtil.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/SceneTables.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/mission/MissionWidgets.h"
#include "screens/parts/team/UISquadInfo.h"
#include "screens/team/ShownPower.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

MEMBERS(NormalMissionEntryView, difficultyDegreeList, squadInfo, missionInfo, rewardList, labelDifficultyName,
        labelSuggestedTeamBattlePower, labelModelName, labelDifficultyDegreeProgress, labelRemainedmissionEntryCountInitTime, labelAway,
        labelEnergyCost, labelEnergyEach, labelEnemyLevel, labelSquadPower, switcherHasSquad, switcherIsSquadInExpedition,
        switcherCanDoBattle, switcherCanDoContinuousBattle, switcherHasSquadAndSoloType, switcherHasSuggestedPower, switcherSellsTry,
        labelTryPrice, labelStars, sprTryPrice, switcherIsOverForToday, switcherCanSend, switcherLeavesOutStronger, buttonEasier,
        buttonHarder)
METHODS(NormalMissionEntryView, OnBattle, OnContinuousBattle, OnPrevHigherDegreeSelected, OnNextHigherDegreeSelected, OnSelectedLowerDegree,
        MoveToSquadView, MoveToExpeditionView)

namespace {

ScreenTitle Title(const ScreenState& state) {
    // Parameters or mission may be lacking when the title is asked for; it is then left empty.
    const auto* param = state.Param<NormalMissionEntryViewParam>();
    if (!param || !param->missionSchema) return {};
    return Format(Localizer::LT("code.uitopbar.16"), StageDescTool::BuildMissionName(MissionType(param->missionSchema->type)));
}

const Screen<NormalMissionEntryView> screen({.needsParam = true, .title = Title});

// Counts the degrees of the higher degrees first to last, both included, as the difference of two
// flat numbers. If the higher degrees hold 3, 3 and 4, they start at 0, 3 and 6 and the next would
// start at 10, so 1 to 2 gives 10 - 3 = 7.
int32_t SumOfDegrees(const MissionData& data, int32_t first, int32_t last) {
    return data.GetDegreeByHigherAndLower(last + 1, 0) - data.GetDegreeByHigherAndLower(first, 0);
}

}  // namespace

// ---- what is chosen ----

const MissionData& NormalMissionEntryView::Data() const { return *MissionUtil::DataOf(*Param()->missionSchema); }
// The pair as one flat number, the form in which mission.degree, the ranks and the stages are
// counted.
int32_t NormalMissionEntryView::Degree() const { return Data().GetDegreeByHigherAndLower(_higherDegree, _lowerDegree); }
// The list is indexed by the higher degree, not by the flat number that Degree() returns.
int32_t NormalMissionEntryView::CurrentDifficulty() const { return Data().difficultiesByDegree.ValueAt(_higherDegree, 0); }
// ChooseFirstDegree reads these two on the next startup, so every way off the screen has to store
// them first.
void NormalMissionEntryView::KeepSelection() {
    Param()->selectedHigherDegree = _higherDegree;
    Param()->selectedLowerDegree = _lowerDegree;
}

// ---- the beginning ----

void NormalMissionEntryView::ResetPrivateVariables() {
    _higherDegree = _lowerDegree = _squadIdx = 0;
    // Emptied with the choice, so that the comparison in RefreshViewBackgroundActors does not take
    // the last visit's actors for present ones.
    shownRaces = Empty;
}

void NormalMissionEntryView::OnStartup() {
    // Data() dereferences the row without a check. Everything below relies on this return.
    if (!Param()->missionSchema || !MissionUtil::DataOf(*Param()->missionSchema)) return;
    // The account's own: battles may have replaced what the screen was opened with.
    Param()->missionSchema = Team().GetMission(Param()->missionSchema->type);
    // Only after the mission has been replaced above, as its degree decides which choices are
    // open.
    ChooseFirstDegree();
    missionInfo->SetSource(Param()->missionSchema);
    if (const MissionModelConfig* host = MissionModelTable::Instance().GetConfig(Param()->missionSchema->type); host && labelModelName)
        labelModelName->SetText(Localizer::LT(Format("ActorName_{0}", host->modelViewerRaceType)));
    for (const auto& [button, step] : {std::pair(buttonEasier, -1), std::pair(buttonHarder, 1)}) {
        if (!button) continue;
        // Removed before adding, so that starting up again does not leave two handlers and two
        // alerts for one press.
        button->OnRefused.RemoveAllOf(this);
        button->OnRefused.Add(this, [this, step] { StepDifficulty(step); });  // says why
    }
    const auto type = MissionType(Param()->missionSchema->type);
    ViewBackgroundManager::Instance().ChangeBackground("Mission" + String(EnumNames(&type)->NameOf(int32_t(type))),
                                                       [self = Ref<NormalMissionEntryView>(this)] {
        // The change of background may end after the screen has gone, hence the check. While it
        // lasted, no actors could be placed; this call makes up for it.
        if (self) self->RefreshViewBackgroundActors();
    });
    SelectDifficulty(CurrentDifficulty());
    // The list has to be filled by now, as the opened degree is looked for among its elements.
    ShowWhatHasOpened();
    WatchTimes();
}

// Tries three choices in turn: the one in the parameters, the one of the last battle saved, and
// the highest degree the mission has reached. The first that exists and is open is kept.
void NormalMissionEntryView::ChooseFirstDegree() {
    const MissionSchema& mission = *Param()->missionSchema;
    // Taken out and replaced by -1, which stands for no choice, so a stored pair is used for one
    // startup unless KeepSelection writes it again.
    _higherDegree = std::exchange(Param()->selectedHigherDegree, -1);
    _lowerDegree = std::exchange(Param()->selectedLowerDegree, -1);
    // Judges the pair now in the fields, so the fields must be set before each call. It asks that
    // the data have such a degree and, unless all are unlocked, that it is not above
    // mission.degree.
    const auto isOpen = [&] {
        const auto place = Data().GetHigherAndLowerDegree(Degree());
        return place && (Data().forceUnlockAllDegrees || Degree() <= mission.degree);
    };
    if (_higherDegree >= 0 && isOpen()) return;
    if (const TeamSaveData* saved = Session::Instance().TeamSaveData()) {
        const auto last = saved->LoadLastBattleNormalMission(mission.type);
        _higherDegree = last.higherDegree;
        _lowerDegree = last.lowerDegree;
        if (isOpen()) return;
    }
    // Whoever has finished the mission stands behind its last degree.
    const int32_t count = int32_t(Data().stageIdsByDegree.size());
    // With 12 degrees the last index is 11, so a mission.degree of 12 becomes 11. With no degrees
    // the upper bound stays at 0, because std::clamp must not get one below its lower bound, and
    // the pair falls back to 0 and 0.
    const auto reached = Data().GetHigherAndLowerDegree(std::clamp(mission.degree, 0, std::max(0, count - 1)));
    _higherDegree = reached ? reached->higher : 0;
    _lowerDegree = reached ? reached->lower : 0;
}

// Lists all degrees of the difficulty and selects one. The fields of the choice are only read
// here; they change when OnSelectedLowerDegree receives the selected element.
void NormalMissionEntryView::SelectDifficulty(int32_t difficulty) {
    if (!difficultyDegreeList) return;
    const MissionSchema& mission = *Param()->missionSchema;
    const auto type = MissionType(mission.type);
    const MissionData& data = Data();
    labelDifficultyName->SetText(StageDescTool::BuildMissionDifficulty(type, difficulty));
    const auto [first, last] = data.GetHigherDegreeRangeOfDifficulty(difficulty);
    List<Ptr<UIDegreeInfoSource>> degrees;
    // Starts at the first degree of the difficulty, so there is something to select even when all
    // of them are locked.
    MissionData::HigherAndLower lastOpen{first, 0};
    // position runs on across the higher degrees and gives the name. With 3 and 2 lower degrees it
    // goes from 0 to 4, and the second higher degree begins at 3.
    for (int32_t higher = first, position = 0; higher <= last; ++higher)
        for (int32_t lower = 0; lower < data.lowerDegreeNums.ValueAt(higher, 0); ++lower, ++position) {
            const int32_t degree = data.GetDegreeByHigherAndLower(higher, lower);
            const auto source = std::make_shared<UIDegreeInfoSource>();
            source->name = StageDescTool::BuildMissionLowerDegree(position);
            source->locked = !StartMissionBattleUtil::CheckDegree(mission, degree, false);
            source->cleared = !data.forceUnlockAllDegrees && mission.ranks.ValueAt(degree, 0) > 0;  // a victory opens more than one
            source->degree = degree;
            source->rank = mission.ranks.ValueAt(degree, 0);
            source->stageData = RowOf::Stage(data.GetStageIdByDegree(degree));
            source->difficulty = difficulty;
            source->minHigherDegree = first;
            source->maxHigherDegree = last;
            source->higherDegree = higher;
            source->lowerDegree = lower;
            // Overwritten by each open degree, so it ends as the last open one in the list.
            if (!source->locked) lastOpen = {higher, lower};
            degrees.push_back(source);
        }
    // A choice that already lies in this difficulty is kept. Coming from another difficulty, the
    // last open degree is selected.
    const bool isHere = first <= _higherDegree && _higherDegree <= last;
    const MissionData::HigherAndLower chosen = isHere ? MissionData::HigherAndLower{_higherDegree, _lowerDegree} : lastOpen;
    difficultyDegreeList->SetSourceList(degrees).Renew();
    difficultyDegreeList->SelectAndFocus([chosen](UIDegreeListElem& element) {
        return MissionData::HigherAndLower{element.Source()->higherDegree, element.Source()->lowerDegree} == chosen;
    });
}

// A null string means that the step is possible; otherwise it is the text to show. RefreshAll uses
// it to enable the buttons and StepDifficulty to explain a refusal, so both agree.
String NormalMissionEntryView::WhyNoStep(int32_t step) const {
    const List<int32_t>& difficulties = Data().difficultiesByDegree;
    const int32_t next = CurrentDifficulty() + step;
    // Takes the difficulties to be in rising order, the last being the highest: with 0, 0, 1, 2 a
    // step up from 2 gives 3 and is refused.
    if (next < 0 || difficulties.empty() || next > difficulties.back()) return Localizer::LT("code.normalmissionentryview.10");
    // The first degree decides for the whole difficulty: once that is open, one can go there.
    const int32_t first = Data().GetHigherDegreeRangeOfDifficulty(next).first;
    const bool isOpen = StartMissionBattleUtil::CheckDegree(*Param()->missionSchema, Data().GetDegreeByHigherAndLower(first, 0), false);
    return isOpen ? String(nullptr) : Localizer::LT("code.startmissionbattleutil.2");
}

void NormalMissionEntryView::StepDifficulty(int32_t step) {
    // Serves the refused press too, so the reason is worked out at the time of the press.
    if (const String why = WhyNoStep(step); !why.IsNull()) UIAlert::Show(why);
    else SelectDifficulty(CurrentDifficulty() + step);
}

void NormalMissionEntryView::OnSelectedLowerDegree(UIDegreeListElem& element) {
    const UIDegreeInfoSource& degree = *element.Source();
    _higherDegree = degree.higherDegree;
    _lowerDegree = degree.lowerDegree;
    KeepSelection();  // whoever has led here asks who goes there
    // The squad depends on the degree as well as on the mission. It is looked up after the pair is
    // set and before the refreshes below, which read it.
    _squadIdx = SquadSchemaUtil::GetSquadIdxFromMissionTypeAndDegree(Param()->missionSchema->type, Degree());
    RefreshSquad();
    RefreshRewardList();
    RefreshLowerDegreeProgress(degree.difficulty, degree.minHigherDegree, degree.maxHigherDegree);
    RefreshAll();
    RefreshViewBackgroundActors();
}

/// A first victory opens the next degree, or several, also of another difficulty, and leads on to the one that suits. So does a later
/// victory of a company that has grown. There the player also begins the next day.
void NormalMissionEntryView::ShowWhatHasOpened() {
    // Taken out of the parameters, so one battle is announced once, even if the screen starts up
    // again.
    const Ptr<BattleViewOutput> output = std::exchange(Param()->battleViewOutput, nullptr);
    const MissionSchema& mission = *Param()->missionSchema;
    const MissionData& data = Data();
    if (!output || !output->outWasCleared || data.forceUnlockAllDegrees) return;
    // Goes on after a first victory on this stage or when a higher degree has opened. With a
    // stored rank above 0 and a stored degree of 4, a mission.degree of 4 ends here and one of 6
    // goes on.
    if (output->storedStageRank > 0 && mission.degree <= output->storedDegree) return;
    const int32_t fitting = ChosenMission::NextDegree(Param()->missionSchema);
    // Moves only forward: from degree 3 a fitting 5 is taken, while a fitting 2 leaves the choice
    // alone.
    if (const auto next = data.GetHigherAndLowerDegree(fitting); next && fitting > Degree()) {  // so that "set out" leads on
        _higherDegree = next->higher;
        _lowerDegree = next->lower;
        // Filled anew because the next degree may belong to another difficulty. As the pair is set
        // already, SelectDifficulty keeps it.
        SelectDifficulty(CurrentDifficulty());
        if (TeamSaveData* saved = Session::Instance().TeamSaveData())
            saved->SaveLastBattleNormalMission(mission.type, _higherDegree, _lowerDegree);
    }
    const auto opened = data.GetHigherAndLowerDegree(mission.degree);
    if (!opened || mission.degree <= output->storedDegree) return;  // it was open before
    // The difficulty's name is the fallback. It is replaced by the degree's own name below if the
    // degree open before belongs to the same difficulty and the new one is in the list.
    String name = StageDescTool::BuildMissionDifficulty(MissionType(mission.type), data.difficultiesByDegree.ValueAt(opened->higher, 0));
    // The list holds one difficulty only. If the opened degree lies in another, no element matches
    // and the alert appears without the effect.
    for (UIDegreeListElem* element : difficultyDegreeList->ContElems()) {
        if (!element || element->Source()->degree != mission.degree) continue;
        element->PlayFrontEffect();
        const auto difficultyOf = [&](int32_t degree) { return data.GetDifficultyAndDifficultyDegree(degree).difficulty; };
        if (difficultyOf(mission.degree) == difficultyOf(output->storedDegree)) name = element->Source()->name;
    }
    UIAlert::Show(Format(Localizer::LT("code.normalmissionentryview.5"), name), false);
}

// ---- what is shown ----

void NormalMissionEntryView::RefreshAll() {
    missionInfo->Refresh();
    // Taken once, so that all the switches and labels below speak of the same choice.
    const ChosenMission chosen = Chosen();
    Switch(switcherCanDoBattle, chosen.CanBattle());
    Switch(switcherCanDoContinuousBattle, chosen.CanRepeat());
    // The order of the two matters: the price label and sprite are handed over only when a battle
    // is possible.
    Switch(switcherSellsTry, chosen.CanBattle() && chosen.ShowPriceOfTry(labelTryPrice, sprTryPrice));
    Switch(switcherIsOverForToday, chosen.IsOverForToday());
    Switch(switcherCanSend, !WhyNotSend());
    Switch(switcherLeavesOutStronger, chosen.LeavesOutStronger());
    const int32_t power = chosen.SuggestedPower();
    // A power of 0 means that none is suggested. The label is written all the same; the switch
    // decides whether it counts.
    Switch(switcherHasSuggestedPower, power > 0);
    labelSuggestedTeamBattlePower->SetText(Localizer::LTFormat("ui.entry.advised", FormatValue(power).Text("N0")));
    ShownPower::WriteSquad(labelSquadPower, _squadIdx, power);
    // An unusable button still answers: its OnRefused handler from OnStartup then tells the
    // reason.
    for (const auto& [button, step] : {std::pair(buttonEasier, -1), std::pair(buttonHarder, 1)})
        if (button) button->SetUsable(WhyNoStep(step).IsNull());
    const int32_t energy = Data().GetEnergyCostByDegree(chosen.degree);
    labelEnergyCost->SetText(Format("{0:N0}", energy));
    Write(labelEnergyEach, Localizer::LTFormat("ui.missionentry.each", energy));
    // Without a stage the label keeps its text. A base level below 1 is shown as 1.
    if (const StageData* stage = chosen.Stage(); stage && labelEnemyLevel)
        labelEnemyLevel->SetText(Format(Localizer::LT("ui.missionentry.level"), std::max(1, stage->baseEnemyLevelForSuggestedBP)));
}

void NormalMissionEntryView::RefreshSquad() {
    const Ptr<SquadSchema> squad = Team().GetSquad(_squadIdx);
    // A squad without members counts as none for the switches, though squadInfo still receives it.
    const bool hasSquad = squad && !SquadSchemaUtil::IsEmptySquad(*squad);
    squadInfo->SetSource(std::make_shared<UISquadInfoSource>(_squadIdx, squad, Chosen().Stage()));
    Switch(switcherHasSquad, hasSquad);
    Switch(switcherIsSquadInExpedition, hasSquad && Chosen().IsSquadInExpedition());
    Switch(switcherHasSquadAndSoloType, hasSquad && MissionType(Param()->missionSchema->type) == MissionType::Solo);
}

/// Who waits there, or what is to be guarded.
void NormalMissionEntryView::RefreshViewBackgroundActors() {
    ViewBackgroundManager& background = ViewBackgroundManager::Instance();
    const StageData* stage = Chosen().Stage();
    constexpr int32_t FirstSetOfSolo = 100;  // where there are such, those before it only accompany
    const auto type = MissionType(Param()->missionSchema->type);
    // Returns before shownRaces is touched, so a later call, such as the one at the end of a
    // background change, still places the actors.
    if (!background.Current() || background.IsChanging() || !stage) return;
    constexpr int32_t LampCart = 20000, WatchLamp = 20001;
    const auto accompanies = [](const Ptr<SpawnSetData>& set) { return set->setId < FirstSetOfSolo; };
    // Sets below 100 are left out only if a solo stage has another one besides. With sets 1 and
    // 100 only 100 shows; with 1 and 2 both do.
    const bool skipsCompany = type == MissionType::Solo && !std::ranges::all_of(stage->spawnSets, accompanies);
    List<int32_t> races = Empty;
    if (type == MissionType::Escort) races.push_back(LampCart);
    else if (type == MissionType::Defense) races.push_back(WatchLamp);
    else
        for (const auto& set : stage->spawnSets) {
            if (skipsCompany && accompanies(set)) continue;
            // Units without an entry among the stage's enemies are passed over. A race that occurs
            // twice is added twice and takes two places.
            for (const int32_t unit : set->unitIdxs)
                if (const auto* foe = stage->enemies.At(unit)) races.push_back((*foe)->raceType);
        }
    // Degrees often share their foes; with the same races in the same order the actors stay
    // instead of being built again.
    if (races == shownRaces) return;
    shownRaces = races;
    background.ClearActors();
    // Ends with the races or with the background's places, whichever run out first: of 5 races, 3
    // places take the first 3.
    for (int32_t place = 0; place < int32_t(races.size()) && background.GetActorPosition(place); ++place) {
        const auto foe = std::make_shared<ActorSchema>();
        foe->race = races[size_t(place)];
        foe->level = foe->grade = 1;
        background.CreateActor(place, foe, false, TeamFlagType::None, int32_t(EquipPresetIdx::Default));
    }
}

void NormalMissionEntryView::RefreshRewardList() {
    if (rewardList) Chosen().ShowRewards(*rewardList);
    Write(labelStars, Chosen().StarsAsked());
}

void NormalMissionEntryView::RefreshLowerDegreeProgress(int32_t difficulty, int32_t minHigher, int32_t maxHigher) {
    if (!labelDifficultyDegreeProgress) return;
    const String name = StageDescTool::BuildMissionDifficulty(MissionType(Param()->missionSchema->type), difficulty);
    // Both numbers are relative to the difficulty. If it starts at degree 6 and has 4, a
    // mission.degree of 8 gives reached 2 and reads 3 of 4. From 10 on the text for a finished one
    // appears, and at 3 the negative result is raised to 0 of 4.
    const int32_t count = SumOfDegrees(Data(), minHigher, maxHigher);
    const int32_t reached = Param()->missionSchema->degree - Data().GetDegreeByHigherAndLower(minHigher, 0);
    labelDifficultyDegreeProgress->SetText(
        reached >= count ? Format(Localizer::LT("code.normalmissionentryview.7"), name)
                         : Format(Localizer::LT("code.normalmissionentryview.6"), name, std::max(0, reached + 1), count));
}

void NormalMissionEntryView::WatchTimes() {
    TimeEventSystem& events = TimeEventSystem::Attach(Object());
    // This method calls itself again when the open hours end, so the old timers have to go before
    // new ones are set.
    events.Clear();
    const int64_t now = Now();
    // The expedition is dereferenced below without a check; this condition has to guarantee that
    // there is one.
    if (Chosen().IsSquadInExpedition())  // once it is home, it can set out from here
        events
            .SetTimeout("RemainedExpeditionCompleteTime", TimeEventPriority::Medium,
                        Team().GetExpedition(Chosen().ExpeditionUid())->endTime + 1 - now)
            .SetOnUpdate([this](int64_t left) {
            Write(labelAway, Localizer::LTFormat("ui.guestnight.away", SquadDescTool::BuildTimeAway(left)));
        }).SetOnTime([this](int64_t) {
            RefreshSquad();
            RefreshAll();
            return TimeEventOnTimeResult::KeepRunning;
        });
    const int64_t end = PlanSchemaUtil::GetLastTimeRangeOfPlan(Data().plan.get(), now).end;
    // With no end ahead there is nothing to count down. A timer for the expedition set above
    // stays.
    if (end <= now) return;
    events.SetTimeout("RemainedMissionEntryCountInitTime", TimeEventPriority::Medium, end - now)
        .SetOnUpdate([this](int64_t remaining) {
        if (labelRemainedmissionEntryCountInitTime)
            labelRemainedmissionEntryCountInitTime->SetText(
                Format(Localizer::LT("code.normalmissionentryview.8"), TimeFormatter::GetRemainTimeString(remaining)));
    }).SetOnTime([this](int64_t) {
        RefreshAll();
        // Looks for the end that now applies. It has cleared the events and set its own by the
        // time it returns, so the timer that called it is told to stop.
        WatchTimes();
        return TimeEventOnTimeResult::StopRunning;
    });
}

// ---- into the battle ----

void NormalMissionEntryView::OnBattle() { Begin(false); }
void NormalMissionEntryView::OnContinuousBattle() { Begin(true); }
void NormalMissionEntryView::Begin(bool doContinuousBattle) {
    // Both buttons end here and differ only in the flag. The hooks let the shared battle start
    // store the choice, refresh this screen and hand over the battle's output.
    Chosen().Begin({.owner = this,
                    .keep = [this] { KeepSelection(); },
                    .changed = [this] { RefreshAll(); },
                    .setOut =
                        [this](const Ptr<BattleViewOutput>& output) {
        // ShowWhatHasOpened takes this on the next startup to tell what the battle has changed.
        Param()->battleViewOutput = output;
        // Remembered outside the parameters too, so that a screen opened without a choice can
        // begin at this degree.
        if (TeamSaveData* saved = Session::Instance().TeamSaveData())
            saved->SaveLastBattleNormalMission(Param()->missionSchema->type, _higherDegree, _lowerDegree);
    }},
                   doContinuousBattle);
}

void NormalMissionEntryView::MoveToSquadView() {
    KeepSelection();
    // Without a stage for the degree the choice is stored but no squad is set up.
    if (const StageData* stage = Chosen().Stage()) StartMissionBattleUtil::SetupMissionSquad(*stage, *Param()->missionSchema, _squadIdx);
}
/// A key; null: they can go, or are out and can be looked after. Oil is to be had there.
const char* NormalMissionEntryView::WhyNotSend() const {
    const MissionSchema& mission = *Param()->missionSchema;
    const int64_t now = Now();
    // Only filled in as far as the checks need it: the uid to find it among the known ones, and
    // the degree for the high solo squad.
    ExpeditionSchema easiest;
    easiest.uid = Chosen().ExpeditionUid();
    if (_squadIdx == SquadSchema::SoloHighMissionSquadIdx) easiest.degree = TeamRows().soloHighMissionDegree;  // others go to those before
    const auto known = ExpeditionUtil::FindExpeditions(Team(), ExpeditionType::NormalMission, now);
    // An expedition among the known ones needs no further reason, so the checks on battles left
    // and degree do not apply to it.
    if (std::ranges::find(known, easiest.uid, &ExpeditionSchema::uid) != known.end()) return nullptr;
    if (!StartMissionBattleUtil::CheckRemainedMissionBattleCnt(1, mission)) return "code.startmissionbattleutil.1";
    if (mission.degree < 1 && !Data().forceUnlockAllDegrees) return "code.expeditionutil.4";  // however strong they are
    const char* why = ExpeditionUtil::WhyNot(Team(), easiest, now);
    // Not being known, it needs some reason even if WhyNot finds none. A lack of energy is not
    // given as the reason either; both cases get the text about the harder ones.
    return why && why != ExpeditionUtil::NoEnergy ? why : "ui.expedition.harderfirst";  // only so many are offered at a time
}
void NormalMissionEntryView::MoveToExpeditionView() {
    // Asked again, because the switch shows only what held at the last RefreshAll.
    if (const char* why = WhyNotSend()) return UIAlert::Refuse(why);
    KeepSelection();
    const auto param = std::make_shared<ExpeditionViewParam>();
    param->startupExpeditionUid = Chosen().ExpeditionUid();
    ViewLoader::Instance().Push(ViewType::ExpeditionView, param);
}

void NormalMissionEntryView::OnCleanup() {
    KeepSelection();  // he may only have looked whether somebody can get stronger for it
    // The timers' callbacks use this screen, so they must not outlast it.
    TimeEventSystem::Attach(Object()).Clear();
    ViewBackgroundManager::Leave();
}

}  // namespace game

/*
 * Fills the pages shown after a battle and plays their timed steps: a mission or a lamp won, a
 * battle lost, a hero awakened. Each page reads the ReportViewParam when it is entered, writes its
 * labels and switches, and passes on to the shared OnEnter; RunSequence then takes the steps one
 * by one and returns true for those it has dealt with. The pages of a win build on
 * ReportViewContextCleared for objectives, rank letter and another try. The page of a defeat works
 * out help, advice and darkLamp on entering, and its buttons act on these later, so what is done
 * matches what was written.
 */
#include "screens/report/ReportViewContexts.h"

#include <algorithm>

#include "account/adventure/WorldMap.h"
#include "account/hero/ActorDescTool.h"
#include "account/inn/RozoSupportBuffUtil.h"
#include "account/modes/ManorDefenseDescTool.h"
#include "account/modes/StageDescTool.h"
#include "account/modes/StageRank.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "account/team/SquadSchemaUtil.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "battle/rules/manor/GameMode_ManorDefense.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/report/BattleEnd.h"
#include "battle/show/report/LastBlow.h"
#include "battle/show/report/UIBattleRecordPopup.h"
#include "battle/show/speech/CallOut.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/ManorRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/tables/SoundTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/scene/SceneCamera.h"
#include "engine/scenery/PlaceLook.h"
#include "engine/scenery/PlaceView.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIWidget.h"
#include "screens/adventure/AdventureContextHelper.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/map/DarkLamp.h"
#include "screens/adventure/map/NextLamp.h"
#include "screens/adventure/map/UIAdventureEntryPopup.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "screens/adventure/quests/QuestWidgets.h"
#include "screens/hero/HeroScenes.h"
#include "screens/hero/RozoSupports.h"
#include "screens/lesson/TutorialManager.h"
#include "screens/manor/ManorTowerLayoutView.h"
#include "screens/manor/StartManorDefenseBattleUtil.h"
#include "screens/mission/MissionWidgets.h"
#include "screens/mission/StartMissionBattleUtil.h"
#include "screens/parts/hero/HeroViewParam.h"
#include "screens/parts/item/ForgeViewParam.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/report/ReportPopups.h"
#include "screens/parts/team/SquadViewParam.h"
#include "screens/parts/team/UITeamInfo.h"
#include "screens/raid/ArenaUtil.h"
#include "screens/raid/RaidFinaleView.h"
#include "screens/report/ArenaReports.h"
#include "screens/report/UIActorBattleReportList.h"
#include "screens/report/UIGameObjectiveInfo.h"
#include "screens/team/SquadUtil.h"
#include "showcase/ViewBackgroundManager.h"
#include "sound/BackgroundSoundManager.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UINumberCounter.h"
#include "ui/ViewLoader.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

// Whatever MAY_LACK names stands in MEMBERS too. Code that uses such a field directly has to test
// it first, as is done below for labelIdeas, labelVictor and awardList.
MEMBERS(ReportViewContextCleared, anchorMasters, anchorWidths, teamInfo, teamExpCounter, listActors, gameResourceList, stateNoRewards,
        stateBagIsFull, labelTime, labelEnergyCost, labelSpent, rankObjectiveList, specialRankObjectiveList, rankObjectiveRoot,
        specialRankObjectiveRoot, rankObjectiveEmpty, switcherRetryExists, rootRankEffect, labelRank, starScaleCurve, clearEffectPath,
        effectRoot)
MAY_LACK(ReportViewContextCleared, teamInfo, teamExpCounter, listActors, rankObjectiveList, rankObjectiveRoot)
MEMBERS(ReportViewContextMission, missionInfo, labelMissionDegree)
MEMBERS(ReportViewContextAdventure, supportInfo, switcherHasRozoSupportAccumBonusReward, switcherIsSpecialQuestStoryReplay,
        stateSubQuestReward, storyObjectiveRoot, subQuestObjectiveRoot, questObjectiveList, rankObjectiveListContainsVictoryObjective,
        labelTitle, labelPlace, labelStageTitle, labelStory, labelBack, nextLamp)
MEMBERS(ReportViewContextDefeat, defeatEffectPath, sprDefeat, effectRoot, defeatSprScaleCurve, switcherCanRetry, labelTitle, labelPlace,
        labelTime, labelEnergyCost, labelBack, labelAdvice, switcherHasAdvice, labelDarkLamp, switcherHasDarkLamp, labelIdeas,
        switcherHasIdeas, switcherHasCalls, switcherHasVictor, switcherCanFollowAdvice, switcherHelpsForFree, texVictor, labelVictor,
        awardList, labelAmong, labelBefore, labelShort)
MAY_LACK(ReportViewContextDefeat, labelIdeas, switcherHasIdeas, switcherHasCalls, switcherHasVictor, switcherCanFollowAdvice, texVictor,
         labelVictor, awardList, labelAmong, labelBefore, labelShort)
METHODS(ReportViewContextDefeat, GoToHeroView, GoToForgeView, GoToSquadView, FollowAdvice, GoToDarkLamp)
MEMBERS(ReportViewContextAwakening, rootRest)

namespace {

/// What another try costs.
String EnergyCost(const ReportViewParam& report) {
    // Without a stage there is no price to show, and the lines below dereference it.
    if (!report.stageData) return Empty;
    // The manor has a price of its own, which depends neither on the stage nor on the point.
    if (report.manorType != 0) return StartManorDefenseBattleUtil::CostOfNext();
    const StageData& stage = *report.stageData;
    const MissionData* mission = RowOf::Mission(report.missionType);
    // A negative degree stands for a battle that is no mission, or a stage the mission doesn't
    // list. Both fall back to the price of the stage itself, for which the point counts as well.
    const int32_t degree = mission ? mission->GetDegreeByStageId(stage.stageId) : -1;
    return Format("{0}",
                  degree >= 0 ? mission->GetEnergyCostByDegree(degree) : StartBattleCommonUtil::GetEnergyCost(1, stage, report.pointUid));
}

String WhereItWas(const ReportViewParam& report) {
    // The first kind that is set decides: mission, then manor, then a point on the road. A report
    // with none of them gets no name.
    if (report.missionType != 0) return StageDescTool::BuildMissionName(MissionType(report.missionType));
    if (report.manorType != 0)
        return Format("{0}: {1}", ManorDefenseDescTool::BuildManorName(report.manorType),
                      ManorDefenseDescTool::BuildManorDegreeName(ManorBattle::DegreeOf(*report.battle)));
    if (report.pointUid == 0) return Empty;
    // What was fought for a favour or for the inn has a name only there.
    const Quest* quest = report.questObjectiveTargetContext ? report.questObjectiveTargetContext->quest : nullptr;
    // The quest's own title goes first; a point fought over without a quest is named after the
    // point.
    return quest ? AdventureQuestNameHelper::Instance().GetCommonQuestBattleEntryPopupTitle(*quest)
                 : StageDescTool::BuildWorldPointTitle(report.pointUid, false);
}

/// A lamp may also have been chosen from a page that says where things come from, and he comes back to that.
String WhereBackLeads() {
    // Decided by the screen beneath the report, so it has to be asked while the report is still on
    // top.
    return Localizer::LT(ViewLoader::Instance().PrevViewType() == ViewType::AdventureView ? "ui.report.back" : "ui.report.away");
}

}  // namespace

// Turns the place behind the report to its lit look, over the given seconds or at once for zero.
// Does nothing where there is no background, no place in it or no lighting.
void LightLamp(float seconds) {
    const ViewBackground* stage = ViewBackgroundManager::Instance().Current();
    auto* place = stage ? stage->Object().Get<PlaceView>() : nullptr;
    auto* lighting = place ? place->Object().Get<SceneLighting>() : nullptr;
    if (!lighting) return;
    // Copied before Show, as the tween needs both ends: this one from before the change, and lit,
    // which is captured after it.
    const SceneLight dark = lighting->light;
    place->Show("stage-lamp-lit");
    if (seconds <= 0) return;
    // The lamps are captured as a copy, so each step scales from the full radius and not from one
    // already made smaller. The live list must keep at least as many lamps while this runs, since
    // it is indexed by the copy.
    const auto run = [lighting, dark, lit = lighting->light, lamps = lighting->lamps](float share) {
        // Squaring makes the heroes lag behind the lamps: at a share of 0.5 the radii are at half,
        // the light on the heroes at a quarter of its way.
        lighting->light = Between(dark, lit, share * share);  // the heroes after the glass
        for (size_t i = 0; i < lamps.size(); ++i) lighting->lamps[i].radius = lamps[i].radius * share;
    };
    // Goes back to the dark start at once, so the lit look set by Show isn't seen before the tween
    // takes its first step.
    run(0);
    place->GetWorld().GetTweens().Run(lighting, 0, 1, {.seconds = seconds, .ease = Ease::OutCubic}, run);
}

// ---- a stage was cleared ----

void ReportViewContextCleared::OnStartup() {
    SetupAnchorMaster(anchorMasters, anchorWidths);
    // Stays hidden until PlayClearGradeAnim has a letter to show. A battle that earns none leaves
    // it so.
    if (rootRankEffect) rootRankEffect->Object().SetActive(false);
    ReportViewContext::OnStartup();
}

// The mission and the road fill in their own parts first and then call this. Whatever they want to
// say differently in labelSpent has to be written afterwards, because it is overwritten here.
void ReportViewContextCleared::OnEnter() {
    SetTeamInfo(teamInfo, teamExpCounter, listActors);
    Write(labelTime, UIBattleRecordPopup::TimeOf(Param()->playTime));
    Write(labelSpent, BattleEnd::WhySpent(*Param()));
    ReportViewContext::OnEnter();
}

bool ReportViewContextCleared::OnRetryStage() { return BattleEnd::GoAgain(*Param()); }

// Builds one list of lines and shows it twice through different filters, once for the rank and
// once for the special rank. Without a stage it returns early and leaves the roots as they were.
void ReportViewContextCleared::ShowObjectives(bool withVictory) {
    if (!Param()->stageData) return;
    const auto lines =
        UIGameObjectiveSource::BuildList(Param()->stageData->rankObjectives, Param()->clearRank, withVictory, Param()->earlierStars);
    // Tells whether any line is left to show. A page without that list answers false, just like an
    // empty one.
    const auto fill = [&](const Ref<UIGameObjectiveList>& list, GameObjectiveType type, bool victoryToo) {
        if (!list) return false;
        // The list keeps this filter after the function has returned, so type and victoryToo are
        // captured by value.
        list->customFilter = [type, victoryToo](const List<Ptr<UIGameObjectiveSource>>& all) {
            List<Ptr<UIGameObjectiveSource>> shown = Empty;
            for (const auto& line : all) {
                const RankObjectiveData& row = *line->rankObjectiveData;
                // Victory is one of the rank objectives in the data, so it has to be told apart by
                // its condition and not by its type.
                const bool isVictory = row.condition == int32_t(GameObjectiveConditionType::StageVictory);
                if (row.objective == int32_t(type) && (victoryToo || !isVictory)) shown.push_back(line);
            }
            return shown;
        };
        // The filter has to be in place before this, and the count is asked for afterwards, so
        // that it speaks of the new lines.
        list->SetSourceList(lines).Renew();
        return list->FilteredSourceCount() > 0;
    };
    Show(rankObjectiveRoot, true);
    // The rank part stays visible and shows a note when it has no lines, while the special part
    // below disappears altogether.
    Show(rankObjectiveEmpty, !fill(rankObjectiveList, GameObjectiveType::Rank, withVictory));
    Show(specialRankObjectiveRoot, fill(specialRankObjectiveList, GameObjectiveType::SpecialRank, false));
}

// Claims the two steps of the win, text and grade, and hands back the rest with false.
// MakeBackable is handed back too, even when it has just started a lesson.
bool ReportViewContextCleared::RunSequence(const Step& step, float& processedDuration) {
    // Read from the label that PlayClearGradeAnim writes, so it speaks for this battle only once
    // the grade step has run. The grade has to come before MakeBackable in the sequence.
    const bool hasLetter = labelRank && !labelRank->Text().empty();
    if (step.type == ReportViewSequence::SequenceType::MakeBackable && hasLetter && TutorialManager::HasInstance())
        TutorialManager::Instance().TryStart(TutorialStartCondType::OnShowPopup, "ReportGrade");  // the first one is explained
    const bool isOwn =
        step.type == ReportViewSequence::SequenceType::ClearTextAnim || step.type == ReportViewSequence::SequenceType::ClearGradeAnim;
    if (!isOwn) return false;
    if (step.type == ReportViewSequence::SequenceType::ClearTextAnim) PlayClearTextAnim(step.duration);
    else PlayClearGradeAnim(step.duration);
    // Tells the caller how long the step takes; both animations were started with the same time.
    processedDuration = step.duration;
    return true;
}

// Light, effect and sound start together, but the light alone is stretched to the length of the
// step.
void ReportViewContextCleared::PlayClearTextAnim(float duration) {
    LightLamp(duration);
    AttachEffect(clearEffectPath, effectRoot);
    UISoundTable::PlaySound(UISoundType::Clear);
}

// The sound is heard even when no letter follows.
void ReportViewContextCleared::PlayClearGradeAnim(float duration) {
    UISoundTable::PlaySound(UISoundType::Star);
    const Ptr<const StageData>& stage = Param()->stageData;
    // Stars are bits, and those from earlier battles are masked out: with 7 reached now and 3 held
    // before, 7 & ~3 leaves 4, the one new star. The letter is therefore about what this battle
    // added.
    const int32_t reached = Param()->clearRank & ~Param()->earlierStars;  // in this battle
    const String letter = stage ? StageRank::GetGradeLetter(*stage, reached) : String(Empty);
    Write(labelRank, letter);
    if (!letter.empty()) PopIn(rootRankEffect, starScaleCurve, duration);
}

// ---- missions ----

void ReportViewContextMission::OnEnter() {
    const auto type = MissionType(Param()->missionType);
    const MissionData* data = RowOf::Mission(int32_t(type));
    // Stays at -1 without a mission row or a stage, and then the degree label is left untouched.
    const int32_t degree = data && Param()->stageData ? data->GetDegreeByStageId(Param()->stageData->stageId) : -1;
    if (missionInfo && data) missionInfo->SetSource(Team().GetMission(Param()->missionType));
    if (degree >= 0) Write(labelMissionDegree, StageDescTool::BuildMissionDegree(type, degree));
    Write(labelEnergyCost, EnergyCost(*Param()));
    // Two separate reasons against another try: none are left, or this mission doesn't take the
    // same heroes twice. They are kept apart because the second needs words of its own at the end.
    const bool hasTries = BattleEnd::CanGoAgain(*Param()), rests = data && data->cantUseUsedActors;  // whoever has won
    // Where the heroes have to rest there is no button, even though tries remain.
    Switch(switcherRetryExists, hasTries && !rests);
    ShowObjectives(true);
    SetRewards(gameResourceList, stateBagIsFull, stateNoRewards);
    ReportViewContextCleared::OnEnter();
    // Has to follow the OnEnter above, which writes the same label and would replace these words.
    if (hasTries && rests) Write(labelSpent, Localizer::LT("ui.manor.rest"));
}

// ---- the road ----

void ReportViewContextAdventure::OnEnter() {
    // The point is looked up before anything else, since the objectives, the support, the retry
    // button and RunSequence all read _pointData.
    const WorldData* world = Team().adventure ? Team().adventure->GetWorldData() : nullptr;
    _pointData = world ? world->GetWorldPointData(Param()->pointUid) : nullptr;
    // Everything below dereferences the point, so a missing one stops here with its uid in the
    // message.
    if (!_pointData) throw std::logic_error("the road has no such point: " + std::to_string(Param()->pointUid));
    const bool isSubQuest = _pointData->pointType == WorldPointType::SubQuest;
    Write(labelTitle, Localizer::LT(IsSubQuestPoint() ? "ui.report.ours" : "ui.report.won"));
    Write(labelPlace, WhereItWas(*Param()));
    for (const auto& label : labelBack) Write(label, WhereBackLeads());
    Write(labelEnergyCost, EnergyCost(*Param()));
    SetRozoSupportInfo();
    SetObjectives();
    if (nextLamp) nextLamp->Object().SetActive(false);  // until its step
    // Quests and other points have different widgets for a battle without rewards. The one that
    // doesn't belong here is hidden, and the fitting one is passed to SetRewards below.
    Show(isSubQuest ? stateNoRewards : stateSubQuestReward, false);
    // SetRewards gets an empty reference for this widget on a quest and so can't hide it; that has
    // to be done here.
    if (isSubQuest) Show(stateBagIsFull, false);
    SetRewards(gameResourceList, isSubQuest ? Ref<GameObject>() : stateBagIsFull, isSubQuest ? stateSubQuestReward : stateNoRewards);
    Switch(switcherIsSpecialQuestStoryReplay, IsSpecialQuestStoryReplay(_pointData->uid));
    // Repeat stages may be fought again wherever they lie; otherwise a story point or a quest
    // offers no second try. The stage is dereferenced after CanGoAgain has agreed, so that test
    // has to stay in front.
    Switch(switcherRetryExists, BattleEnd::CanGoAgain(*Param()) && (StageBalanceData::IsRepeatStage(Param()->stageData->stageId) ||
                                                                    (!_pointData->isSubPoint && !isSubQuest)));
    ReportViewContextCleared::OnEnter();
}

// The bonus switch tells what was gained in this battle, while the panel also appears when a
// support applies at this moment without having given anything.
void ReportViewContextAdventure::SetRozoSupportInfo() {
    const bool hasBonus = std::ranges::any_of(
        Param()->rewardParams->rewards, [](const auto& thing) { return thing && thing->tag == int32_t(GameResourceTag::RozoBonusReward); });
    Switch(switcherHasRozoSupportAccumBonusReward, hasBonus);
    if (!supportInfo) return;
    const Ptr<RozoSupportSchema>& support = Team().support;
    const auto kind = int32_t(RozoSupportBuffUtil::GetBuffContentsTypeByWorldPoint(*_pointData));
    // A bonus is enough to show the support, even if it no longer applies by the time the report
    // opens. Without a support the panel stays hidden, whatever the rewards say.
    const bool isShown = support && (hasBonus || RozoSupportBuffUtil::IsApplicableSupport(*support, kind, Now()));
    supportInfo->Object().SetActive(isShown);
    // Asked for only when shown, because support may be null otherwise.
    if (isShown) supportInfo->SetSource(RozoSupportRows().FindRozoSupportData(support->lastSupportType));
}

void ReportViewContextAdventure::SetObjectives() {
    // Everything is hidden first, so a branch below has to show just its own root and nothing
    // remains from another kind of point.
    for (const Ref<GameObject>& root : {rankObjectiveRoot, specialRankObjectiveRoot, storyObjectiveRoot, subQuestObjectiveRoot})
        Show(root, false);
    // Tested before the type: a point marked as a sub point shows its story even if its type is
    // Repeat or SubQuest.
    if (_pointData->isSubPoint) {
        Show(storyObjectiveRoot, true);
        Write(labelStageTitle, StageDescTool::BuildStoryTitle(_pointData->uid));
        Write(labelStory, StageDescTool::BuildStoryText(_pointData->uid));
    } else if (_pointData->pointType == WorldPointType::Repeat) {
        Show(storyObjectiveRoot, true);
        Write(labelStageTitle, Localizer::LT("code.reportviewcontextadventure.1"));
        Write(labelStory, UIAdventureEntryPopup::GetRepeatTypeCompleteText(_pointData->areaId, _pointData->uid));
    } else if (_pointData->pointType == WorldPointType::SubQuest) {
        Show(subQuestObjectiveRoot, true);
        List<Ptr<UIQuestObjectiveInfoSource>> lines = Empty;
        // Each line is given the address of an objective inside stepData, so that data has to
        // outlive the list.
        const auto& target = Param()->questObjectiveTargetContext;
        if (target && target->stepData)
            for (const auto& objective : target->stepData->objectives)
                lines.push_back(std::make_shared<UIQuestObjectiveInfoSource>(
                    UIQuestObjectiveInfoSource{target->quest, target->stepData->id, &objective}));
        // Also done when there is no step: the list is then renewed empty and doesn't keep older
        // lines.
        if (questObjectiveList) questObjectiveList->SetSourceList(lines).Renew();
    } else {
        // ShowObjectives brings back the rank roots hidden above, as far as there is something to
        // show.
        ShowObjectives(rankObjectiveListContainsVictoryObjective);
    }
}

bool ReportViewContextAdventure::IsSpecialQuestStoryReplay(int32_t pointUid) {
    const SpecialQuestManager* quests = SpecialQuestManager::Instance();
    // Without the manager, or with pack 0 for a quest outside any pack, the battle doesn't count
    // as a replay.
    if (!quests) return false;
    const int32_t pack = quests->GetStoryQuestPackTypeByQuest(AdventureContextHelper::GetRelatedQuestFromWorldPoint(pointUid));
    return pack != 0 && SpecialQuestStoryQuestStateHelper::IsCompletedOnceOrMore(quests->GetStoryQuestPackState(pack));
}

// A step not meant for this kind of point is answered with true and no duration of its own, which
// skips it rather than leaving it to the caller.
bool ReportViewContextAdventure::RunSequence(const Step& step, float& processedDuration) {
    if (!(IsSubQuestPoint() ? step.forSubQuest : step.forMainQuest)) return true;
    // The lamp learns what to promise just before its step. The step isn't used up by this and
    // goes on to ReportViewContextCleared.
    if (nextLamp && step.target.Get() == &nextLamp->Object()) {
        const auto& wanted = Param()->questObjectiveTargetContext;
        nextLamp->Promise(_pointData->uid, wanted ? wanted->quest : nullptr);
    }
    return ReportViewContextCleared::RunSequence(step, processedDuration);
}

// ---- lost ----

/// Where a squad is too weak no single step is the answer. Empty: it was strong enough, or others decided.
static String HowFarOff(const ReportViewParam& report) {
    using enum BattleContentsType;
    // Kinds of battle that the player's own squad fights by itself. Elsewhere its power alone says
    // little about the defeat.
    const bool isAlone = report.contentsType == Adventure || report.contentsType == Mission || report.contentsType == ManorDefense ||
                         report.contentsType == Awakening;
    if (!isAlone || !report.squadSchema || !report.stageData) return Empty;
    const int32_t squad = report.squadSchema->idx, own = Team().CalcSquadBattlePower(squad);
    const MissionData* mission = report.missionType != 0 ? RowOf::Mission(report.missionType) : nullptr;
    // Stays 0 for anything but a mission, which sends the choice below on to the calculators.
    const int32_t asked = mission ? mission->GetBattlePower(mission->GetDegreeByStageId(report.stageData->stageId)) : 0;
    // The figure the mission itself asks for goes first, then the one worked out from the stage.
    // Awakening is calculated from the stage alone, without the squad.
    const int32_t advised = asked > 0                          ? asked
                            : report.contentsType == Awakening ? SuggestedTeamBattlePowerCalculator::Calc(*report.stageData)
                                                               : SuggestedTeamBattlePowerCalculator::Calc(squad, *report.stageData);
    // Equal power counts as enough: 900 against 1000 gets the words, 1000 against 1000 gets none.
    return own < advised ? Localizer::LTFormat("ui.report.short", own, advised) : String(Empty);
}

/// Who has fought in a company of several meets them once more.
static bool WereTogether() { return Stage::Instance() && GameModeUtility::IsArenaPvEMode(Stage::CurrentMode().Type); }
/// Quests and interludes are fought where no lamp waits.
static bool IsDarkLamp(int32_t pointUid) {
    // Takes it for granted that the road exists, so OnEnter asks only after it has made sure that
    // the battle was fought there.
    const AdventureSchema& road = *Team().adventure;
    const WorldPointData* point = road.GetWorldData()->GetWorldPointData(pointUid);
    // A lamp that was lit before isn't dark any more, so losing there again is worded like any
    // other defeat.
    return point && point->pointType == WorldPointType::Field && !point->isSubPoint &&
           !WorldSchemaBaseUtil::IsWorldPointCleared(road.GetWorldPoint(pointUid).get());
}
// Optional parts are filled only where the page has labels for them. Advice is one of these: on a
// page without labelAdvice both help and advice stay empty, and FollowAdvice finds nothing to do.
void ReportViewContextDefeat::OnEnter() {
    const bool isRoad = Param()->contentsType == BattleContentsType::Adventure;
    Write(labelTitle, Localizer::LT(isRoad && IsDarkLamp(Param()->pointUid) ? "ui.report.lost" : "ui.report.beaten"));
    for (const auto& label : labelBack) Write(label, WhereBackLeads());
    Switch(switcherCanRetry, BattleEnd::CanGoAgain(*Param()));
    // Null unless several fought together, so the uses below also serve as the test for that.
    const auto* live = WereTogether() ? Param()->Reward<ArenaReportRewardParam>() : nullptr;
    Write(labelPlace, live && live->game ? live->BossName() : WhereItWas(*Param()));
    Write(labelTime, UIBattleRecordPopup::TimeOf(Param()->playTime));
    for (const auto& label : labelEnergyCost) Write(label, EnergyCost(*Param()));
    Write(labelShort, HowFarOff(*Param()));
    const String spent = BattleEnd::WhySpent(*Param());
    // A reason why no try is left takes the place of the usual words.
    Write(labelBefore, spent.empty() ? Localizer::LT("ui.report.before") : spent);
    if (!labelAdvice.empty()) ShowAdvice();
    if (labelDarkLamp) ShowDarkLamp();
    if (labelIdeas) ShowIdeas();
    if (labelVictor) ShowVictor();
    if (awardList) Write(labelAmong, live ? awardList->Fill(live->game.get()) : String(Empty));
    ReportViewContext::OnEnter();
}

/// The manor was held by heroes alone.
bool ReportViewContextDefeat::LacksTowers() const {
    // The kind of battle is tested first, because the cast to ManorBattle makes sense for no
    // other.
    return Param()->contentsType == BattleContentsType::ManorDefense && Param()->battle->As<ManorBattle>()->layout->towers.empty();
}

/// For how many of those who have stayed in camp. Other battles have rules about who may go.
int32_t ReportViewContextDefeat::RoomForMore() const {
    const Ptr<SquadSchema>& squad = Param()->squadSchema;
    if (!squad || Param()->contentsType != BattleContentsType::Adventure) return 0;
    // The team's heroes include those already in the squad, so these are subtracted at the end.
    // With 5 places, 4 heroes and 3 of them in the squad, min(5, 4) - 3 leaves room for 1. A
    // negative result becomes 0.
    const int32_t places = SquadSchemaUtil::GetMaxActorNumInSquad(squad->idx, Param()->stageData.get());
    return std::max(0, std::min(places, int32_t(Team().actors.size())) - squad->GetActorNum());
}

/// Null: somebody mends already, or nobody could.
Ptr<ActorSchema> ReportViewContextDefeat::MissingSupporter() const {
    const bool isRoad = Param()->contentsType == BattleContentsType::Adventure;
    return isRoad && Param()->squadSchema ? SquadSchemaUtil::FindMissingSupporter(*Param()->squadSchema, Team()) : nullptr;
}

/// Who could go in place of the one who went alone, or on the road of whoever is missed least, and is stronger than what is advised would
/// make him: by a tenth at least, since a player knows his own heroes. Who mends makes room only for somebody who does, too. Null: nobody.
Ptr<ActorSchema> ReportViewContextDefeat::StrongerInCamp() const {
    const Ptr<SquadSchema>& squad = Param()->squadSchema;
    const StageData* stage = Param()->stageData.get();
    const bool isRoad = Param()->contentsType == BattleContentsType::Adventure;
    // A mission counts only if its squad has a single place, as then it is clear who would be
    // replaced.
    const bool isAlone =
        squad && Param()->contentsType == BattleContentsType::Mission && SquadSchemaUtil::GetMaxActorNumInSquad(squad->idx, stage) == 1;
    // The test for empty slots protects the front() below.
    if (!squad || squad->slots.empty() || (!isRoad && !isAlone)) return nullptr;
    // Never shown from here: it is the page the squad screen would get, built to learn who may be
    // assigned to this battle.
    const auto page = isRoad ? SquadViewParamCreator::CreateForAdventure(stage, squad->idx)
                             : SquadViewParamCreator::CreateForMission(stage, Team().GetMission(Param()->missionType).get(), squad->idx);
    const Ptr<ActorSchema> goes =
        isRoad ? SquadSchemaUtil::FindLeastMissed(*squad, Team()) : Team().FindActor(squad->slots.front()->actorId);
    if (!page || !goes) return nullptr;
    // Every hero is measured alone and in the default outfit, which puts the one who went and
    // those in camp on the same footing.
    const auto powerOf = [](const ActorSchema& hero) {
        return Team().CalcBattlePowerByActorIds({hero._id}, int32_t(EquipPresetIdx::Default));
    };
    const auto mends = [](const ActorSchema& hero) {
        return hero.CachedRaceData() && hero.CachedRaceData()->positionType == int32_t(ActorPositionType::PureSuport);
    };
    Ptr<ActorSchema> best;
    const int32_t own = powerOf(*goes);
    // Sets the bar for a swap. At a power of 1000 a hero must exceed 1100; if the advice helps now
    // and would add 150, he must exceed 1150, or following the advice would do as much.
    int32_t strongest = own + std::max(own / 10, advice.HelpsNow() ? advice.gain : 0);
    for (const auto& hero : SquadUtil::GetAssignableActors(squad->idx, *page, SquadUtil::GetAssignableActorsMode::All)) {
        if (squad->FindSquadSlotByActorId(hero->_id) || (isRoad && mends(*goes) && !mends(*hero))) continue;
        const int32_t power = powerOf(*hero);
        // Each better hero raises the bar, so the strongest remains, and of two equals the one
        // found first.
        if (power > strongest) strongest = power, best = hero;
    }
    return best;
}

/// An empty place comes before any practice, somebody else's place before what is paid or gathered for: who mends helps by more.
ReportViewContextDefeat::Help ReportViewContextDefeat::FirstHelp() {
    // The action holds the hero by shared pointer, since it is kept in help until the button is
    // pressed.
    const auto send = [this](const char* words, const Ptr<ActorSchema>& hero) {
        return Help{Localizer::LTFormat(words, ActorDescTool::GetActorName(hero->race)), [this, hero] { GoToSquad(hero); }};
    };
    // The first answer that fits wins, so the order of these tests is the order of importance. A
    // Help without words means that none fits, and ShowAdvice then falls back on the growth
    // advice.
    if (LacksTowers()) return {Localizer::LT("ui.report.placetowers"), [this] { GoToTowers(); }};
    if (const int32_t more = WereTogether() ? RaidFinaleView::PlacesLeftEmpty() : 0)
        return {Localizer::LTFormat("ui.report.takemore", more), [] { RaidFinaleView::SetOutAgain(); }};
    if (const int32_t more = RoomForMore()) return {Localizer::LTFormat("ui.report.takemore", more), [this] { GoToSquad(); }};
    // Advice that costs nothing goes before the supporter, but doesn't hold back the stronger hero
    // below: there its gain may raise the bar instead.
    const Ptr<ActorSchema> supporter = advice.CostsNothing() ? nullptr : MissingSupporter();
    if (supporter) return send("ui.report.takesupporter", supporter);
    const Ptr<ActorSchema> stronger = StrongerInCamp();
    const bool isRoad = Param()->contentsType == BattleContentsType::Adventure;
    return stronger ? send(isRoad ? "ui.report.takestronger" : "ui.report.sendstronger", stronger) : Help();
}

// Raids and world bosses share an outfit, and whatever isn't named here, such as the road and
// missions, uses Default. That is also the outfit StrongerInCamp measures with.
static EquipPresetIdx OutfitFor(BattleContentsType battle) {
    if (battle == BattleContentsType::Raid || battle == BattleContentsType::WorldBoss) return EquipPresetIdx::Raid;
    return battle == BattleContentsType::GuildWar ? EquipPresetIdx::Pvp : EquipPresetIdx::Default;
}

void ReportViewContextDefeat::ShowAdvice() {
    List<Ptr<ActorSchema>> heroes = Empty;
    // An empty place goes in as null instead of being left out, so the others keep their positions
    // in the squad.
    if (Param()->squadSchema)
        for (const auto& slot : Param()->squadSchema->slots) heroes.push_back(slot ? Team().FindActor(slot->actorId) : nullptr);
    // Has to come before FirstHelp, which reads the advice to decide whether a supporter or a
    // stronger hero is worth naming.
    advice = GrowthAdvice::For(heroes, Team(), Now(), int32_t(OutfitFor(Param()->contentsType)));
    help = FirstHelp();
    // Help with words takes precedence over the growth advice in every switch and label below, as
    // it does in FollowAdvice.
    const bool isAdvised = !help.words.empty();
    Switch(switcherHasAdvice, isAdvised || advice.way != GrowthAdvice::Way::None);
    Switch(switcherCanFollowAdvice, isAdvised || CanFollowAdvice());
    // What costs nothing comes before another try.
    Switch(switcherHelpsForFree, isAdvised || (advice.CostsNothing() && CanFollowAdvice()));
    const String words = isAdvised     ? help.words
                         : advice.hero ? Format("{0}: {1}", ActorDescTool::GetActorName(advice.hero->race), advice.Words())
                                       : String(Empty);
    for (const auto& label : labelAdvice) Write(label, words);
}

/// Nobody leaves the others standing there: they part first.
bool ReportViewContextDefeat::CanFollowAdvice() const { return advice.hero && !(WereTogether() && RaidFinaleView::HasCompany()); }

/// Whoever is stuck here may be strong enough for another lamp, which he has passed by.
void ReportViewContextDefeat::ShowDarkLamp() {
    const bool isAlone = Param()->contentsType == BattleContentsType::Adventure || Param()->contentsType == BattleContentsType::Mission;
    const WorldPointData* lamp = isAlone ? DarkLamp::Find(Param()->pointUid) : nullptr;
    if (lamp && !DarkLamp::IsWorthTheWalk(*lamp)) lamp = nullptr;  // the hardest of them, and still a stroll
    // Kept for GoToDarkLamp, which looks the point up again when the button is pressed. 0 stands
    // for no lamp.
    darkLamp = lamp ? lamp->uid : 0;
    Switch(switcherHasDarkLamp, lamp != nullptr);
    if (lamp) Write(labelDarkLamp, Localizer::LTFormat("ui.report.darklamp", StageDescTool::BuildWorldAreaName(lamp->areaId)));
}

/// What somebody called out, or would have later on. Nights without such words are won by what always helps, and one word alone is
/// little to go by.
void ReportViewContextDefeat::ShowIdeas() {
    const bool isRoad = Param()->contentsType == BattleContentsType::Adventure;
    Switch(switcherHasIdeas, isRoad);
    if (!isRoad) return;
    // These are text keys, not words; the loop below translates them. Without a battle the calls
    // are asked for with seed 0.
    List<String> calls = CallsOf(Param()->battle ? Param()->battle->battleSeed : 0);
    // Has to be set before the general idea is added, or the switch would claim calls that nobody
    // made.
    Switch(switcherHasCalls, !calls.empty());
    if (calls.empty()) calls = {"ui.report.ideas"};
    else if (calls.size() == 1) calls.push_back("ui.report.always");
    std::string ideas;
    // Ideas are separated by an empty line, with none in front of the first.
    for (const String& call : calls) ideas += (ideas.empty() ? "" : "\n\n") + std::string(Localizer::LT(call).View());
    Write(labelIdeas, String(ideas));
}

void ReportViewContextDefeat::ShowVictor() {
    // Found through the seed of the battle, as the calls are. Race 0 means that no victor is
    // known, and the picture and label are left alone.
    const int32_t race = LastBlowBy(Param()->battle ? Param()->battle->battleSeed : 0);
    Switch(switcherHasVictor, race != 0);
    if (race == 0) return;
    if (texVictor) texVictor->SetPicture(PortraitTable::Instance().GetTexture(race, 0));
    Write(labelVictor, Localizer::LTFormat("ui.report.victor", ActorDescTool::GetActorName(race)));
}

bool ReportViewContextDefeat::OnRetryStage() { return BattleEnd::GoAgain(*Param()); }

void ReportViewContextDefeat::ExitStage() {
    if (!WereTogether()) return ReportViewContext::ExitStage();
    // The flag lets the page be left once, however often the button is pressed. GoToDarkLamp uses
    // the same one, so the two ways out also exclude each other.
    if (!std::exchange(_exited, true)) ArenaUtil::MoveToFinaleView();
}

// Hides the picture ahead of its step, so it isn't there before RunSequence lets it pop in. Both
// have to test for the same step type, or the picture would stay hidden or show too early.
bool ReportViewContextDefeat::PreInit(const Step& step) {
    if (step.type != ReportViewSequence::SequenceType::ClearTextAnim) return false;
    if (sprDefeat) sprDefeat->Object().SetActive(false);
    return true;
}
bool ReportViewContextDefeat::RunSequence(const Step& step, float& processedDuration) {
    if (step.type != ReportViewSequence::SequenceType::ClearTextAnim) return false;
    AttachEffect(defeatEffectPath, effectRoot);
    PopIn(sprDefeat, defeatSprScaleCurve, step.duration);
    processedDuration = step.duration;
    return true;
}

namespace {

/// To a screen that opens over the one from which the battle began.
void GoOn(ViewType type, const Ptr<ViewParam>& param) {
    // Asked before anything moves, so a screen that isn't open yet leaves the player on the report
    // with an explanation.
    if (!ViewLoader::Instance().CanShow(type)) return SayNotOpenYet();
    using Edit = ViewStackUpdaterCreator;
    // Both changes go into one queue: first back to the screen beneath, then the new one on top.
    // The way back from there doesn't lead through the report again.
    ViewLoader::Instance().ProcessQueue({Edit::BackToPrev(), Edit::PushAndRemoveCurViewWhenNextPush(type, param)});
}
// A race of -1 asks for no particular hero. The gear entry for the tab is touched only if the
// advice names a thing or an outfit.
void GoToTab(const char* tab, int32_t race = -1, const GrowthAdvice& advice = {}) {
    const auto page = std::make_shared<HeroViewParam>();
    page->startupMode = tab;
    page->startupActorRaceType = race;
    if (advice.thing) page->gear[tab].startupUnequippedItemId = advice.thing->_id;
    if (advice.outfit != 0) page->gear[tab].startupOutfit = advice.outfit;
    page->startupSkill = advice.skill;
    page->startupActorAttrType = advice.side;
    GoOn(ViewType::HeroView, page);
}
// Builds all text keys from one word: "Hero" gives ReportRecommendTitle_Hero,
// ReportRecommendBtn1_Hero and so on. Callers leave the labels empty because they are set here,
// the second only if that way leads somewhere.
void Recommend(const char* about, UIReportRecommendPopup::Way first, UIReportRecommendPopup::Way second = {}) {
    const auto text = [about](const char* what) { return Localizer::LT(Format("ReportRecommend{0}_{1}", what, about).View()); };
    first.label = text("Btn1");
    if (second.go) second.label = text("Btn2");
    UIReportRecommendPopup::Show(text("Title"), text("Desc"), std::move(first), std::move(second));
}

}  // namespace

void ReportViewContextDefeat::GoToHeroView() {
    Recommend("Hero", {Empty, [this] { GoToBasicTab(); }});
}
void ReportViewContextDefeat::GoToForgeView() {
    UIReportRecommendPopup::Way runes;
    // Left without an action while runes are locked, which tells Recommend to give the second
    // button no label.
    if (UnlockDescTool::IsUnlocked(int32_t(UnlockId::Rune))) runes.go = [] { GoToTab("Rune"); };
    Recommend("Forge", {Empty, [] { GoToTab("Equip"); }}, std::move(runes));
}
void ReportViewContextDefeat::GoToSquadView() {
    Recommend("Squad", {Empty, [this] { GoToSquad(); }});
}

void ReportViewContextDefeat::FollowAdvice() {
    // The same precedence as in ShowAdvice, so the button does what the label says.
    if (help.go) return help.go();
    if (!CanFollowAdvice()) return;
    // The shared field is left before another screen opens. CanFollowAdvice has already refused if
    // there is still company.
    if (WereTogether()) ArenaUtil::LeaveField();
    // Advice that can be followed at the forge goes straight there, anything else to the hero's
    // tab. The hero dereferenced below is certain since CanFollowAdvice.
    if (const auto forge = ForgeViewParamUtil::ToFollow(advice)) return GoOn(ViewType::ForgeView, forge);
    GoToTab(advice.Tab(), advice.hero->race, advice);
}

/// From the page from which the battle began, as if he had gone to the lamp itself.
void ReportViewContextDefeat::GoToDarkLamp() {
    const Ptr<WorldPointSchema> lamp = Team().adventure ? Team().adventure->GetWorldPoint(darkLamp) : nullptr;
    // The lamp is tested first, so a missing one doesn't use up the single exit.
    if (!lamp || std::exchange(_exited, true)) return;
    // The popup opens as the follow-up to going back. Its action holds the lamp and not this page,
    // which has been left by then.
    ViewLoader::Instance().ProcessQueue({ViewStackUpdaterCreator::BackToPrev()}, Unasked(),
                                        [lamp] { UIAdventureEntryPopup::Show(lamp, nullptr, {.movePlayerToWorldPointPosition = true}); });
}

void ReportViewContextDefeat::GoToBasicTab() {
    // Remains -1 without a squad, without a controlled hero, or if the team no longer has him.
    int32_t race = -1;
    if (Param()->squadSchema)
        for (const auto& slot : Param()->squadSchema->slots)
            if (slot && slot->isControlActor) {
                const Ptr<ActorSchema> leader = Team().FindActor(slot->actorId);
                race = leader ? leader->race : -1;
                break;
            }
    // If the battle began from the hero screen, that screen is returned to instead of a second one
    // being opened. Only its tab is changed, so the race found above isn't used there.
    if (ViewLoader::Instance().PrevViewType() != ViewType::HeroView) return GoToTab("Basic", race);
    if (auto* page = ViewLoader::Instance().GetViewParam<HeroViewParam>(ViewType::HeroView)) page->startupMode = "Basic";
    ViewLoader::Instance().ProcessQueue({ViewStackUpdaterCreator::BackTo(ViewType::HeroView)});
}

void ReportViewContextDefeat::GoToTowers() {
    const auto page = std::make_shared<ManorTowerLayoutViewParam>();
    page->type = Param()->manorType;
    // Needs the battle itself. FirstHelp offers this way after LacksTowers has already read the
    // towers from it.
    page->degree = ManorBattle::DegreeOf(*Param()->battle);
    GoOn(ViewType::ManorTowerLayoutView, page);
}
// Opens the squad page that fits the battle. An offered hero goes along with it; without one the
// page just opens.
void ReportViewContextDefeat::GoToSquad(const Ptr<ActorSchema>& offered) {
    const Ptr<SquadSchema> squad = Param()->squadSchema;
    const StageData* stage = Param()->stageData.get();
    if (!squad || !stage) return;
    Ptr<SquadViewParam> page;
    if (Param()->contentsType == BattleContentsType::Mission)
        page = SquadViewParamCreator::CreateForMission(stage, Team().GetMission(Param()->missionType).get(), squad->idx);
    if (Param()->contentsType == BattleContentsType::Adventure) page = SquadViewParamCreator::CreateForAdventure(stage, squad->idx);
    if (Param()->contentsType == BattleContentsType::Awakening)
        page = SquadViewParamCreator::CreateForAwakening(*stage, squad->idx, squad->idx - SquadSchema::AwakeningBattleMainSquadIdx_Begin);
    if (Param()->contentsType == BattleContentsType::ManorDefense)  // whoever has lost there rests, and can't be changed
        page = SquadViewParamCreator::CreateForManorDefense(*stage, *Team().GetManorDefense()->GetManor(Param()->manorType),
                                                            StartManorDefenseBattleUtil::WhoseTurnItIs(Param()->manorType, squad->idx));
    // Kinds of battle not listed above have no squad page here, and the button does nothing.
    if (!page) return;
    if (offered) page->offeredActorId = offered->_id;
    GoOn(ViewType::SquadView, page);
}

// ---- awake ----

void ReportViewContextAwakening::OnStartup() {
    ReportViewContext::OnStartup();
    // Zero seconds: the place is lit from the start, with no animation.
    LightLamp(0);
}

void ReportViewContextAwakening::OnEnter() {
    const SquadSchema* squad = Param()->squadSchema.get();
    // The squad index carries the race: Begin + 12 belongs to the hero of race 12. GoToSquad
    // subtracts the same way.
    const Ptr<ActorSchema> hero = squad ? Team().FindActorByRaceType(squad->idx - SquadSchema::AwakeningBattleMainSquadIdx_Begin) : nullptr;
    // The show is for a hero who now stands at level 1. At any other level, or without a hero, the
    // plain report appears at once.
    if (!hero || hero->awkLevel != 1) return ShowRest();
    Show(rootRest, false);
    // Has its counterpart in ShowRest, so every way out of the show has to lead there, or the
    // music stays silent.
    BackgroundSoundManager::Instance().PauseSoundFor(*this);
    UIEffectUnlockCostume::Play(hero, Param()->oldCostume, [page = Ref<ReportViewContextAwakening>(this)] {
        // The show may end after the page has gone, hence the Ref instead of a bare this, and the
        // test before any use.
        if (!page || !page->View()) return;
        page->ShowRest();
        // Not while a screen is loading already, since that means the page is being left anyway.
        if (!ViewLoader::Instance().IsLoading()) page->ExitStage();  // there is no more to tell than what was seen
    });
}

// The shared OnEnter waits until here, so nothing of the usual report starts during the show.
// Without a show this is reached directly, and the music is then resumed without having been
// paused.
void ReportViewContextAwakening::ShowRest() {
    BackgroundSoundManager::Instance().ResumeSoundFor(*this);
    Show(rootRest, true);
    ReportViewContext::OnEnter();
}

}  // namespace game

/*
 * Shows what awaits at one world point and decides whether its battle may begin. Show finds the
 * stage behind the point and hands over to Init, which sets the point, stage and squad fields that
 * the other methods read, then starts the clock and draws everything through ShowAll. WhyNot
 * gathers the conditions for starting in one place; the switchers, the label and CanDoBattle all
 * take their answer from it. The arrows run Init again on the same popup, so whatever belongs to a
 * single battle has to be set anew there. RefreshAll merely raises a flag, which OnLateUpdate
 * turns into a ShowAll.
 */
#include "screens/adventure/map/UIAdventureEntryPopup.h"

#include <algorithm>

#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/WorldMap.h"
#include "account/hero/ActorDescTool.h"
#include "account/inn/RozoSupportBuffUtil.h"
#include "account/modes/StageDescTool.h"
#include "account/modes/StageRank.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "account/team/SquadSchemaUtil.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/adventure/AdventureContextHelper.h"
#include "screens/adventure/map/AdventureMapUtil.h"
#include "screens/adventure/map/UIStageInfo.h"
#include "screens/adventure/map/UIWorldPointInfo.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "screens/adventure/quests/QuestWidgets.h"
#include "screens/hero/RozoSupports.h"
#include "screens/lesson/TutorialManager.h"
#include "screens/mission/StartMissionBattleUtil.h"
#include "screens/parts/team/UISquadInfo.h"
#include "screens/team/ShownPower.h"
#include "screens/team/SquadUtil.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

RECORD_IN(UIAdventureEntryPopup, StateByDegree, degree, stateCleared, stateNotCleared, labelCleared, labelNotCleared)
MEMBERS(UIAdventureEntryPopup, stateByDegrees, chapterObjectivesRoot, labelTitleName, labelWhyNot, labelSquadName, labelTeamBattlePower,
        labelSuggestedTeamBattlePower, battleCountLabel, labelRemainedDailyBattleCountInitTime, repeatStory, texBackground, squadInfo,
        stageInfo, pointInfo, objectiveList, battleCountRoot, spotPrev, spotNext, switcherHasSquad, switcherCanDoBattle,
        switcherHasContinuousBattle, switcherCanDoContinuousBattle, infoSupport, switcherSupportBtn, switcherSupportBuff,
        switcherHasBreakIntoCount, labelBreakIntoCount)
METHODS(UIAdventureEntryPopup, DoBattle, DoContinuousBattle, MoveToSquadView, OnSupport, OnSpotPrev, OnSpotNext)

namespace {

AdventureMainSystem& Story() { return AdventureMainSystem::Instance(); }

/// A lamp of the road or of a side area, with battles that lie one behind the other.
bool IsMainPoint(const WorldPointData& point) { return point.pointType == WorldPointType::Field && !point.isSubPoint; }

// The point type decides how the stage is found: a repeated battle goes by the uid of its point, a
// side quest names its stage directly, and the rest have an adventure stage id built from stageId
// and 0. The result may be null; Show and Init both test for that before they use it.
const StageData* StageOf(const WorldPointData& point) {
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    if (point.pointType == WorldPointType::Repeat) return AdventureContextHelper::GetRepeatStageData(point.uid);
    const bool hasOne = point.pointType == WorldPointType::SubQuest;
    return stages->FindStageData(hasOne ? point.stageId : StageBalanceData::MakeAdventureStageId(point.stageId, 0));
}

/// Who leads the repeated battles there.
String RepeatLeader(int32_t areaId, int32_t repeatType) {
    // Type 0 takes the Hexp leader, 1 the Gold leader, and any other number the Item leader. An
    // area without a row gives an empty name, which GetRepeatTypeCompleteText passes on instead of
    // a sentence without a leader.
    const auto& areas = StageRows().adventureData->adventureAreaDatas;
    const auto area = std::ranges::find(areas, areaId, [](const auto& data) { return data->areaId; });
    if (area == areas.end()) return Empty;
    return ActorDescTool::GetActorName(repeatType == 0   ? (*area)->repeatQuestLeaderRaceTypeHexp
                                       : repeatType == 1 ? (*area)->repeatQuestLeaderRaceTypeGold
                                                         : (*area)->repeatQuestLeaderRaceTypeItem);
}

}  // namespace

// ---- opening ----

UIAdventureEntryPopup* UIAdventureEntryPopup::Show(const Ptr<WorldPointSchema>& point, const QuestObjectiveTargetContext* context,
                                                   AdventureEntryOption option, UIPopupCallback callback) {
    const WorldPointData* data = point ? Story().GetWorldPointData(point->pointUid) : nullptr;
    // Checked before the popup is created, so a point without data or stage opens nothing and its
    // caller still gets an answer, No. It also means that Init, which makes the same test, finds
    // its stage when called from here.
    if (!data || !StageOf(*data)) {
        if (callback) callback(UIPopupResult::No);
        return nullptr;
    }
    auto* popup = UIPopupBase::Show<UIAdventureEntryPopup>("Ui/Popup/BattleEntryPopup/AdventureEntryPopup", std::move(callback));
    if (!popup) return nullptr;
    // Has to be set before Init, because ShowAll asks IsChapterRelationBattleActive about the
    // arrows, and that compares with this uid. Init leaves it alone, so it still names the first
    // point after the arrows have moved on.
    popup->_openPointUid = point->pointUid;
    popup->Init(point, context, option);
    UISoundTable::PlaySound(UISoundType::OpenAdventureEntryPopup);
    return popup;
}

bool UIAdventureEntryPopup::Init(const Ptr<WorldPointSchema>& point, const QuestObjectiveTargetContext* context,
                                 AdventureEntryOption option) {
    // Everything is looked up before the first field changes. When there is no stage, false goes
    // back and the popup keeps the battle it showed before; OnSpotMove relies on this when it
    // refuses.
    const WorldPointData* data = Story().GetWorldPointData(point->pointUid);
    const StageData* stage = data ? StageOf(*data) : nullptr;
    if (!stage) return false;
    _pointSchema = point;
    _pointData = data;
    _curStageData = stage;
    _questObjectiveTargetContext = context ? std::optional(*context) : std::nullopt;
    _option = option;
    // Emptied for each battle, otherwise heroes of the previous stage would keep their extra ops
    // in the squad view and in the power computed by ShowPower.
    _actorBuffOpsMap = Empty;
    _hasPredefinedSquad = Team().SetupPredefinedSquad(stage);
    if (_hasPredefinedSquad) {
        const Ptr<SquadSchema> squad = Team().GetSquad(SquadSchema::PredefinedSquadIdx);
        // Slot i of the predefined squad belongs to hero i of the stage data, so the ops are
        // matched by position and stored by actor id. The loop ends with the shorter of the two
        // lists, and heroes without extra ops get no entry.
        const auto& heroes = stage->squadConstraint->predefinedActorDatas;
        for (size_t i = 0; squad && i < squad->slots.size() && i < heroes.size(); ++i)
            if (!heroes[i]->extraOps.empty()) _actorBuffOpsMap[squad->slots[i]->actorId] = heroes[i]->extraOps;
    }
    // Comes after the fields above, since WatchTime reads the point and its schema to see whether
    // the daily battles are used up.
    WatchTime();
    ShowAll();
    TutorialManager::Instance().TryStart(TutorialStartCondType::OnShowPopup, "UIAdventureEntryPopup");
    if (ShouldEnableRozoSupportBtn()) TutorialManager::Instance().TryStart(TutorialStartCondType::SpecialCond_RozoSupport);
    return true;
}

/// A battle takes the popup away without asking: whom the stage brings then stays until it is over.
void UIAdventureEntryPopup::CheckWhenClose(UIPopupResult, Func<void(bool)> answer) {
    // Takes back the squad that Init had set up for this stage, then agrees to close whatever the
    // result was.
    if (_hasPredefinedSquad) Team().ResetPredefinedSquad();
    answer(true);
}

// Init calls this for every battle shown, hence the Clear: without it the events of the last point
// would pile up beside the new ones. The plan event redraws the remaining battles as it updates
// and asks for a full refresh at the reset; KeepRunning leaves it in place for the next one.
void UIAdventureEntryPopup::WatchTime() {
    TimeEventSystem& events = TimeEventSystem::Attach(Object());
    events.Clear();
    const Ptr<PlanSchema>& reset = StageRows().adventureData->worldPointResetPlan;
    events.SetPlanStartTime("UIAdventureEntryPopup.WorldPointReset", TimeEventPriority::VeryHigh, reset)
        .SetOnUpdate([this](int64_t) {
        ShowRemainingBattles();
    }).SetOnTime([this](int64_t) {
        RefreshAll();
        return TimeEventOnTimeResult::KeepRunning;
    });
    // The countdown is needed only once no battle is left. It runs from now to the end of the
    // plan's current time range: with an end at 5000 and now at 4400, the timeout is 600.
    if (!IsBattleCountExceededLimit() || !labelRemainedDailyBattleCountInitTime) return;
    const int64_t now = Now();
    events
        .SetTimeout("EventGotchaRemainedTime", TimeEventPriority::Medium,
                    PlanSchemaUtil::GetLastTimeRangeOfPlan(reset.get(), now).end - now)
        .SetOnUpdate([this](int64_t remaining) {
        labelRemainedDailyBattleCountInitTime->SetText(
            Format(Localizer::LT("code.uiadventureentrypopup.15"), TimeFormatter::GetRemainTimeString(remaining)));
    });
}

// ---- whether one may ----

int32_t UIAdventureEntryPopup::SquadIdx() const { return SquadUtil::GetSquadIdxByStageData(*_curStageData); }

bool UIAdventureEntryPopup::IsBattleCountExceededLimit() const {
    // A maximum of 0 means no limit, so the remaining count is not even asked for. With a maximum
    // of 3 and 3 fought, 0 remain and the limit counts as reached.
    return _pointData->maxDailyBattleCnt > 0 && WorldSchemaBaseUtil::GetRemainedDailyBattleCnt(*Team().adventure, *_pointSchema, Now()) < 1;
}

// The first obstacle found is the one told, from the lock through the road, the team level and the
// daily count to the squad. The order therefore decides which reason the player reads when several
// hold. An empty string means that nothing stands in the way, and CanDoBattle tests for just that.
String UIAdventureEntryPopup::WhyNot() const {
    const WorldPointData& point = *_pointData;
    const AdventureSchema& road = *Team().adventure;
    if (point.locked) return Localizer::LT("code.uiworldpointpopup.1");
    if (point.pointType == WorldPointType::Field) {
        // The main areas start at 2 here because each asks for the area before it: area 5 needs
        // area 4 cleared, while area 1 has none to ask for. Normal areas go by openOrder within
        // the same area instead, and an order below 1 needs nothing beforehand.
        const bool isMainArea = point.areaId >= 2 && point.areaId <= 99;
        const bool isNormalArea = point.areaId >= WorldDataDefines::FirstNormalAreaId && point.areaId <= WorldDataDefines::LastNormalAreaId;
        if ((isMainArea && !road.IsAreaCleared(point.areaId - 1)) ||
            (isNormalArea && point.openOrder >= 1 && !road.IsPrevOrderCleared(point.areaId, point.openOrder)))
            return Localizer::LT("commonstring.msg.beforeStageUncleared");
    }
    if (Team().level < point.reqTeamLevel) return Format(Localizer::LT("code.uiworldpointpopup.4"), point.reqTeamLevel);
    if (IsBattleCountExceededLimit()) return Localizer::LT("code.uiadventureentrypopup.11");
    return StartBattleCommonUtil::CheckSquad(SquadIdx(), Empty, false) ? String(Empty) : Localizer::LT("Error_Squad_NeedAssignActor");
}
bool UIAdventureEntryPopup::CanDoBattle(bool showAlert) const {
    const String why = WhyNot();
    if (showAlert && !why.empty()) UIAlert::Show(why);
    return why.empty();
}

// ---- what is shown ----

void UIAdventureEntryPopup::OnLateUpdate() {
    // The flag is lowered before drawing, so many requests in one frame cost a single ShowAll, and
    // a request made during the drawing survives until the next late update.
    if (std::exchange(_shouldRefreshAll, false)) ShowAll();
}

// A side quest is named after the quest it was opened for, if there is one, and a repeated battle
// after its type. The rest take the first quest related to the point, so the order of the
// relations matters where a point has several.
String UIAdventureEntryPopup::Title() const {
    const AdventureQuestNameHelper& names = AdventureQuestNameHelper::Instance();
    if (_pointData->pointType == WorldPointType::SubQuest && _questObjectiveTargetContext)
        return names.GetCommonQuestBattleEntryPopupTitle(*_questObjectiveTargetContext->quest);
    if (_pointData->pointType == WorldPointType::Repeat)
        return GetRepeatTypeSimpleText(AdventureCoreUtil::GetRepeatAreaAndType(_pointData->uid).type);
    const auto relations = Story().RelationManager().GetWorldPointRelation(_pointData->uid);
    return relations.empty() || !relations.front().quest ? String("INVALID !!")
                                                         : names.GetCommonQuestBattleEntryPopupTitle(*relations.front().quest);
}

void UIAdventureEntryPopup::ShowAll() {
    const Ptr<SquadSchema> squad = Team().GetSquad(SquadIdx());
    const bool hasSquad = squad && !SquadSchemaUtil::IsEmptySquad(*squad);
    const bool isRepeated = _pointData->pointType == WorldPointType::Repeat;
    if (squadInfo)
        squadInfo->SetSource(std::make_shared<UISquadInfoSource>(UISquadInfoSource{SquadIdx(), squad, _curStageData, _actorBuffOpsMap}));
    switcherHasSquad.Switch(hasSquad);
    switcherCanDoBattle.Switch(CanDoBattle(false));
    using Series = ContinuousBattleUtil;
    // Two separate questions: whether this stage knows continuous battles at all, and whether one
    // may start now. The second also needs CanDoBattle, so a lock or an empty squad blocks the
    // series just as it blocks a single battle.
    const bool hasSeries = Series::DoesSupportContinuousBattleOfAdventure(*_pointSchema, *_curStageData);
    const auto answer = Series::CanDoContinuousBattleOfAdventure(*_pointSchema, _degree, *_curStageData);
    switcherHasContinuousBattle.Switch(hasSeries);
    switcherCanDoContinuousBattle.Switch(hasSeries && answer == Series::CanDoResult::Ok && CanDoBattle(false));
    if (labelWhyNot) labelWhyNot->SetText(WhyNot());

    if (labelTitleName) labelTitleName->SetText(Title());
    if (pointInfo) {
        const auto param = std::make_shared<UIWorldPointInfoParam>();
        param->degree = _degree;
        pointInfo->SetSource(_pointSchema, param);
    }
    if (labelSquadName)
        labelSquadName->SetText(Localizer::LT(isRepeated ? "commonstring.word.Squad_Repeat" : "commonstring.word.Squad_Adventure"));
    if (texBackground) texBackground->SetPicture(Format("behind/Foes_{0}.jpg", _pointData->areaId));
    const StageBreakIntoData* late = _curStageData->breakIntoData.get();
    switcherHasBreakIntoCount.Switch(late && late->maxCount > 0);
    if (late) Write(labelBreakIntoCount, Localizer::LTFormat("code.uiadventureentrypopup.14", late->maxCount));
    ShowPower();
    ShowGoals();
    ShowRemainingBattles();

    if (objectiveList && _questObjectiveTargetContext) {
        List<Ptr<UIQuestObjectiveInfoSource>> lines = Empty;
        const QuestObjectiveTargetContext& context = *_questObjectiveTargetContext;
        for (const QuestObjectiveData& objective : context.stepData->objectives)
            lines.push_back(
                std::make_shared<UIQuestObjectiveInfoSource>(UIQuestObjectiveInfoSource{context.quest, context.stepData->id, &objective}));
        objectiveList->SetSourceList(lines).Renew();
    }
    if (repeatStory) {
        const int32_t type = isRepeated ? AdventureCoreUtil::GetRepeatAreaAndType(_pointData->uid).type : 0;
        repeatStory->SetText(isRepeated ? Format(GetRepeatTypeDetailText(type), RepeatLeader(_pointData->areaId, type)) : String(Empty));
    }
    // The button depends on whether support could be used here, the buff display on whether it is
    // running at this moment. The info gets its source only in the second case, when
    // lastSupportType speaks of the support in progress.
    const bool canCheer = ShouldEnableRozoSupportBtn();
    const bool cheers = canCheer && RozoSupportBuffUtil::IsInProgressSupport(*Team().support, Now());
    switcherSupportBtn.Switch(canCheer);
    switcherSupportBuff.Switch(cheers);
    if (infoSupport && cheers) infoSupport->SetSource(RozoSupportRows().FindRozoSupportData(Team().support->lastSupportType));
    // An arrow shows only if there is a neighbour and its battle is active. OnSpotMove asks both
    // again when pressed.
    const EntityAndQuestRelation *before = NextChapter(-1), *after = NextChapter(1);
    if (spotPrev) spotPrev->SetActive(before && IsChapterRelationBattleActive(*before));
    if (spotNext) spotNext->SetActive(after && IsChapterRelationBattleActive(*after));
    if (stageInfo) {
        stageInfo->CurRank = _pointSchema->GetRank(_degree);
        const auto param = std::make_shared<UIStageInfoParam>();
        param->pointUid = _pointData->uid;
        param->rozoSupportContType = int32_t(RozoSupportBuffUtil::GetBuffContentsTypeByWorldPoint(*_pointData));
        stageInfo->SetSource(_curStageData, param);
    }
}

void UIAdventureEntryPopup::ShowGoals() {
    const int32_t goals = int32_t(_curStageData->rankObjectives.size());
    if (chapterObjectivesRoot) chapterObjectivesRoot->SetActive(IsMainPoint(*_pointData) && goals > 0);
    for (const Ptr<StateByDegree>& row : stateByDegrees) {
        // Each row reads the rank of its own degree, not of the shown one. Any rank above 0 counts
        // as cleared, even with goals still open: with 2 of 3 reached, the cleared part is on and
        // both labels are given 2 and 3.
        const int32_t rank = _pointSchema->GetRank(row->degree);
        const int32_t reached = StageRank::CountReached(*_curStageData, rank);
        if (row->stateCleared) row->stateCleared->SetActive(rank > 0);
        if (row->stateNotCleared) row->stateNotCleared->SetActive(rank <= 0);
        for (const auto& label : {row->labelCleared, row->labelNotCleared})
            if (label) label->SetText(Format(Localizer::LT("code.uiadventureentrypopup.2"), reached, goals));
    }
}

/// Kew cheers, or could: not while she does so for battles of another kind.
bool UIAdventureEntryPopup::ShouldEnableRozoSupportBtn() const {
    if (!Team().support || !UnlockDescTool::IsUnlocked(int32_t(UnlockId::RozoSupport))) return false;
    const int32_t kind = int32_t(RozoSupportBuffUtil::GetBuffContentsTypeByWorldPoint(*_pointData));
    const auto suits = [kind](const auto& support) { return support->contTypes.Contains(kind); };
    const int64_t now = Now();
    return std::ranges::any_of(RozoSupportRows().supportDatas, suits) &&
           (!RozoSupportBuffUtil::IsInProgressSupport(*Team().support, now) ||
            RozoSupportBuffUtil::IsApplicableSupport(*Team().support, kind, now));
}

void UIAdventureEntryPopup::ShowPower() {
    const int32_t own = Team().CalcSquadBattlePower(SquadIdx(), &_actorBuffOpsMap);
    // With a squad brought by the stage the advised power equals its own, so the comparison can
    // never come out against the player. Otherwise the advice is calculated from the squad index
    // and the stage.
    const int32_t advised = _hasPredefinedSquad ? own : SuggestedTeamBattlePowerCalculator::Calc(SquadIdx(), *_curStageData);
    ShownPower::Write(labelTeamBattlePower, own, advised);
    if (labelSuggestedTeamBattlePower)
        labelSuggestedTeamBattlePower->SetText(Format(Localizer::LT("ui.entry.advised"), Format("{0:N0}", advised)));
}

void UIAdventureEntryPopup::ShowRemainingBattles() {
    const int32_t limit = _pointData->maxDailyBattleCnt;
    if (battleCountRoot) battleCountRoot->SetActive(limit > 0);
    if (!battleCountLabel || limit < 1) return;
    const int32_t left = WorldSchemaBaseUtil::GetRemainedDailyBattleCnt(*Team().adventure, *_pointSchema, Now());
    // After the last one stands there when the next ones come.
    battleCountLabel->SetText(left < 1 ? String(Empty) : Format(Localizer::LT("code.uiadventureentrypopup.13"), left, limit));
    // Wipes a countdown left from a point whose battles were used up, or from the time before the
    // reset.
    if (left > 0) Write(labelRemainedDailyBattleCountInitTime, Empty);
}

// ---- from battle to battle ----

/// In its own field, else the first or last one of the next field.
const EntityAndQuestRelation* UIAdventureEntryPopup::NextChapter(int direction) const {
    if (!IsMainPoint(*_pointData)) return nullptr;
    const AdventureMapUtil::Relations here = AdventureMapUtil::GetAreaChapterRelations(_pointData->areaId);
    const auto at =
        std::ranges::find_if(here, [&](const auto* relation) { return relation->actionData->refWorldPointUid == _pointData->uid; });
    // Inside the area the step is by position: with 4 chapters, forward from index 1 gives index
    // 2, while forward from index 3 gives 4, which is out of range and leads on to the
    // neighbouring area. A point missing from the list goes there at once.
    if (at != here.end()) {
        const int64_t next = at - here.begin() + direction;
        if (next >= 0 && next < int64_t(here.size())) return here[size_t(next)];
    }
    const List<int32_t> areas = AdventureMapUtil::GetAvailableMapAreaIds();
    const auto area = std::ranges::find(areas, _pointData->areaId);
    // An area that isn't in the list counts as -1, so forward leads to the first available area
    // and backward, at -2, to none. Going forward enters the next area at its first chapter, going
    // backward at its last, which keeps the chapters in one unbroken row.
    const int64_t index = (area == areas.end() ? -1 : area - areas.begin()) + direction;
    if (index < 0 || index >= int64_t(areas.size())) return nullptr;
    const AdventureMapUtil::Relations there = AdventureMapUtil::GetAreaChapterRelations(areas[size_t(index)]);
    return there.empty() ? nullptr : direction > 0 ? there.front() : there.back();
}

bool UIAdventureEntryPopup::IsChapterRelationBattleActive(const EntityAndQuestRelation& relation) const {
    // Measured against the quest now being played in the group. If that has index 5, index 6 is
    // closed and index 4 open; index 5 itself is open once completed, or if its point is the one
    // the popup was opened for. With no quest being played, all are open.
    const auto playing = relation.quest->Group().GetPlayingQuestWithState();
    if (!playing.quest) return true;
    if (relation.quest->Index() > playing.quest->Index()) return false;
    return playing.state == QuestStateType::Completed || relation.quest != playing.quest ||
           relation.actionData->refWorldPointUid == _openPointUid;
}

void UIAdventureEntryPopup::OnSpotMove(int direction) {
    const EntityAndQuestRelation* next = NextChapter(direction);
    // A missing neighbour, a closed battle and an unknown point all end as a null point, and the
    // test below then stops before Init, which would dereference it. The move passes no quest
    // context, so Init drops the one the popup was opened with.
    const Ptr<WorldPointSchema> point =
        next && IsChapterRelationBattleActive(*next) ? Team().adventure->GetWorldPoint(next->actionData->refWorldPointUid) : nullptr;
    if (!point || !Init(point, nullptr, _option)) UIAlert::Refuse("code.uiadventureentrypopup.8");
}

// ---- repeated battles ----

String UIAdventureEntryPopup::GetRepeatTypeSimpleText(int32_t) { return Localizer::LT("code.uiadventureentrypopup.3"); }
String UIAdventureEntryPopup::GetRepeatTypeDetailText(int32_t repeatType) {
    // The three types 0 to 2 map to the text keys ending in 4 to 6, so type 2 reads key 6. Other
    // numbers are caught first, since their keys would belong to other texts or to none.
    if (repeatType < 0 || repeatType > 2) return Format("Undefined repeat type: {0}", repeatType);
    return Localizer::LT(Format("code.uiadventureentrypopup.{0}", 4 + repeatType));
}
String UIAdventureEntryPopup::GetRepeatTypeCompleteText(int32_t areaId, int32_t pointUid) {
    const String leader = RepeatLeader(areaId, AdventureCoreUtil::GetRepeatAreaAndType(pointUid).type);
    return leader.empty() ? leader : Format(Localizer::LT("code.uiadventureentrypopup.9"), leader);
}

}  // namespace game

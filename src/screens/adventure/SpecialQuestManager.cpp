/*
 * Keeps account of the inn's quest packs: which are running, which can be accepted, whose chapter
 * comes next and when that will change. Rows hold the fixed data, the team's records the progress,
 * and a pack's status is worked out from both whenever it is asked for. The list of running packs
 * is kept between refreshes, which queue up and run one after the other. A full refresh first has
 * battle packs drawn, then rebuilds that list and sets the timers, and a timer that fires asks for
 * the next full refresh. Quest groups come from AdventureMainSystem, which has to be there first.
 */
#include "screens/adventure/SpecialQuestManager.h"

#include <algorithm>

#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/SpecialQuestSchemaUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/app/Application.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "screens/adventure/AdventureSyncController.h"
#include "screens/adventure/PickQuestsInSpecialQuestPackSequence.h"
#include "screens/parts/notifier/NotifierManager.h"

namespace game {

MEMBERS(SpecialQuestManager)

namespace {

PerWorld<Ref<SpecialQuestManager>> instance;

// Doesn't ask whether the story is set up; CleanQuestDatas does that itself before it comes here.
QuestManager& Quests() { return AdventureMainSystem::Instance().QuestManager(); }

/// The quest groups from which the pack is drawn.
template <class F>
void EachQuestGroup(const SpecialQuestPackData& pack, F&& each) {
    // A candidate whose name has no group is skipped, and a group that stands in two slots is
    // visited twice.
    for (const Ptr<SpecialQuestGroupData>& slot : pack.questGroups)
        for (const Ptr<SpecialQuestCandidateData>& candidate : slot->candidates)
            if (QuestGroup* group = Quests().GetQuestGroupByName(candidate->questName)) each(*group);
}
/// Those that were drawn. The data may know some of them no more.
template <class F>
void EachPickedQuestGroup(const SpecialQuestPackSchema& pack, F&& each) {
    for (const int32_t gid : pack.gids)
        if (QuestGroup* group = Quests().GetQuestGroupByGid(gid)) each(*group);
}

bool IsStory(const SpecialQuestPackData& pack) { return pack.questPackCategory == int32_t(SpecialQuestPackCategory::Story); }
bool IsBattle(const SpecialQuestPackData& pack) { return pack.questPackCategory == int32_t(SpecialQuestPackCategory::Battle); }

/// Only this trait and no other makes a pack one road instead of several.
bool IsOneWay(const SpecialQuestPackData& pack) { return pack.questPackTrait == int32_t(SpecialQuestPackTrait::OneWayFlow); }

}  // namespace

SpecialQuestManager* SpecialQuestManager::Instance() {
    // A manager that is being destroyed counts as none, although the reference may still point to
    // it.
    SpecialQuestManager* found = instance.Get();
    return found && !found->IsDying() ? found : nullptr;
}
void SpecialQuestManager::CreateManager(const Ptr<TeamSchema>& team) {
    // The old manager goes first, so a second sign-in leaves no two of them and the new one starts
    // with empty lists.
    DestroyManager();
    World& world = Application::Instance()->GetWorld();
    GameObject& object = world.Create("~SpecialQuestManager");
    world.Keep(object);
    auto& manager = object.Add<SpecialQuestManager>();
    // Set before Init, so Instance() already answers while Init runs.
    instance = &manager;
    manager.Init(team);
}
void SpecialQuestManager::DestroyManager() {
    // Instance() passes over a manager that is dying already, so it isn't destroyed twice. The
    // reference is cleared at once and doesn't wait for the object's end.
    if (SpecialQuestManager* manager = Instance()) manager->Object().Destroy();
    instance = nullptr;
}

void SpecialQuestManager::Init(const Ptr<TeamSchema>& signedIn) {
    team = signedIn;
    for (const Ptr<SpecialQuestPackData>& pack : QuestPacks()) {
        if (IsStory(*pack))
            EachQuestGroup(*pack, [&](const QuestGroup& group) {
                // Each group of a story leads to its pack. The way back holds one group per pack:
                // if a story had several, the last visited would stay.
                _storyTypesByQuestGroupId[group.Data().groupId] = pack->questPackType;
                _storyQuestGroupIdsByType[pack->questPackType] = group.Data().groupId;
            });
        SpecialQuestSchemaUtil::GetPack(*team, pack->questPackType);
    }
}

void SpecialQuestManager::OnStart() {
    // The cleaning is the refresh's callback because CleanQuestDatas spares the groups of running
    // packs. Until the list is rebuilt, the pack just completed or cancelled would still stand in
    // it and keep its old quest states.
    const auto clean = [this](int32_t type) { RefreshComplex(true, [this, type] { CleanQuestDatas(type, true); }); };
    QuestAccept.Add(this, [this](int32_t) { RefreshComplex(true); });
    QuestComplete.Add(this, clean);
    QuestCancel.Add(this, clean);
    // The first refresh also clears what packs that aren't accepted have left behind from earlier
    // sessions.
    RefreshComplex(true, [this] { CleanNonRunningQuestDatas(); });
}

// ---- rows and records ----

const List<Ptr<SpecialQuestPackData>>& SpecialQuestManager::QuestPacks() const { return SpecialQuestRows().questPacks; }
const SpecialQuestPackData* SpecialQuestManager::GetQuestPackData(int32_t type) const {
    return SpecialQuestRows().FindSpecialQuestPackData(type);
}
Ptr<SpecialQuestPackSchema> SpecialQuestManager::GetQuestPackSchema(int32_t type) const { return team->FindSpecialQuestPackSchema(type); }
const SpecialQuestMatrixData* SpecialQuestManager::GetBelongingQuestMatrixData(int32_t packType) const {
    return SpecialQuestRows().FindSpecialQuestMatrixDataByType(packType);
}
// Null when the pack belongs to no matrix, and also when the team has no record of that matrix.
Ptr<SpecialQuestMatrixSchema> SpecialQuestManager::GetBelongingQuestMatrixSchema(int32_t packType) const {
    const SpecialQuestMatrixData* matrix = GetBelongingQuestMatrixData(packType);
    return matrix ? team->FindSpecialQuestMatrixSchema(matrix->matrixId) : nullptr;
}
// Asks the list from the last refresh, so a pack accepted since then isn't found yet. Null for a
// group that no running pack has drawn.
const SpecialQuestPackData* SpecialQuestManager::GetRunningQuestPackDataWithQuestGroup(int32_t gid) const {
    for (const RunningPack& pack : _runningQuestPacks)
        if (pack.schema->gids.Contains(gid)) return pack.data;
    return nullptr;
}

// Goes through the drawn groups in order and takes the first point it comes upon: one related to
// the quest itself, or else the one named by the entity that a battle objective aims at. 0 when
// there is none.
int32_t SpecialQuestManager::GetFirstBattlePointUid(int32_t packType) const {
    const Ptr<SpecialQuestPackSchema> schema = GetQuestPackSchema(packType);
    int32_t uid = 0;
    if (!schema || !GetQuestPackData(packType)) return 0;
    const AdventureMainSystem& story = AdventureMainSystem::Instance();
    EachPickedQuestGroup(*schema, [&](const QuestGroup& group) {
        for (const Quest* quest : group.Quests()) {
            // Leaves the visit to this group only; the remaining groups are still visited and end
            // here at once.
            if (uid) return;
            const auto relations = story.RelationManager().GetWorldPointRelation(*quest);
            if (!relations.empty()) uid = relations[0].worldPointUid;
            for (const QuestStepData& step : quest->Data().steps)
                for (const QuestObjectiveData& objective : step.objectives)
                    for (const QuestObjectiveTargetData& target : objective.targets) {
                        // The type belongs to the objective and is the same for its targets, so
                        // the first look at a wrong one can end the loop. A uid found before ends
                        // it too.
                        if (uid || objective.type != QuestObjectiveData_Type::Battle) break;
                        // Placed entities and templates are looked up by different ids, so the
                        // target's type has to choose the lookup.
                        const Ptr<Entity> entity = target.type == QuestObjectiveTargetData_Type::StaticEntity
                                                       ? story.EntityManager().GetEntityById(target.refEntityId)
                                                       : story.EntityManager().GetTemplateEntityById(target.refEntityId);
                        if (!entity) continue;
                        const List<EntityBehaviorData>& behaviors = entity->Data().behaviors;
                        const auto [behavior, action] = AdventureCoreUtil::EntityBehaviorAndActionIndexOfActionType(
                            behaviors, EntityActionType::ShowAdventureEntryPopup);
                        // A negative behaviour index means that the entity has no action that
                        // opens the entry popup; the action index is used only after this test. A
                        // point uid of 0 lets the search go on.
                        if (behavior >= 0) uid = behaviors[size_t(behavior)].actions[size_t(action)].refWorldPointUid;
                    }
        }
    });
    return uid;
}

// ---- errands ----

void SpecialQuestManager::TakeInHand(const Quest& quest) {
    // A side quest leaves the list in hand as it was.
    if (quest.Group().Data().type == QuestGroupData_Type::SubQuest) return;
    const SpecialQuestPackData* list = GetRunningQuestPackDataWithQuestGroup(quest.Group().Data().groupId);
    // A chapter, or a quest outside the running packs, clears the list in hand, so NextErrand
    // won't lead back to an earlier pack.
    _listInHand = list && !quest.Group().IsChapter() ? list->questPackType : 0;
}

void SpecialQuestManager::Decline(const Quest& quest) {
    if (quest.Group().Data().type == QuestGroupData_Type::SpecialQuest) _listInHand = 0;
}

const Quest* SpecialQuestManager::NextErrand() const {
    // The pack in hand may have been finished or cancelled since it was noted; it is then missing
    // from the running packs and there is no next errand.
    const auto list = std::ranges::find(_runningQuestPacks, _listInHand, [](const RunningPack& pack) { return pack.data->questPackType; });
    const Quest* next = nullptr;
    if (list == _runningQuestPacks.end()) return next;
    EachPickedQuestGroup(*list->schema, [&next](const QuestGroup& group) {
        const auto [quest, state] = group.GetPlayingQuestWithState();
        if (!quest || state == QuestStateType::Completed) return;
        // The first open quest is kept until one in progress turns up, and that one stays. With
        // states not begun, in progress, in progress, the second is returned. The comparison
        // relies on the order of the state values.
        if (!next || (next->GetState() < QuestStateType::InProgress && state >= QuestStateType::InProgress)) next = quest;
    });
    return next;
}

// ---- one pack at one time ----

SpecialQuestManager::SpecialQuestPackStatusInfo SpecialQuestManager::GetQuestPackStatusInfo(int32_t type, int64_t now) const {
    // Works out the status afresh for the given time. A missing row, record or matrix leads to
    // false or 0 in what depends on it, so callers may ask about types the team has no record of.
    SpecialQuestPackStatusInfo info;
    const SpecialQuestPackData* data = info.questPackData = GetQuestPackData(type);
    // The reference binds to the field just assigned, so it lives as long as info does.
    const Ptr<SpecialQuestPackSchema>& schema = info.questPackSchema = GetQuestPackSchema(type);
    info.matrixData = GetBelongingQuestMatrixData(type);
    info.matrixSchema = GetBelongingQuestMatrixSchema(type);
    info.isConditionPass = data && data->IsAllConditionsSatisfied(*team);
    info.isAccepted = schema && schema->IsAccepted();
    info.cooldownTime = schema && data ? schema->GetCooldownTimeToBeAbleToAccept(now, data) : 0;
    // Over also when it will be before it can be accepted again.
    info.isExpired = schema ? schema->IsExpired(now) : data && data->IsExpired(now);
    info.isMaxLiveAccepts = info.matrixSchema && info.matrixSchema->IsMaxLiveAccepts(info.matrixData);
    info.isMaxDailyCompletes = info.matrixSchema && info.matrixSchema->IsMaxDailyCompletes(now, info.matrixData);
    info.maxCompleteCount = data ? data->maxCompleteCount : 0;
    info.completedCount = data && schema ? data->CalcCompletedCount(*schema) : 0;
    // A negative maximum means no limit. With a maximum of 3, the third completion reaches it.
    // Without a row both numbers are 0 and the pack counts as used up.
    info.isReachedMaxCompleteCount = info.maxCompleteCount >= 0 && info.completedCount >= info.maxCompleteCount;

    const bool isOnOffer = data && data->IsVisible(info.matrixData, now);
    // An accepted pack stays visible whatever its plan says. One on offer disappears only when it
    // is expired and used up together: expired with 1 of 3 completions it is still shown.
    info.isVisible = info.isAccepted || (isOnOffer && !(info.isExpired && info.isReachedMaxCompleteCount));
    // A waiting time alone isn't enough: the pack counts as cooling down only if nothing else
    // stands in the way of accepting it once the time is over. SetTimeEventSystem sets its waiting
    // timer by this flag.
    info.isCooldown = !info.isExpired && isOnOffer && !info.isAccepted && info.cooldownTime > 0 && !info.isReachedMaxCompleteCount &&
                      !info.isMaxDailyCompletes;
    return info;
}

// A lower number stands further up. The band counts millions, the difficulty ten thousands, and
// the place among the rows the rest: band 2, difficulty 3, place 7 gives 2030007. The parts stay
// apart while difficulty is below 100 and there are fewer than 10000 rows.
int32_t SpecialQuestManager::GetStatusRank(const SpecialQuestPackStatusInfo& status) const {
    const List<Ptr<SpecialQuestPackData>>& packs = QuestPacks();
    const auto place = std::ranges::find(packs, status.questPackData, &Ptr<SpecialQuestPackData>::get);
    int32_t rank = place == packs.end() ? 9999 : int32_t(place - packs.begin());
    if (status.questPackData) rank += status.questPackData->difficulty * 10000;
    // The first case that fits decides, so an accepted pack never falls into a later band. Among
    // the accepted, one whose quests are all done goes before one still under way. The record can
    // be dereferenced because isAccepted requires it.
    const int32_t band = status.isAccepted            ? (status.questPackSchema->IsAllQuestsCompleted(Team()) ? 1 : 2)
                         : status.isAcceptable(true)  ? 3
                         : status.isAcceptable(false) ? 4
                         : status.isVisible           ? 5
                         : status.isExpired           ? 7
                                                      : 6;
    return rank + band * 1000000;
}

std::vector<SpecialQuestManager::SpecialQuestPackStatusInfo> SpecialQuestManager::ListVisibleQuestPacks(int64_t now) const {
    std::vector<SpecialQuestPackStatusInfo> visible;
    for (const Ptr<SpecialQuestPackData>& pack : QuestPacks()) {
        SpecialQuestPackStatusInfo status = GetQuestPackStatusInfo(pack->questPackType, now);
        const SpecialQuestMatrixData* matrix = status.matrixData;
        // A weekly pack whose row is the active one is listed even when it isn't visible, unless
        // it has expired.
        const bool isThisWeeks = !status.isExpired && matrix && matrix->matrixType == int32_t(SpecialQuestMatrixType::Weekly) &&
                                 matrix->GetActiveRow(now) == matrix->GetBelongingRow(pack->questPackType);
        if (status.isVisible || isThisWeeks) visible.push_back(std::move(status));
    }
    // The place among the rows is part of the rank, so packs of equal band and difficulty keep the
    // order of the data.
    Sort(visible, [this](const auto& a, const auto& b) { return GetStatusRank(a) < GetStatusRank(b); });
    return visible;
}

// ---- stories of heroes ----

int32_t SpecialQuestManager::GetRequiredQuestCount(int32_t packType) const {
    const SpecialQuestPackData* data = GetQuestPackData(packType);
    const Ptr<SpecialQuestPackSchema> schema = GetQuestPackSchema(packType);
    if (!data || !schema) return 0;
    // Several roads count one for each drawn group, so four gids make 4. On a single road the
    // quests of its one group count, without the hidden ones: six quests with one hidden make 5.
    if (!IsOneWay(*data)) return int32_t(schema->gids.size());
    const QuestGroup* group = Quests().GetQuestGroupByGid(schema->gids.ValueAt(0));
    return group ? int32_t(std::ranges::count_if(group->Quests(),
                                                 [](const Quest* quest) { return !AdventureCoreUtil::IsQuestHidden(quest->Data()); }))
                 : 0;
}
int32_t SpecialQuestManager::GetAchievedQuestCount(int32_t packType) const {
    const SpecialQuestPackData* data = GetQuestPackData(packType);
    const Ptr<SpecialQuestPackSchema> schema = GetQuestPackSchema(packType);
    int32_t count = 0;
    if (!data || !schema) return 0;
    // Counts in the same unit as GetRequiredQuestCount, since GetStoryQuestPackState compares the
    // two. A change to one needs the same change in the other.
    if (!IsOneWay(*data)) {
        EachPickedQuestGroup(*schema, [&](const QuestGroup& group) {
            // A group counts as one when its last quest is completed; quests done before that add
            // nothing.
            const Quest* last = group.GetLastQuest();
            count += last && last->GetState() == QuestStateType::Completed;
        });
        return count;
    }
    const QuestGroup* group = Quests().GetQuestGroupByGid(schema->gids.ValueAt(0));
    const QuestGroup::QuestWithState playing = group ? group->GetPlayingQuestWithState() : QuestGroup::QuestWithState();
    if (!playing.quest) return 0;
    // The index starts at 0 and so equals the number of quests before this one. At index 2, a
    // quest in progress gives 2 and a completed one 3. Hidden quests among them are then left out:
    // if the first is hidden, 1 or 2 remain.
    const int32_t done = playing.quest->Index() + (playing.state == QuestStateType::Completed);
    for (int32_t i = 0; i < done; ++i) count += !AdventureCoreUtil::IsQuestHidden(group->GetQuestAt(i)->Data());
    return count;
}

SpecialQuestStoryQuestState SpecialQuestManager::GetStoryQuestPackState(int32_t packType) const {
    using enum SpecialQuestStoryQuestState;
    const Ptr<SpecialQuestPackSchema> schema = GetQuestPackSchema(packType);
    // A pack that belongs to no hero's story also reports BeforeAccept.
    if (!schema || !SpecialQuestRows().GetStoryDataByPackType(packType)) return BeforeAccept;
    const int32_t achieved = GetAchievedQuestCount(packType);
    // Without the first test a pack with nothing drawn, 0 of 0, would count as played through.
    const bool isThrough = achieved > 0 && achieved == GetRequiredQuestCount(packType);
    // Once completed, a story is either being replayed or at rest; it never returns to the states
    // of the first time.
    if (schema->completedCnt > 0) return !schema->IsAccepted() ? Completed : isThrough ? ReplayingWaitReward : Replaying;
    // Progress without acceptance means that the story was broken off. CleanQuestDatas keeps the
    // quests of such a story, so the count is still there to tell the two apart.
    if (!schema->IsAccepted()) return achieved < 1 ? BeforeAccept : Suspended;
    return isThrough ? PlayingWaitReward : Playing;
}

// 0 stands for no story; a null group or quest gives the same answer.
int32_t SpecialQuestManager::GetStoryQuestPackTypeByQuestGroup(const QuestGroup* group) const {
    return group ? GetStoryQuestPackTypeByQuestGroupId(group->Data().groupId) : 0;
}
int32_t SpecialQuestManager::GetStoryQuestPackTypeByQuest(const Quest* quest) const {
    return quest ? GetStoryQuestPackTypeByQuestGroup(&quest->Group()) : 0;
}
QuestGroup* SpecialQuestManager::GetStoryQuestGroupByQuestPackType(int32_t packType) const {
    const int32_t* gid = _storyQuestGroupIdsByType.Find(packType);
    return gid ? Quests().GetQuestGroupByGid(*gid) : nullptr;
}

bool SpecialQuestManager::IsChaptersTurn(int32_t packType) const {
    const SpecialQuestStoryData* story = SpecialQuestRows().GetStoryDataByPackType(packType);
    if (!story) return false;
    // Walks the chapters in their order and stops at the first one not completed yet. With A
    // completed, B open and C after it, the answer is true for A and B and false for C.
    for (const auto& chapter : story->packs) {
        if (chapter->packType == packType) return true;
        if (SpecialQuestStoryQuestStateHelper::IsNotCompletedOnceOrMore(GetStoryQuestPackState(chapter->packType))) return false;
    }
    return false;
}
bool SpecialQuestManager::IsNextChapter(int32_t packType) const {
    // Leaves out the chapters already completed, which IsChaptersTurn lets through: of A
    // completed, B open and C, only B remains.
    return IsChaptersTurn(packType) && SpecialQuestStoryQuestStateHelper::IsNotCompletedOnceOrMore(GetStoryQuestPackState(packType));
}
bool SpecialQuestManager::IsNewOnOffer(int32_t packType, int64_t now) const {
    const SpecialQuestPackStatusInfo status = GetQuestPackStatusInfo(packType, now);
    // The row is read only once the pack has proved acceptable. A story must also have come to its
    // next chapter; other packs have no such order.
    return status.isAcceptable(true) && (!IsStory(*status.questPackData) || IsNextChapter(packType));
}
bool SpecialQuestManager::CanBeToldNow(int32_t packType) const {
    const SpecialQuestPackStatusInfo status = GetQuestPackStatusInfo(packType, Now());
    // Stricter than IsNewOnOffer: there must also be room for one more accepted pack in the
    // matrix, and packs outside the stories never pass.
    return status.isAcceptable(true) && !status.isMaxLiveAccepts && IsNextChapter(packType);
}
SpecialQuestManager::Chapter SpecialQuestManager::GetNextChapter() const {
    Chapter first;
    for (const auto& story : SpecialQuestRows().stories)
        for (const auto& chapter : story->packs) {
            // Playing for the first time counts as begun; a replay doesn't.
            const bool isBegun = GetStoryQuestPackState(chapter->packType) == SpecialQuestStoryQuestState::Playing;
            // A begun chapter goes before one that merely could be told, wherever it stands, so
            // the search goes on after the first find. Of those not begun the first one stays. The
            // team must have the hero of the story in either case.
            if ((!isBegun && (first.packType != 0 || !CanBeToldNow(chapter->packType))) || !team->FindActorByRaceType(story->race))
                continue;
            first = {chapter->packType, story->race, isBegun};
            if (isBegun) return first;
        }
    return first;
}
int32_t SpecialQuestManager::GetTeller() const {
    // The first running pack that belongs to a story decides; 0 when none does.
    for (const RunningPack& pack : _runningQuestPacks)
        if (const SpecialQuestStoryData* story = SpecialQuestRows().GetStoryDataByPackType(pack.data->questPackType)) return story->race;
    return 0;
}

int32_t SpecialQuestManager::GetAreaOfTale() const {
    int32_t area = 0;
    for (const RunningPack& pack : _runningQuestPacks) {
        if (!IsStory(*pack.data)) continue;
        EachPickedQuestGroup(*pack.schema, [&area](const QuestGroup& group) {
            const Quest* quest = group.GetPlayingQuest();
            if (!quest) return;
            for (const QuestStepData& step : quest->Data().steps)
                for (const QuestObjectiveData& objective : step.objectives)
                    if (!objective.targets.empty()) area = objective.targets.front().areaId;
        });
    }
    return area;
}

// ---- keeping up: one refresh after the other ----

void SpecialQuestManager::RefreshComplex(bool fully, Func<void()> callback) {
    // The growing number tells a refresh that waits from the one that is running. The callback
    // runs after the lists have been rebuilt.
    _pendingRefreshInfos.push_back({++_refreshSequencePending, fully, std::move(callback)});
    DoPendingRefreshWork();
}
void SpecialQuestManager::DoPendingRefreshWork() {
    // The running refresh stays at the front while its draws are under way. If 1 runs and 2 is
    // added, the front is still 1 and this returns; RefreshInternal takes 1 out and calls again,
    // and then 2 starts.
    if (_pendingRefreshInfos.empty() || _refreshSequenceRunning >= _pendingRefreshInfos[0].sequence) return;
    _refreshSequenceRunning = _pendingRefreshInfos[0].sequence;
    if (_pendingRefreshInfos[0].fully) EnsureBattlePicks([this] { RefreshInternal(true); });
    else RefreshInternal(false);
}

void SpecialQuestManager::EnsureQuestPackPicked(int32_t packType, Func<void(bool)> callback) {
    const SpecialQuestMatrixData* matrix = SpecialQuestRows().FindSpecialQuestMatrixDataByType(packType);
    // A pack without a matrix has no daily draw and uses 0 as its pick time.
    const int64_t day = matrix ? matrix->GetTodayPickTime(Now()) : 0;
    const Ptr<SpecialQuestPackSchema> schema = Team().FindSpecialQuestPackSchema(packType);
    // An accepted pack keeps its quests even when the day of its draw is over, for a new draw
    // would replace quests being played. One not accepted needs the pick time of today.
    if (schema && !schema->gids.empty() && (schema->IsAccepted() || schema->pickTime == day)) callback(true);
    else PickQuestsInSpecialQuestPackSequence::Run(packType, day, std::move(callback));
}

/// A draw that fails counts too: the pack has no quests then, and the next refresh tries again.
void SpecialQuestManager::EnsureBattlePicks(Func<void()> done) {
    std::vector<int32_t> types;
    for (const Ptr<SpecialQuestPackData>& pack : QuestPacks()) {
        const SpecialQuestMatrixData* matrix = GetBelongingQuestMatrixData(pack->questPackType);
        if (IsBattle(*pack) && matrix && matrix->matrixId == int32_t(SpecialQuestMatrixId::CategoryBattle))
            types.push_back(pack->questPackType);
    }
    // Without this the count would never fall to 0 through a callback, and the refresh would stay
    // at the front for good.
    if (types.empty()) return done();
    // The count is full before the first request, because EnsureQuestPackPicked may answer at
    // once. Counting up inside the loop could reach 0 after the first pack and call done too
    // early.
    const auto open = std::make_shared<size_t>(types.size());
    const Ref<SpecialQuestManager> self(this);
    for (const int32_t type : types)
        EnsureQuestPackPicked(type, [open, done, self](bool) {
            // The manager may be gone when an answer comes, and done works on it; the reference is
            // therefore checked before the call.
            if (--*open == 0 && self) done();
        });
}

void SpecialQuestManager::RefreshInternal(bool withTimeEventSystem) {
    // Whatever fails here, the caller is called back and the next refresh runs.
    const Func<void()> callback = std::move(_pendingRefreshInfos[0].callback);
    // Taken out before the callback runs, so a refresh asked for from within it can start at once.
    _pendingRefreshInfos.erase(_pendingRefreshInfos.begin());
    Guarded("refresh of the special quests", [&] {
        const int64_t now = Now();
        // Rebuilt from the records each time. An accepted pack whose row no longer exists is left
        // out, so the entries always have both row and record.
        _runningQuestPacks.clear();
        for (const Ptr<SpecialQuestPackSchema>& schema : team->specialQuestPacks)
            if (const SpecialQuestPackData* data = schema ? GetQuestPackData(schema->type) : nullptr; data && schema->IsAccepted())
                _runningQuestPacks.push_back({data, schema});
        // A light refresh leaves the timers as they are, except that the first one has to create
        // them.
        if (withTimeEventSystem || !_timeEventSystem) SetTimeEventSystem(now);
    });
    if (callback) Guarded("what waits for the special quests", [&] { callback(); });
    DoPendingRefreshWork();
}

// The event is raised after the refresh, so its listeners find the new state. It is held by
// reference until then and has to live that long.
void SpecialQuestManager::Propagate(Event<int32_t>& event, int32_t packType) {
    RefreshComplex(true, [&event, packType] { event(packType); });
}

// ---- the next change ----

void SpecialQuestManager::OnTime(const String& name, int32_t priority, int64_t timeout, Event<int32_t>* event, int32_t packType) {
    // The timeout is a span from now, not a date. The event may be null when the refresh alone is
    // wanted.
    _timeEventSystem->SetTimeout("SpecialQuestManager_" + name, TimeEventPriority(priority), timeout)
        .SetOnTime([this, event, packType](int64_t) {
        // The order matters: first the state is renewed, then the pack's own event and the general
        // one are raised, and the notifiers come last, so that they count what listeners have
        // changed.
        RefreshComplex(true, [this, event, packType] {
            if (event) (*event)(packType);
            TimeEvent();
            NotifierManager::Instance().InvalidateAll();
        });
        return TimeEventOnTimeResult::StopRunning;  // the refresh has set all anew
    });
}

void SpecialQuestManager::SetTimeEventSystem(int64_t now) {
    // Old timeouts are dropped before new ones are set; otherwise those from the last refresh
    // would still fire.
    if (_timeEventSystem) _timeEventSystem->Clear();
    else _timeEventSystem = &TimeEventSystem::Attach(Object());
    std::vector<int64_t> known;  // one event is enough for each time
    const auto onNextChange = [&](const Ptr<PlanSchema>& plan, const String& name) {
        if (!plan) return;
        const PlanTimeRangeSchema range = PlanSchemaUtil::GetLastTimeRangeOfPlan(plan.get(), now);
        // The start belongs to the range and the end doesn't. For 100 to 200, at 150 the next
        // change is 200; at 200 the range is closed and the start of the next one is taken.
        const bool isOpen = range.start <= now && now < range.end;
        int64_t time = isOpen ? range.end : PlanSchemaUtil::GetNextTimeRangeOfPlan(plan.get(), now).start;
        if (time <= now) time = plan->startDate;  // a plan that doesn't repeat
        // A time that has passed gets no timer, as it would bring on one refresh after another.
        if (time <= now || std::ranges::find(known, time) != known.end()) return;
        known.push_back(time);
        OnTime(name, 5000, time - now, nullptr, 0);
    };
    for (size_t i = 0; i < QuestPacks().size(); ++i) {
        const SpecialQuestPackData& pack = *QuestPacks()[i];
        if (pack.IsExpired(now)) continue;
        // The position in the list keeps the names of the packs' timers apart.
        const std::string number = std::to_string(i);
        if (const SpecialQuestMatrixData* matrix = GetBelongingQuestMatrixData(pack.questPackType)) {
            onNextChange(matrix->dailyCompletesResetPlan, "DailyCompletesResetTime_" + number);
            onNextChange(matrix->dailyCoolDownResetPlan, "DailyCooldownResetTime_" + number);
        }
        onNextChange(pack.plan, "AcceptTime_" + number);
        // This timer and the one for the waiting time don't go through the list of known times,
        // because each has an event and a pack type of its own to deliver.
        OnTime("RemainedEndTime_" + number, 5000, pack.plan->endDate - now, &QuestPlanTimeExpire, pack.questPackType);
        const SpecialQuestPackStatusInfo status = GetQuestPackStatusInfo(pack.questPackType, now);
        if (status.isCooldown) OnTime("RemainedWaitTime_" + number, 4000, status.cooldownTime, &QuestAcceptDelayEnd, pack.questPackType);
    }
}

// ---- what quests leave behind ----

void SpecialQuestManager::CleanQuestDatas(int32_t packType, bool reserveSync) {
    const SpecialQuestPackData* pack = GetQuestPackData(packType);
    const SpecialQuestMatrixData* matrix = GetBelongingQuestMatrixData(packType);
    if (!pack || !AdventureMainSystem::HasInstance()) return;
    // A story not yet completed once keeps its quest states, so that a player who broke it off can
    // go on where he stopped.
    if (matrix && matrix->matrixId == int32_t(SpecialQuestMatrixId::CategoryStory) &&
        SpecialQuestStoryQuestStateHelper::IsNotCompletedOnceOrMore(GetStoryQuestPackState(packType)))
        return;
    std::vector<const QuestGroup*> groups;
    EachQuestGroup(*pack, [&](QuestGroup& group) {
        // The pack's own groups are spared too while it is still in the running list, which is why
        // callers refresh first.
        if (GetRunningQuestPackDataWithQuestGroup(group.Data().groupId)) return;  // another pack has drawn it
        groups.push_back(&group);
        group.SetInitialState();
    });
    // Entities keep a state of their own. Those of special quests go back to the start if one of
    // their quests belongs to a group just reset; otherwise the quests would begin anew among
    // people and things that remember the last time.
    AdventureMainSystem::Instance().EntityManager().ForEachEntity([&](Entity& entity) {
        if (entity.Data().type != EntityType::SpecialQuest) return;
        const bool isTheirs = std::ranges::any_of(entity.GetRelatedQuestIds(true), [&](int32_t id) {
            const Quest* quest = Quests().GetQuestById(id);
            return quest && std::ranges::find(groups, &quest->Group()) != groups.end();
        });
        if (isTheirs) entity.SetInitialState();
    });
    // The server hears of the reset with the next sync. The controller is null before the sign-in.
    if (AdventureSyncController* controller = AdventureSyncController::Instance(); controller && reserveSync) controller->ReserveSync();
}
void SpecialQuestManager::CleanNonRunningQuestDatas() {
    for (const Ptr<SpecialQuestPackData>& pack : QuestPacks()) {
        const Ptr<SpecialQuestPackSchema> schema = GetQuestPackSchema(pack->questPackType);
        // A pack without a record counts as not accepted. No sync is reserved here for the single
        // pack, since one for them together follows after the loop.
        if (!schema || !schema->IsAccepted()) CleanQuestDatas(pack->questPackType, false);
    }
    if (AdventureSyncController* controller = AdventureSyncController::Instance()) controller->ReserveSync();
}

void SpecialQuestManager::SetAutoRunningQuestPackType(int32_t packType) {
    // The same value again does nothing, so the cancel event is raised once when the run ends and
    // not when there was none.
    if (packType == _autoRunningQuestPackType) return;
    // Set before the event, so that listeners already find the run ended.
    _autoRunningQuestPackType = packType;
    if (packType == 0) AutoRunningQuestCancel();
}
bool SpecialQuestManager::LeadsAwayFromAutoRun(const Quest* quest) const {
    const SpecialQuestPackData* list = quest ? GetRunningQuestPackDataWithQuestGroup(quest->Group().Data().groupId) : nullptr;
    // While a pack runs by itself, a quest from another pack, from no running pack or no quest at
    // all leads away from it. Without such a run the answer is false.
    return IsAutoRunning() && (!list || list->questPackType != _autoRunningQuestPackType);
}

}  // namespace game

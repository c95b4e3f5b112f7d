/*
 * Decides which quests a player may follow and keeps the one that is followed. A
 * UIQuestChaseSource stands for a single quest or, with special quests, for a whole group.
 * QuestChaseManager holds one such source, reads it from the team's save data when it is made, and
 * changes it afterwards through TryToChaseQuest, which also writes it back. The TryAuto methods
 * offer candidates to TryToChaseQuest until one is accepted, so their order of search is their
 * order of preference.
 */
#include <algorithm>

#include "account/adventure/AdventureCoreUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "screens/adventure/AdventureContextHelper.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/map/AdventureMapUtil.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "screens/adventure/quests/PerStory.h"
#include "screens/adventure/quests/UIQuestChaseSource.h"

namespace game {
namespace {

using Type = UIQuestChaseSource::Type;

Type TypeOf(const Quest& quest) { return Type(quest.Group().Data().type); }  // the same numbers
bool CanBeChased(Type type) { return type == Type::SubQuest || type == Type::SpecialQuest; }

AdventureMainSystem& Story() { return AdventureMainSystem::Instance(); }

bool IsRunning(int32_t groupId) {
    const SpecialQuestManager* inn = SpecialQuestManager::Instance();
    return inn && inn->GetRunningQuestPackDataWithQuestGroup(groupId);
}

}  // namespace

// ---- a quest that can be followed ----

Ptr<UIQuestChaseSource> UIQuestChaseSource::FromQuest(Quest* quest) {
    // The group takes the place of a special quest, so the source doesn't remember which of its
    // quests was passed in.
    if (!quest) return nullptr;
    if (TypeOf(*quest) == Type::SpecialQuest) return FromSpecialQuest(&quest->Group());
    return std::make_shared<UIQuestChaseSource>(UIQuestChaseSource{TypeOf(*quest), quest});
}
Ptr<UIQuestChaseSource> UIQuestChaseSource::FromSpecialQuest(QuestGroup* group) {
    return group ? std::make_shared<UIQuestChaseSource>(UIQuestChaseSource{Type::SpecialQuest, nullptr, group}) : nullptr;
}

Quest* UIQuestChaseSource::RepQuest() const { return AdventureContextHelper::GetRepQuest(TargetQuest(), 1); }

int32_t UIQuestChaseSource::GetAreaId() const {
    if (type == Type::Raid) return 0;
    const Quest* target = TargetQuest();
    if (!target) return -1;
    // The name helper finds the area through the quest's steps or side quest data. A quest with
    // neither is placed by the first entity related to it, and gets -1 if there is none.
    if (type == Type::SubQuest || !target->Data().steps.empty()) return AdventureQuestNameHelper::Instance().GetQuestAreaId(*target);
    const auto relations = Story().RelationManager().GetEntityAndQuestRelations(*target);
    return relations.empty() ? -1 : AdventureCoreUtil::GetMajorAreaFromLocationDataArray(relations.front().entity->Data().locations, -1);
}

bool UIQuestChaseSource::CheckQuestAccessibility(const Quest& quest, bool checkQuestBookVisibility) {
    const QuestData& data = quest.Data();
    const QuestStateType state = quest.GetState();
    const bool isSpecial = TypeOf(quest) == Type::SpecialQuest, isSub = TypeOf(quest) == Type::SubQuest;
    if (isSpecial && !IsRunning(quest.Group().Data().groupId)) return false;
    if (!isSpecial && !isSub && data.hideObjectiveTargetHeadMark) return false;
    // Bit n hides the quest in the state numbered n: a flag of 4 (binary 100) hides it in state 2
    // and in no other. The shift binds tighter than the `&`.
    if (checkQuestBookVisibility && data.hideInQuestBookStateFlag >> int(state) & 1) return false;
    if (state == QuestStateType::Completed)  // more of its group waits
        return quest.Group().GetLastQuest() != &quest && quest.Group().GetLastQuest()->GetState() != QuestStateType::Completed;
    // A quest that is merely ready counts only if it has no steps; one with steps must have been
    // started.
    return state == QuestStateType::InProgress || state == QuestStateType::WaitComplete ||
           (state == QuestStateType::Ready && data.steps.empty());
}
bool UIQuestChaseSource::CheckAccessibility(bool checkQuestBookVisibility) const {
    const Quest* target = TargetQuest();
    return target && CheckQuestAccessibility(*target, checkQuestBookVisibility);
}

bool UIQuestChaseSource::IsTakenOn(const Quest& quest) {
    const QuestStateType state = quest.GetState();
    // For a special quest the running pack alone decides; the quest's own state isn't looked at.
    if (TypeOf(quest) == Type::SpecialQuest) return IsRunning(quest.Group().Data().groupId);
    return TypeOf(quest) == Type::SubQuest && (state == QuestStateType::InProgress || state == QuestStateType::WaitComplete);
}

bool UIQuestChaseSource::IsChaseRunning() const {
    const AdventureAutoPathFinder* finder = AdventureAutoPathFinder::IsFinding() ? AdventureAutoPathFinder::LastFinder() : nullptr;
    if (!finder || !TargetQuest()) return false;
    // If the finder has a quest of its own, that settles it, and the entities on the way aren't
    // consulted.
    if (finder->Quest()) return finder->Quest() == TargetQuest();
    // To what is sought the way leads as to any other thing.
    const QuestObjectiveTargetContext* goal = finder->Entities().empty() ? nullptr : finder->Entities().back()->DynamicContext();
    return goal && goal->quest == TargetQuest();
}

// ---- the one that is followed ----

QuestChaseManager& QuestChaseManager::Instance() {
    // The static is the holder, not the manager. Get() replaces the manager when another story
    // runs, so don't keep the returned reference across a sign-in.
    static PerStory<QuestChaseManager> instance;
    return instance.Get();
}

QuestChaseManager::QuestChaseManager() {
    const TeamSaveData* saved = Session::Instance().TeamSaveData();
    if (!saved) return;
    const QuestChaseSource source = saved->GetQuestChaseSource();
    // Set directly, not through TryToChaseQuest: restoring neither checks the quest nor writes to
    // the save. If the id finds nothing, the source is null and nothing is followed.
    if (source.type == QuestChaseSource::Type::SubQuest)
        _source = UIQuestChaseSource::FromQuest(Story().QuestManager().GetQuestById(source.id));
    if (source.type == QuestChaseSource::Type::SpecialQuest)
        _source = UIQuestChaseSource::FromSpecialQuest(Story().QuestManager().GetQuestGroupByGid(source.id));
}

bool QuestChaseManager::TryToChaseQuest(Quest* quest) {
    if (!quest || !CanBeChased(TypeOf(*quest))) return false;
    if (quest->GetState() == QuestStateType::Completed && quest == quest->Group().GetLastQuest()) return false;
    const Ptr<UIQuestChaseSource> source = UIQuestChaseSource::FromQuest(quest);
    // Only this overload asks whether the path finder can lead there. Whoever passes a source must
    // ask first, as TryAutoChaseSpecialQuest does.
    return source->IsAvailableInAutoPathFind() && TryToChaseQuest(source);
}
bool QuestChaseManager::TryToChaseQuest(const Ptr<UIQuestChaseSource>& source) {
    // False also when the same source is followed already, so it means "nothing changed", not
    // "can't be followed". The contents are compared, since FromQuest makes a new object each
    // time.
    if (!source || !CanBeChased(source->type) || (_source && *source == *_source)) return false;
    _source = source;
    // The id is the group's for a special quest and the quest's otherwise; the constructor relies
    // on the same split when it reads it back.
    if (TeamSaveData* saved = Session::Instance().TeamSaveData())
        saved->SetQuestChaseSource({QuestChaseSource::Type(source->type),
                                    source->specialQuestGroup ? source->specialQuestGroup->Data().groupId : source->quest->Data().questId});
    return true;
}

bool QuestChaseManager::TryAutoChaseSubQuest(int32_t areaId) {
    // The test itself starts the chase, and any_of stops at the first quest that is accepted.
    return std::ranges::any_of(AdventureMapUtil::GetAreaLiveSubQuestRelations(areaId, true),
                               [this](const EntityAndQuestRelation* relation) { return TryToChaseQuest(relation->quest); });
}
bool QuestChaseManager::TryAutoChaseSubQuests(int32_t firstTryAreaId) {
    // GetAreaId may hand in 0 or -1, which name no single area; both go straight to the sweep
    // below.
    if (firstTryAreaId > 0 && TryAutoChaseSubQuest(firstTryAreaId)) return true;
    const AreaManager& areas = Story().AreaManager();
    for (int32_t i = 0; i < areas.GetAreaCount(); ++i) {
        const int32_t area = areas.GetAreaAt(i)->areaId;
        if (area != firstTryAreaId && AdventureCoreUtil::GetAreaLocal(area) == 0 && TryAutoChaseSubQuest(area)) return true;
    }
    return false;
}
bool QuestChaseManager::TryAutoChaseSpecialQuest(const SpecialQuestPackData* first) {
    const SpecialQuestManager* inn = SpecialQuestManager::Instance();
    if (!inn) return false;
    // Two passes put the preferred pack in front: with packs A, B, C and `first` B, the order is
    // B, A, C.
    for (const bool isFirst : {true, false})
        for (const SpecialQuestManager::RunningPack& pack : inn->RunningQuestPacks())
            if ((pack.data == first) == isFirst)
                for (const int32_t gid : pack.schema->gids) {
                    const auto source = UIQuestChaseSource::FromSpecialQuest(Story().QuestManager().GetQuestGroupByGid(gid));
                    if (source && source->IsAvailableInAutoPathFind() && TryToChaseQuest(source)) return true;
                }
    return false;
}

bool QuestChaseManager::TryAutoChaseQuest() {
    const Ptr<UIQuestChaseSource> over = _source;
    // Being hidden in the quest book counts as over too, so another quest is then sought.
    if (over && over->CheckAccessibility(true)) return false;
    // First where he is already: in the same pack, or nearby.
    const SpecialQuestManager* inn = SpecialQuestManager::Instance();
    if (over && over->type == Type::SpecialQuest && inn &&
        TryAutoChaseSpecialQuest(inn->GetRunningQuestPackDataWithQuestGroup(over->specialQuestGroup->Data().groupId)))
        return true;
    if (over && over->type == Type::SubQuest && TryAutoChaseSubQuests(over->GetAreaId())) return true;
    // Reached when nothing close to the old quest was accepted, or nothing was followed: special
    // quests come before side quests, with no pack or area preferred.
    return TryAutoChaseSpecialQuest(nullptr) || TryAutoChaseSubQuests(0);
}

}  // namespace game

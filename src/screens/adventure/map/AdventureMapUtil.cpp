/*
 * Answers the adventure map's questions about areas, quests and portals, and sends the player
 * walking to a chosen target. The answers are worked out on request from the adventure system's
 * quests, entities and relations; no results are kept here. The open checks and the portal lookup
 * also serve AutoFind_Launch, which uses them to allow or refuse a walk before handing it to
 * QuestLead.
 */
#include "screens/adventure/map/AdventureMapUtil.h"

#include <algorithm>

#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/modes/StageRank.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/Hook.h"
#include "engine/object/World.h"
#include "platform/FirebaseHelper.h"
#include "screens/adventure/AdventureContextHelper.h"
#include "screens/adventure/field/QuestLead.h"
#include "screens/adventure/map/UIAdventureMapContextSwitcher.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game {
namespace {

AdventureMainSystem& Story() { return AdventureMainSystem::Instance(); }

int32_t AreaOf(const Entity& entity) { return AdventureCoreUtil::GetMajorAreaFromLocationDataArray(entity.Data().locations, 0); }

// Both halves are needed: an entity within its lifetime may still have no location to stand at.
bool IsPlaced(const Entity& entity) { return entity.IsOnLifetime() && entity.DesiredLocationData(); }

/// Whose quests the field's lamps belong to; null: a side area without any.
const QuestGroup* GroupOf(int32_t areaId) {
    // A local number above 0 means a side area with a quest group of its own; otherwise the main
    // quest group applies.
    return AdventureCoreUtil::GetAreaLocal(areaId) > 0 ? AdventureContextHelper::GetArealQuestGroup(areaId)
                                                       : Story().QuestManager().GetMainQuestGroup();
}

}  // namespace

// ---- fields ----

int32_t AdventureMapUtil::GetFinalMainQuestArea() {
    const QuestGroup* group = Story().QuestManager().GetMainQuestGroup();
    if (!group || !group->GetLastQuest()) return 0;
    // The first entity with a positive area settles it. A result of 0 means that there is no
    // group, no last quest or no such entity.
    for (const EntityAndQuestRelation& relation : Story().RelationManager().GetEntityAndQuestRelations(*group->GetLastQuest()))
        if (const int32_t area = AreaOf(*relation.entity); area > 0) return area;
    return 0;
}

List<int32_t> AdventureMapUtil::GetAvailableMapAreaIds() {
    List<int32_t> ids = Empty;
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    if (!stages || !stages->adventureData) return ids;
    // An area with local number 0 is listed even without chapters; another needs at least one
    // chapter relation.
    for (const Ptr<AdventureAreaData>& area : stages->adventureData->adventureAreaDatas)
        if (AdventureCoreUtil::GetAreaLocal(area->areaId) == 0 || !GetAreaChapterRelations(area->areaId).empty())
            ids.push_back(area->areaId);
    return ids;
}
static const Fills mapAreas([] {
    // The helper may ask before the adventure system exists. It gets an empty list then, since the
    // query would need that system.
    FirebaseHelper::availableMapAreaIds = [] {
        return AdventureMainSystem::HasInstance() ? AdventureMapUtil::GetAvailableMapAreaIds() : List<int32_t>(Empty);
    };
});

// A quest without a relation in this area is left out, so the list may be shorter than the group.
AdventureMapUtil::Relations AdventureMapUtil::GetAreaChapterRelations(int32_t areaId) {
    Relations relations;
    if (const QuestGroup* group = GroupOf(areaId))
        for (const Quest* quest : group->Quests())
            if (Relation relation = GetAreaChapterRelation(areaId, *quest)) relations.push_back(relation);
    return relations;
}

AdventureMapUtil::Stats AdventureMapUtil::GetAreaAchievedChapterGradeStats(int32_t areaId) {
    Stats stats;
    const AdventureSchema* road = Team().adventure.get();
    for (const Relation relation : GetAreaChapterRelations(areaId)) {
        // Three grades count toward the total for each chapter, even if its point, stage or record
        // is missing. Two chapters, one cleared with grade 2 and one without a record, give 2 of
        // 6.
        stats.total += 3;
        const int32_t uid = relation->actionData->refWorldPointUid;
        const WorldPointData* point = Story().GetWorldPointData(uid);
        const StageData* stage = point ? RowOf::Stage(point->stageId) : nullptr;
        // Without a stage, own stays null, so the stage is dereferenced below only when it exists.
        const Ptr<WorldPointSchema> own = stage && road ? road->GetWorldPoint(uid) : nullptr;
        if (own) stats.achieved += int32_t(StageRank::GetClearGrade(*stage, own->GetRank(0)));
    }
    return stats;
}

AdventureMapUtil::Stats AdventureMapUtil::GetSubAreaClearedStoryStats(int32_t areaId) {
    Stats stats;
    // An area whose local number isn't above 0 has no side stories to count, and both numbers stay
    // 0.
    const QuestGroup* group = AdventureCoreUtil::GetAreaLocal(areaId) > 0 ? GroupOf(areaId) : nullptr;
    if (!group) return stats;
    for (const Quest* quest : group->Quests()) {
        const auto* info = AdventureQuestNameHelper::Instance().GetBattlePointInfoByQuestId(quest->Data().questId);
        // Hidden quests and those without a sub point count toward neither number.
        if (AdventureCoreUtil::IsQuestHidden(quest->Data()) || !info || !info->isSubPoint) continue;
        ++stats.total;
        // The comparison adds 1 or 0: three counted quests with two completed give 2 of 3.
        stats.achieved += quest->GetState() == QuestStateType::Completed;
    }
    return stats;
}

// ---- what is open ----

bool AdventureMapUtil::IsNormalQuestOpen(const Quest& quest) {
    const Quest* playing = quest.Group().GetPlayingQuest();
    // Quests open in the order of their index: while quest 4 is being played, 0 to 4 are open and
    // 5 isn't. When none is being played, the whole group counts as open.
    return !playing || playing->Index() >= quest.Index();
}
bool AdventureMapUtil::IsMainQuestOpen(const Quest& quest) {
    // Groups are compared by address, so a quest outside the current main group isn't open here,
    // whatever its state.
    return &quest.Group() == Story().QuestManager().GetMainQuestGroup() && IsNormalQuestOpen(quest);
}

bool AdventureMapUtil::IsSubQuestOpen(const Quest& quest, bool checkAvailabilityOnWorld) {
    const QuestStateType state = quest.GetState();
    // The flag holds one bit per state: a value of 4, binary 100, hides the quest while its state
    // has the number 2. A locked quest is refused whatever the flag says.
    if (quest.Data().hideInQuestBookStateFlag >> int(state) & 1 || state == QuestStateType::Locked) return false;
    // A completed quest still counts as open in general, but not when the caller asks for what is
    // available in the world.
    return !checkAvailabilityOnWorld || state != QuestStateType::Completed;
}

AdventureMapUtil::Relation AdventureMapUtil::GetLiveSubQuestRelation(const Quest& quest, int32_t areaId, bool checkAvailabilityOnWorld) {
    if (!IsSubQuestOpen(quest, checkAvailabilityOnWorld)) return nullptr;
    // An area below 1 matches anywhere. The first fitting relation is returned, so their order
    // decides among several. With the world check on, the entity must also be placed.
    for (const EntityAndQuestRelation& relation : Story().RelationManager().GetEntityAndQuestRelations(quest))
        if ((areaId < 1 || AreaOf(*relation.entity) == areaId) && (!checkAvailabilityOnWorld || IsPlaced(*relation.entity)))
            return &relation;
    return nullptr;
}
AdventureMapUtil::Relations AdventureMapUtil::GetAreaLiveSubQuestRelations(int32_t areaId, bool checkAvailabilityOnWorld) {
    Relations relations;
    // A quest adds at most one relation, even if several of its entities are in the area.
    for (const Quest* quest : AdventureContextHelper::ListAllSubQuests())
        if (Relation relation = GetLiveSubQuestRelation(*quest, areaId, checkAvailabilityOnWorld)) relations.push_back(relation);
    return relations;
}

// ---- portals ----

/// Authors name them: "Yard_T_Wood_Out", "Wood_T_Yard_In".
static bool IsNamedAsPortal(std::string_view name) {
    const size_t at = name.find("_T_");
    // The search starts at the underscore that ends "_T_", so "Yard_T_Out" matches as well. The
    // ending may be followed by more text.
    return at != name.npos && (name.find("_Out", at + 2) != name.npos || name.find("_In", at + 2) != name.npos);
}

AdventureMapUtil::PortalInfo AdventureMapUtil::GetAreaPortalInfo(int32_t areaId, const Ptr<Entity>& entity) {
    static constexpr EntityActionType teleport[] = {EntityActionType::Teleport};
    const EntityData& data = entity->Data();
    // An info with a null entity says that this is no portal of the area; GetAreaPortals tests for
    // that.
    if (data.type == EntityType::SpecialQuest || !IsNamedAsPortal(data.name) || AreaOf(*entity) != areaId) return {};
    for (const auto [behaviorIndex, actionIndex] : AdventureCoreUtil::ListEntityBehaviorAndActionIndexOfWithActionTypes(data, teleport)) {
        const EntityBehaviorData& behavior = data.behaviors[size_t(behaviorIndex)];
        const EntityActionData& action = behavior.actions[size_t(actionIndex)];
        const Ptr<Entity> target = Story().EntityManager().GetEntityById(action.refEntityId);
        const auto location = target ? target->DesiredLocationData() : nullptr;
        // Teleports within the area and targets without a location are passed over. The first one
        // that leads to another area is taken.
        if (location && location->areaId != areaId) return {entity, areaId, &behavior, &action, target, location->areaId};
    }
    return {};
}
std::vector<AdventureMapUtil::PortalInfo> AdventureMapUtil::GetAreaPortals(int32_t areaId) {
    std::vector<PortalInfo> portals;
    Story().EntityManager().ForEachEntity([&](Entity& entity) {
        // Placement is tested here because GetAreaPortalInfo doesn't ask for it.
        if (!IsNamedAsPortal(entity.Data().name) || !IsPlaced(entity)) return;
        if (PortalInfo portal = GetAreaPortalInfo(areaId, entity.shared_from_this()); portal.entity) portals.push_back(portal);
    });
    return portals;
}
Ptr<Entity> AdventureMapUtil::GetAreaPortalTarget(int32_t areaId, const Entity& entity) {
    // There is room for one behavior, so a portal is judged by a single runnable behavior with an
    // action button.
    const EntityBehaviorData* behavior[1];
    if (entity.GetRunnableBehaviorsWithActionButtonNonAlloc(behavior) <= 0) return nullptr;
    const int32_t action = AdventureCoreUtil::EntityActionIndexOfActionType(behavior[0]->actions, EntityActionType::Teleport);
    if (action < 0) return nullptr;
    const Ptr<Entity> target = Story().EntityManager().GetEntityById(behavior[0]->actions[size_t(action)].refEntityId);
    const auto location = target ? target->DesiredLocationData() : nullptr;
    // A target in the same area gives null. One without a location is still returned, unlike in
    // GetAreaPortalInfo, which skips it.
    return location && location->areaId == areaId ? nullptr : target;
}

// ---- special quests ----

static const Quest* FirstWithSteps(const QuestGroup& group) {
    const auto found = std::ranges::find_if(group.Quests(), [](const Quest* quest) { return !quest->Data().steps.empty(); });
    return found == group.Quests().end() ? nullptr : *found;
}
static AdventureMapUtil::Relation FirstRelation(const Quest* quest) {
    if (!quest) return nullptr;
    const auto relations = Story().RelationManager().GetEntityAndQuestRelations(*quest);
    return relations.empty() ? nullptr : &relations.front();
}

int32_t AdventureMapUtil::GetSpecialQuestAreaId(const QuestGroup& group) {
    // The first quest with steps decides. Without one, the area comes from the first relation of
    // the group's first quest, and -1 means that there is no such relation.
    if (const Quest* quest = FirstWithSteps(group)) return AdventureQuestNameHelper::Instance().GetQuestAreaId(*quest);
    const Relation first = FirstRelation(group.GetFirstQuest());
    return first ? AreaOf(*first->entity) : -1;
}
List<int32_t> AdventureMapUtil::GetSpecialQuestAreaIds(const QuestGroup& group) {
    const Quest* quest = FirstWithSteps(group);
    // A group without steps falls back to its first quest, and an empty group gives an empty list.
    if (!quest) quest = group.GetFirstQuest();
    return quest ? AdventureQuestNameHelper::Instance().GetQuestLiveAreaIds(*quest) : List<int32_t>(Empty);
}
AdventureMapUtil::Relation AdventureMapUtil::GetSpecialQuestRelation(const QuestGroup& group, const Quest* quest) {
    // Without a given quest, the one being played is used. Null means that there is no such quest
    // or that it has no relation.
    return FirstRelation(quest ? quest : group.GetPlayingQuest());
}

// ---- walking there ----

namespace {

bool CanLaunch(const Quest& quest) {
    switch (quest.Group().Data().type) {
        case QuestGroupData_Type::MainQuest:
            return AdventureMapUtil::IsMainQuestOpen(quest);
        case QuestGroupData_Type::ArealQuest:
            return AdventureMapUtil::IsNormalQuestOpen(quest);
        case QuestGroupData_Type::SpecialQuest:
            // A special quest needs a relation to walk to, must be the one its group is playing,
            // and must not be completed.
            return AdventureMapUtil::GetSpecialQuestRelation(quest.Group(), &quest) && quest.Group().GetPlayingQuest() == &quest &&
                   quest.GetState() != QuestStateType::Completed;
        default:
            return AdventureMapUtil::IsSubQuestOpen(quest, true);
    }
}

}  // namespace

bool AdventureMapUtil::AutoFind_Launch(Quest* quest, const Ptr<Entity>& entity) {
    // While behaviors are pending, the request is turned down without an alert.
    if (!AdventureMapGlobalController::Instance().pendingBehaviors.empty()) return false;
    const int32_t area = AreaOf(*entity);
    // The portal matters only when no quest is given; the entity must then lead out of its own
    // area.
    const Ptr<Entity> behind = quest ? nullptr : GetAreaPortalTarget(area, *entity);
    if (quest ? !CanLaunch(*quest) : !behind) {
        // The first text is for an entity that leads nowhere and for a main quest that is still
        // locked; other refusals get the second.
        const bool isAhead =
            !quest || (quest->Group().Data().type == QuestGroupData_Type::MainQuest && quest->GetState() == QuestStateType::Locked);
        UIAlert::Refuse(isAhead ? "code.uiadventureareaselectpopup.1" : "code.uiadventuremapobjectmanager.1");
        return false;
    }
    // Put away only after the checks have passed, so a refusal leaves the map open.
    UIAdventureMapContextSwitcher::PutAway();
    // A completed quest, or one whose lead can't begin, falls through to a plain walk to the
    // entity.
    if (quest && quest->GetState() != QuestStateType::Completed && QuestLead::Begin(*quest)) return true;
    // In the portal's own area, the goal is the target behind it; from elsewhere, it is the portal
    // itself. For a portal from area 3 to 5, a player in 3 is led to the target in 5, and a player
    // in 2 to the portal in 3.
    const bool leadsThrough = behind && area == Story().PlayContext().CurrentAreaId();
    return QuestLead::GoTo(leadsThrough ? *behind : *entity);
}

}  // namespace game

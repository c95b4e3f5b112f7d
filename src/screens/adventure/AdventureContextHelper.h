#pragma once

#include "account/adventure/AdventureMainSystem.h"

namespace game {

struct StageData;

/// What the field, the world map and the battle's entry ask the story. Changes nothing.
class AdventureContextHelper {
public:
    // ---- behaviours ----
    /// The field is open and free for what doesn't stop the party. `exceptExclusiveAction`: it may be waiting for an action that does.
    static bool CanRunLightActions(bool exceptExclusiveAction);
    /// The entity that the event names is in the middle of something for which the field waits.
    static bool IsEventByExclusiveAction(const AdventureEventData& evt);
    static const EntityBehaviorData* GetEntityRunnableBehaviorByEventType(const Entity& entity, AdventureEventType eventType,
                                                                          int32_t callerEntityId);
    /// Null for what is no target of such an objective; any kind without `filterTypes`.
    static const QuestObjectiveTargetContext* GetEntityQuestObjectiveTargetContextForType(
        const Entity& entity, std::span<const QuestObjectiveData_Type> filterTypes = {});
    static const QuestObjectiveTargetContext* GetEntityQuestObjectiveTargetContextForSearchOrGathering(const Entity& entity);

    // ---- quests ----
    /// The nearest quest in that direction (1 or -1) to which a way is shown, else the nearest in the other.
    static Quest* GetRepQuest(Quest* quest, int32_t direction);
    static Ptr<const EntityLocationData> GetMainQuestLocationData(const Quest& quest, bool runnableEntity);
    struct AreaAndQuest {
        int32_t areaId;
        game::Quest* quest;
    };
    static AreaAndQuest GetMainQuestAreaId();
    static std::vector<Quest*> ListAllSubQuests();
    /// The quests of a side area, and the side area of such quests (0: they are others).
    static QuestGroup* GetArealQuestGroup(int32_t areaId);
    static int32_t GetArealQuestGroupAreaId(const QuestGroup& group);

    // ---- points of the world map; null: there is none ----
    static const WorldPointData* GetAreaWorldPoint(int32_t areaId, int32_t openOrder);
    static Quest* GetRelatedQuestFromWorldPoint(int32_t pointUid);
    enum class SpotType { Any = -1, Main, Sub };
    static const WorldPointRelation* GetNextMainQuestWorldPointRelation(const Quest* source, int32_t direction, SpotType spotType);
    static const WorldPointRelation* GetNextMainQuestWorldPointRelation(int32_t pointUid, int32_t direction, SpotType spotType) {
        return GetNextMainQuestWorldPointRelation(GetRelatedQuestFromWorldPoint(pointUid), direction, spotType);
    }

    // ---- repeated battles: they are fought at one point and pay as another does ----
    static const WorldPointData* GetRepeatRewardPointData(const WorldPointData* source = nullptr);
    struct SourceAndReward {
        int32_t sourceStageId, rewardStageId;
    };
    static SourceAndReward GetRepeatSourceAndRewardStageIds(int32_t repeatStageId);  // 0 and 0: it is no such stage, or nowhere now
    /// The stage of a repeated battle's point as it is now; from then on the stages' rows have it. Null: none is fought here now.
    static const StageData* GetRepeatStageData(int32_t dstPointUid);

    // ---- ways between areas ----
    struct Teleport {
        Ptr<Entity> source, target;
        explicit operator bool() const { return source != nullptr; }
    };
    static std::vector<Teleport> GetAreaTeleportEntities(int32_t sourceAreaId, int32_t targetAreaId);
    /// One whose both ends are there, else the last.
    static Teleport GetAreaTeleportEntity(int32_t sourceAreaId, int32_t targetAreaId);
    /// Where one who jumps to an area arrives: as if he came from the side on which he is.
    static Ptr<Entity> GetAreaJumpTeleportTargetEntity(int32_t targetAreaId);
};

}  // namespace game

#pragma once

#include <climits>

#include "account/adventure/EntityData.h"
#include "data/MissionRecords.h"

namespace game {

class Quest;

/// What numbers and rows of the story mean.
class AdventureCoreUtil {
public:
    // ---- kinds of stages and points ----
    static constexpr bool IsMainAreaStage(int32_t stageId) { return stageId >= 100000 && stageId <= 199999; }
    static constexpr bool IsSubAreaStage(int32_t stageId) { return stageId >= 20000000 && stageId <= 29999999; }
    static constexpr bool IsSubQuestStage(int32_t stageId) { return stageId >= 60000000 && stageId <= 69999999; }
    static constexpr bool IsSpecialQuestStage(int32_t stageId) { return stageId >= 70000000 && stageId <= 79999999; }
    static constexpr bool IsWakenStage(int32_t stageId) { return stageId >= 10000000 && stageId <= 10999999; }

    /// Repeated battles, for a hero's experience (0), gold (1) or items (2).
    static constexpr int32_t RepeatStageIdBase = StageBalanceData::RepeatStageIdBase, RepeatPointUidBase = 9000000;
    static constexpr bool IsRepeatStage(int32_t stageId) { return StageBalanceData::IsRepeatStage(stageId); }
    static constexpr int32_t GetRepeatStageType(int32_t stageId) {
        return IsRepeatStage(stageId) ? (stageId - RepeatStageIdBase) / 10 : -1;
    }
    /// The stage `stageId` as it is fought at `source` and pays as `reward` does, each a little changed.
    static Ptr<StageData> GetRepeatStageData(int32_t repeatType, const StageData& source, const StageData& reward, int32_t stageId);
    static constexpr bool IsRepeatPoint(int32_t pointUid) {
        return pointUid >= RepeatPointUidBase && pointUid <= RepeatPointUidBase + 99990;
    }
    struct AreaAndType {
        int32_t area, type;
    };
    static constexpr AreaAndType GetRepeatAreaAndType(int32_t pointUid) {  // -1 and -1: no such point
        if (!IsRepeatPoint(pointUid)) return {-1, -1};
        return {(pointUid - RepeatPointUidBase) / 1000, (pointUid - RepeatPointUidBase) % 1000 / 10};
    }

    // ---- areas: below 100 a main one; 203 is the third side area of 2 ----
    static constexpr int32_t GetAreaTheme(int32_t areaId) { return areaId < 100 ? areaId : areaId / 100; }
    static constexpr int32_t GetAreaLocal(int32_t areaId) { return areaId < 100 ? 0 : areaId % 100; }
    /// Where most of the places are; of equal ones the first.
    static int32_t GetMajorAreaFromLocationDataArray(const List<EntityLocationData>& locations, int32_t invalidAreaId);

    // ---- quests ----
    static constexpr int32_t GetQuestStateTypeMask() { return 31; }
    static bool IsQuestHidden(const QuestData& quest) {
        return quest.ignoreQuestAutoPathFind || (quest.hideInQuestBookStateFlag & GetQuestStateTypeMask()) == GetQuestStateTypeMask();
    }
    struct MainQuestNumbers {
        int32_t chapter, number;
    };
    /// Throws for a quest that isn't named as those of the main story are.
    static MainQuestNumbers ParseMainQuestNumbers(const QuestData& quest);

    // ---- looking for actions: places, or -1. From `start` towards `end`, which isn't looked at ----
    using Actions = List<EntityActionData>;
    using Types = std::span<const EntityActionType>;
    static int32_t EntityActionIndexOfActionTypes(const Actions& actions, Types types, int32_t start = 0, int32_t end = INT_MAX,
                                                  bool ascending = true);
    static int32_t EntityActionIndexOfActionType(const Actions& actions, EntityActionType type, int32_t start = 0, int32_t end = INT_MAX,
                                                 bool ascending = true) {
        return EntityActionIndexOfActionTypes(actions, {&type, 1}, start, end, ascending);
    }
    static int32_t EntityActionIndexOfActionTypeWithQuestId(const Actions& actions, EntityActionType type, int32_t questId,
                                                            int32_t start = 0, int32_t end = INT_MAX, bool ascending = true);
    /// Actions that the server has to hear of together.
    static int32_t EntityActionIndexOfSyncActionTypes(const EntityBehaviorData* behavior);
    static bool BehaviorContainsSyncAction(const EntityBehaviorData* behavior) { return EntityActionIndexOfSyncActionTypes(behavior) >= 0; }
    static bool BehaviorContainsExclusiveAction(const EntityBehaviorData* behavior);
    static List<int32_t> ListEntityActionIndexOfActionTypes(const Actions& actions, Types types);

    struct BehaviorAndAction {
        int32_t behavior, action;
    };
    using Behaviors = List<EntityBehaviorData>;
    static BehaviorAndAction EntityBehaviorAndActionIndexOfActionTypes(const Behaviors& behaviors, Types types, int32_t start = 0,
                                                                       int32_t end = INT_MAX, bool ascending = true);
    static BehaviorAndAction EntityBehaviorAndActionIndexOfActionType(const Behaviors& behaviors, EntityActionType type, int32_t start = 0,
                                                                      int32_t end = INT_MAX) {
        return EntityBehaviorAndActionIndexOfActionTypes(behaviors, {&type, 1}, start, end);
    }
    static BehaviorAndAction EntityBehaviorAndActionIndexOfActionTypeWithQuestId(const Behaviors& behaviors, EntityActionType type,
                                                                                 int32_t questId, int32_t start = 0, int32_t end = INT_MAX,
                                                                                 bool ascending = true);
    static std::vector<BehaviorAndAction> ListEntityBehaviorAndActionIndexOfWithActionTypes(const EntityData& entity, Types types);
};

}  // namespace game

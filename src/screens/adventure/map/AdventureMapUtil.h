#pragma once

#include "account/adventure/Entity.h"

namespace game {

/// The world map's rules: which fields it shows, what stands on each, what of it is open, and how to walk there. Needs a running story.
class AdventureMapUtil {
public:
    using Relation = const EntityAndQuestRelation*;  // null: none
    using Relations = std::vector<Relation>;

    // ---- fields ----
    /// The last to which the main road leads; 0: it leads nowhere.
    static int32_t GetFinalMainQuestArea();
    /// In the map's order. Side areas without a battle of their own aren't on it.
    static List<int32_t> GetAvailableMapAreaIds();

    struct Stats {
        int32_t total = 0, achieved = 0;
        /// Rounded down; 0 of 0 is 0.
        int32_t Percent() const { return total == 0 ? 0 : int32_t(float(achieved) * 100 / float(total)); }
    };
    /// Three for each battle, as its mark is SS, S or A.
    static Stats GetAreaAchievedChapterGradeStats(int32_t areaId);
    /// Interludes of a side area.
    static Stats GetSubAreaClearedStoryStats(int32_t areaId);

    // ---- battles of the road ----
    static Relation GetAreaChapterRelation(int32_t areaId, const Quest& quest) {
        return quest.GetRelatedAreaBattleEntityRelation(areaId, true);
    }
    static Relations GetAreaChapterRelations(int32_t areaId);
    /// It is being played, or lies behind the player.
    static bool IsNormalQuestOpen(const Quest& quest);
    static bool IsMainQuestOpen(const Quest& quest);

    // ---- side quests. `checkAvailabilityOnWorld`: only what can be done on the field now ----
    static bool IsSubQuestOpen(const Quest& quest, bool checkAvailabilityOnWorld);
    /// `areaId` 0: anywhere.
    static Relation GetLiveSubQuestRelation(const Quest& quest, int32_t areaId, bool checkAvailabilityOnWorld);
    static Relations GetAreaLiveSubQuestRelations(int32_t areaId, bool checkAvailabilityOnWorld);

    // ---- ways into other fields ----
    struct PortalInfo {
        Ptr<game::Entity> entity;  // null: it is no portal of that field
        int32_t areaId = 0;
        const EntityBehaviorData* behavior = nullptr;
        const EntityActionData* action = nullptr;
        Ptr<game::Entity> targetEntity;
        int32_t targetAreaId = 0;
    };
    static PortalInfo GetAreaPortalInfo(int32_t areaId, const Ptr<Entity>& entity);
    static std::vector<PortalInfo> GetAreaPortals(int32_t areaId);
    /// Where it leads now; null: it is shut.
    static Ptr<Entity> GetAreaPortalTarget(int32_t areaId, const Entity& entity);
    static bool IsAreaPortalOpen(int32_t areaId, const Entity& entity) { return GetAreaPortalTarget(areaId, entity) != nullptr; }

    // ---- special quests ----
    static int32_t GetSpecialQuestAreaId(const QuestGroup& group);  // -1: none
    static List<int32_t> GetSpecialQuestAreaIds(const QuestGroup& group);
    /// Without a quest: of the one that is being played.
    static Relation GetSpecialQuestRelation(const QuestGroup& group, const Quest* quest = nullptr);

    // ---- walking there ----
    /// One touch on the map or in a list: the map is put away, and the party goes to what comes next in the quest, in whatever field that
    /// is, and begins it. To a lamp that burns it just goes; without a quest it goes through the gate. False: that way is closed, and the
    /// player has been told.
    static bool AutoFind_Launch(Quest* quest, const Ptr<Entity>& entity);
};

}  // namespace game

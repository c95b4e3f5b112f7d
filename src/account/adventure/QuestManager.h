#pragma once

#include <set>

#include "account/adventure/Quest.h"
#include "engine/base/Dict.h"
#include "engine/base/Func.h"

namespace game {

struct AdventureCoreData;
struct AdventureSyncContext;
struct WorldPointRelation;

/// All quests, and which of their groups changed since the server was told.
class QuestManager : public std::enable_shared_from_this<QuestManager> {
public:
    explicit QuestManager(AdventureMainSystem& mainSystem) : _adventureMainSystem(mainSystem) {}
    AdventureMainSystem& MainSystem() const { return _adventureMainSystem; }

    /// Later groups of the main story are put behind the first: the player sees one road.
    static void FlattenMainQuestDatas(AdventureCoreData& coreData);
    /// Throws when two groups or quests share an id.
    void Setup(const AdventureCoreData& coreData, const AdventureSchema* adventureSchema);

    // Null when there is none.
    Quest* GetQuestById(int32_t questId) const { return _questMap.ValueOf(questId); }
    Quest* GetQuestByName(std::string_view name) const { return _questMapByName.ValueOf(name); }
    QuestGroup* GetQuestGroupByGid(int32_t gid) const { return _questGroupMap.ValueOf(gid); }
    QuestGroup* GetQuestGroupByName(std::string_view name) const { return _questGroupMapByName.ValueOf(name); }
    QuestGroup* GetMainQuestGroup() const;
    Quest* GetPlayingMainQuest() const;

    // In the order of the data.
    template <class F>
    void ForEachQuest(F&& functor) const {
        for (const auto& quest : quests) functor(*quest);
    }
    template <class F>
    void ForEachQuestGroup(F&& functor) const {
        for (const auto& group : groups) functor(*group);
    }
    template <class F>
    QuestGroup* FindQuestGroup(F&& predicate) const {
        for (const auto& group : groups)
            if (predicate(*group)) return group.get();
        return nullptr;
    }
    /// `functor` answers true to go on at once; otherwise the walk waits until `next` is called. It ends with the quests.
    void ForEachQuestAsync(Func<bool(Quest& quest, const Func<void()>& next)> functor, Func<void()> done);

    /// The first point of the world map that belongs to a quest after this one, and fits.
    template <class F>
    const WorldPointRelation* GetNextMainQuestWorldPointRelation(const Quest* sourceQuest, F&& predicate) const;

    /// Notes what changed, and takes it as sent.
    bool Sync(AdventureSyncContext& context, AdventureSchema& adventureSchema);

    // ---- for AdventureQuestProcessor: it all ends with the story ----
    std::vector<Quest*> reservedOnCompleteQuestEvents;
    std::set<int32_t> claimedAchievementIds;  // asked for, not answered yet

private:
    struct Walk;
    static void GoOn(const Ptr<Walk>& walk);
    const WorldPointRelation* FirstKnownWorldPointRelation(const Quest& quest, const WorldPointData*& point) const;

    AdventureMainSystem& _adventureMainSystem;
    Dict<int32_t, Ptr<QuestGroupSchema>> _originalQuestGroupSchemaMap;
    Dict<int32_t, Quest*> _questMap;
    Dict<String, Quest*> _questMapByName;
    Dict<int32_t, QuestGroup*> _questGroupMap;
    Dict<String, QuestGroup*> _questGroupMapByName;
    std::vector<std::unique_ptr<QuestGroup>> groups;
    std::vector<std::unique_ptr<Quest>> quests;
};

template <class F>
const WorldPointRelation* QuestManager::GetNextMainQuestWorldPointRelation(const Quest* sourceQuest, F&& predicate) const {
    if (!sourceQuest) return nullptr;
    const QuestGroup& group = sourceQuest->Group();
    for (int32_t i = sourceQuest->Index() + 1; i < group.CountQuests(); ++i) {
        const WorldPointData* point = nullptr;
        const WorldPointRelation* relation = FirstKnownWorldPointRelation(*group.GetQuestAt(i), point);
        if (relation && predicate(*point)) return relation;
    }
    return nullptr;
}

}  // namespace game

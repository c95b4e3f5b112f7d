#pragma once

#include <vector>

#include "battle/rules/stage/SpawnPoint.h"

namespace game {

/// Where the minions of a wave come from, in groups, each at its time. They walk along the way whose markers stand below the point, and
/// fight whoever is near it.
class MinionSpawnPoint : public Component {
    COMPONENT(MinionSpawnPoint, Component)
public:
    enum class ActionType : int32_t { Spawn, ChangeWaveToBeSkippable, EndWave };
    struct ActionInfo {
        ActionType type = ActionType::Spawn;
        int32_t wave = 0;
        float time = 0;  // seconds after the wave has begun
        String setName;  // of those who come
        SpawnGrade grade = SpawnGrade::Normal;
        HpBarType hpBarType = HpBarType::Auto;
        int32_t aiLayer = -1;  // of the stage's groups that they join
        String aiActorKey;
        float activityRadius = 5;        // how far to the sides of their way they notice somebody
        int32_t enemyCountToCheck = 10;  // who may still be there when the wave can be skipped
        static const RecordType Type;
    };
    List<ActionInfo> actions = Empty;

    void Init();

    // ---- its wave ----
    int32_t MaxWave() const;  // -1: it has none
    /// From the start of a wave until it ends here, or has sent its last ones; -1 without an action.
    float GetWaveLength(int32_t wave) const;
    bool HasTasks() const { return !_tasks.empty(); }
    /// The next thing that happens here, and soon, is that somebody comes.
    bool SendsWithin(float seconds) const {
        return !_tasks.empty() && _tasks.front().action->type == ActionType::Spawn && _tasks.front().left < seconds;
    }
    /// Groups that are still to come, and everybody who is there.
    int32_t TotalMinionCount() const;

    const std::vector<Vec3>& WayPoints() const { return _way; }
    /// Somebody walks there, or will.
    bool ShowsWay() const;
    List<Ptr<SpawnUnitData>> GetSpawnUnitDatas(const ActionInfo& action) const;

private:
    struct Task {
        const ActionInfo* action;
        float left;  // seconds
    };
    void Begin(int32_t wave);
    void Step(float seconds);
    void Run(const ActionInfo& action);
    void Spawn(const SpawnUnitData& unit, const ActionInfo& action, size_t place);

    std::vector<Task> _tasks;  // the next one first
    std::vector<Vec3> _way;
    std::vector<Ref<IActor>> _actors;  // who live
};
const EnumType* EnumNames(const MinionSpawnPoint::ActionType*);

/// The end of their way. Who gets there is gone, and costs lives.
class MinionTargetPoint : public Component {
    COMPONENT(MinionTargetPoint, Component)
public:
    bool decLife = true;  // false: they walk past it

    Event<IActor&> Reached;

protected:
    void OnStart() override;
};

}  // namespace game

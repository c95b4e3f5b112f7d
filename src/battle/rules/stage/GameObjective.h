#pragma once

#include <memory>
#include <vector>

#include "core/Singleton.h"
#include "data/StageRecords.h"
#include "engine/object/Component.h"

namespace game {

struct GameObjectiveParam {
    float time = 0;
    int32_t subGoalGroupId = 0, count = 0, value = 0, actorRaceType = 0, roleType = 0, skillTagType = 0;
    GameObjectiveType targetObjective = GameObjectiveType::Victory;
};

/// One thing that decides a battle, or that earns a star of it.
class GameObjective : public Living {
public:
    virtual ~GameObjective() = default;
    GameObjectiveConditionType Condition = GameObjectiveConditionType::Never;
    GameObjectiveType Type = GameObjectiveType::Victory;
    bool IsAttained() const { return _isAttained; }
    /// A victory or a defeat may be decided by it, at this moment only.
    void Attain();
    void NotAttain() { _isAttained = false; }
    /// It decides nothing any more.
    void Retire() { _isAttained = true; }
    void SetAttained(bool attained) { attained ? Attain() : NotAttain(); }

    /// Once its type is known. Listens to whatever may attain it.
    virtual void Set(const GameObjectiveParam&) {}
    virtual void OnUpdate() {}

private:
    bool _isAttained = false;
};

struct GameObjectiveCreator {
    /// Null for a condition whose battles don't exist yet.
    static std::unique_ptr<GameObjective> Create(GameObjectiveConditionType condition, GameObjectiveType type,
                                                 const GameObjectiveParam& param = {});
};

/// All objectives of a scene, and the judge, who tells the Stage: won when every victory objective is attained, lost with the first of a
/// defeat.
class GameObjectiveManager : public Component, public Singleton<GameObjectiveManager> {
    COMPONENT(GameObjectiveManager, Component)
public:
    static constexpr const char* ObjectName = "~GameObjectiveManager";
    static constexpr bool DiesWithItsScene = true;
    using Objectives = std::vector<std::unique_ptr<GameObjective>>;

    /// On: none of them decides any more. For a stage's script, which then does.
    bool DisableVictoryObjectives = false, DisableDefeatObjectives = false;

    void AddObjective(std::unique_ptr<GameObjective> objective);
    void Add(GameObjectiveConditionType condition, GameObjectiveType type) { AddObjective(GameObjectiveCreator::Create(condition, type)); }
    /// The stars of a stage, in their order: each is a bit of its rank.
    void AddRankObjective(const List<Ptr<RankObjectiveData>>& rows);
    const Objectives& GetObjectives(GameObjectiveType type) const;
    void ResetAllObjectives();

    void CheckGameVictory();
    void CheckGameDefeat();
    /// Once a frame, or in every step of a battle that goes in steps.
    void Step();
    void UpdateRankObjectives();
    /// One bit for each star.
    int32_t Rank() const;

private:
    Objectives _victory, _defeat, _rank;
    Objectives _removed;  // until the next step: one of them may be at work
};

}  // namespace game

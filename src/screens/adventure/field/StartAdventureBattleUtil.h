#pragma once

#include <optional>

#include "account/adventure/EntityManager.h"
#include "battle/rules/stage/BattleViewParam.h"

namespace game {

/// What only battles of the road bring along.
struct AdventureBattleParam : BattleFeature {
    int32_t worldPointUid = 0;
    int32_t WorldPointUid() const override { return worldPointUid; }
    std::optional<QuestObjectiveTargetContext> questObjectiveTargetContext;  // for which it is fought
    std::vector<EntityManager::RepeatEntity> storedRepeatEntities;
    Ptr<BattleViewParam> cutsceneOnVictory;  // seen on the way back
    bool hadSupport = false;                 // by Kew's cheers: a series ends with them
};

struct StartAdventureBattleUtil {
    /// Asks the server, and goes into the battle when it agrees. `agreed` runs right before, with the field still there; a refusal changes
    /// nothing. `cutscene`: what a battle before this one has promised; else the lamp's own, the first time it is won.
    static void StartAdventure(int32_t pointUid, const StageData& stage, int32_t squadIdx, const QuestObjectiveTargetContext* context,
                               bool doContinuousBattle, const Ptr<BattleViewOutput>& output, Func<void()> agreed = nullptr,
                               Ptr<BattleViewParam> cutscene = nullptr);
};

}  // namespace game

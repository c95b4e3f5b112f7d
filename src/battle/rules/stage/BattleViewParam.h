#pragma once

#include <memory>

#include "battle/rules/actor/GameModeType.h"
#include "core/ViewParam.h"
#include "engine/base/Dict.h"
#include "engine/base/List.h"

namespace game {

struct StageData;

/// What a battle belongs to: it decides how its end is told to the server.
enum class BattleContentsType : int32_t {
    None = -1,
    Adventure,
    FlagPvp = 2,
    Mission = 4,
    WorldBoss,
    Awakening,
    Raid,
    Dominion,
    Duel,
    Tutorial,
    Cutscene,
    ManorDefense,
    SurvivalPvp,
    GuildWar,
    Test = 99999
};

/// How a battle went, for the screen that it was started from.
struct BattleViewOutput {
    int32_t storedSquadIdx = 0, storedStageRank = 0, storedDegree = 0;  // as they were before
    bool outWasCleared = false;
};

/// What only one feature's battles need, in a record of its own: a league's opponents, a manor's towers.
struct BattleFeature {
    virtual ~BattleFeature() = default;
    /// Of the lamp on the account's road for which it is fought; 0: none.
    virtual int32_t WorldPointUid() const { return 0; }
    /// Its own panel on the battle's screen, by the name of its class. Empty: it has none now.
    virtual String Panel() const { return Empty; }
};

/// What is fought, by whom and where. Whoever starts a battle fills one; its rules read it from the stage.
struct BattleViewParam : ViewParam, std::enable_shared_from_this<BattleViewParam> {
    BattleType battleType = BattleType::Normal;
    BattleContentsType contentsType = BattleContentsType::None;
    int32_t battleSeed = 0;  // 0: the view draws one
    List<String> levelSceneNames = Empty;
    Ptr<const StageData> stageData;
    /// What a battle may keep for as long as it lasts. Null: there is no such stage.
    static Ptr<const StageData> StageOf(int32_t stageId);
    int32_t customLayoutId = 0;
    int32_t missionType = 0;
    int32_t squadIdx = 0;
    List<int32_t> teamBuffOps = Empty;                    // what everybody in the squad is better at, see ExtraBuffOpUtil
    Dict<String, List<int32_t>> actorBuffOpsMap = Empty;  // and some heroes besides
    GameModeType modeType = GameModeType::Normal;
    bool noObjectives = false, doContinuousBattle = false;
    Ptr<BattleViewOutput> battleViewOutput;

    Ptr<BattleFeature> feature;
    /// Null when the battle is another feature's.
    template <class T>
    T* As() const {
        return dynamic_cast<T*>(feature.get());
    }
};

}  // namespace game

#pragma once

#include "battle/rules/stage/GameModeType.h"
#include "engine/base/Func.h"
#include "ui/ViewParam.h"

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
    int32_t storedSquadIdx = 0, storedStageRank = 0;  // as they were before
    bool outWasCleared = false;
};

struct BattleViewParam : ViewParam {
    BattleType battleType = BattleType::Normal;
    BattleContentsType contentsType = BattleContentsType::None;
    int32_t battleSeed = 0;  // 0: the view draws one
    List<String> levelSceneNames = Empty;
    const StageData* stageData = nullptr;
    int32_t customLayoutId = 0;
    int32_t missionType = 0;
    int32_t squadIdx = 0;
    GameModeType modeType = GameModeType::Normal;
    bool noObjectives = false, doContinuousBattle = false;
    Ptr<BattleViewOutput> battleViewOutput;
    Func<void()> again = nullptr;  // the same battle once more, by the way that led into it; null: there is none
};

}  // namespace game

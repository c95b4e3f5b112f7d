#pragma once

#include "battle/stage/GameModeType.h"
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
    bool noObjectives = false;
};

}  // namespace game

#pragma once

#include <memory>

#include "account/economy/GameRequestUtil.h"
#include "ui/ViewParam.h"

namespace game {

struct BattleStat;
struct BattleViewParam;

/// What the report shows of a battle.
struct ReportViewParam : ViewParam, std::enable_shared_from_this<ReportViewParam> {
    bool isWin = false;
    int32_t rank = 0;                          // a bit for each objective of the stage that was reached
    float playTime = 0;                        // seconds
    List<String> actorIds;                     // who fought
    List<Ptr<BattleStat>> statistics = Empty;  // of theirs
    GameResources rewards = Empty;
    GameResourceApplyResult applied;
    Ptr<BattleViewParam> battle;  // what was fought, to begin it again
    bool opens = true;            // false: the server is still to answer, or the way leads elsewhere
};

}  // namespace game

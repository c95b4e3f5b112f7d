#pragma once

#include "battle/rules/stage/GameObjective.h"
#include "data/LayoutRecords.h"

namespace game {

/// Who has nobody left has lost. When the time is over, more heroes count, then the stronger ones. Equals go to the first side.
class FlagPvpTimeOutObjective : public GameObjective {
public:
    /// `type`: a victory is Red's, a defeat Blue's.
    static std::unique_ptr<GameObjective> Create(GameObjectiveType type);
    void OnUpdate() override;
    /// None: it goes on.
    static TeamFlagType WinTeam();
};

}  // namespace game

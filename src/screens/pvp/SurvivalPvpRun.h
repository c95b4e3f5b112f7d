#pragma once

#include "battle/rules/survival/SurvivalPvpBattle.h"

namespace game {

/// A run that the game's servers keep.
struct SurvivalPvpRun : SurvivalPvpBattle {
    void AskStanding(Func<void(const SurvivalPvpStanding&)> then) override;
    void BeginDoor(Func<void()> then) override;
    void AskNextDoor(const SurvivalPvpProgress& progress, Func<void(const SurvivalPvpDoor&)> then) override;
    void TakeBreak() override;
};

struct SurvivalPvpUtil {
    /// The company has left in the middle of a door.
    static void ShowPenaltyPopup(int32_t penaltyScore, Func<void()> done);
};

}  // namespace game

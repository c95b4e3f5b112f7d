/*
 * Puts together the parameters of a manor battle from a manor type, a degree, towers and a seed,
 * which has a default so that runs can be repeated.
 */
#pragma once

#include "battle/rules/manor/GameMode_ManorDefense.h"
#include "data/BalanceManager.h"
#include "data/ManorRecords.h"

namespace game {

/// The battle for a manor's door, with towers beside the heroes.
inline Ptr<BattleViewParam> HoldManor(int32_t type, int32_t degree, std::initializer_list<TowerLayoutSchema> towers, int32_t seed = 5) {
    const auto layout = std::make_shared<ManorLayoutSchema>();
    layout->degree = degree;
    // The layout gets its own copies, because the list's elements don't outlive the call's
    // expression.
    for (const TowerLayoutSchema& tower : towers) layout->AddTower(std::make_shared<TowerLayoutSchema>(tower));
    const auto battle = std::make_shared<ManorBattle>();
    battle->manor = ManorDefenseRows().FindManor(type);
    battle->layout = layout;
    const Ptr<BattleViewParam> param = ManorBattle::ParamOf(battle);
    param->battleSeed = seed;
    return param;
}

}  // namespace game

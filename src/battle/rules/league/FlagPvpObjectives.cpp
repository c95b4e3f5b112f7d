/*
 * Decides a league battle by counting the living heroes of both sides anew at each update. Two
 * objectives, one for victory and one for defeat, ask the same WinTeam, so at most one of them is
 * attained by a given state.
 */
#include "battle/rules/league/FlagPvpObjectives.h"

#include "account/hero/ActorPower.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/Stage.h"

namespace game {
namespace {

template <class Count>
void EachHero(Count count) {
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && actor->ActorType == ActorType::Hero && !actor->IsDead()) count(*actor);
}
/// Of those who stand, as their records have it.
int64_t PowerOf(TeamFlagType side) {
    int64_t power = 0;
    EachHero([&](const IActor& hero) {
        if (hero.TeamFlag == side && ActorPower::current)
            power += ActorPower::current->CalcActorBattlePower(*hero.Parameter().Schema(), {});
    });
    // Stays 0 for both sides when there is no ActorPower, and the comparison in WinTeam then falls
    // to Red.
    return power;
}

}  // namespace

std::unique_ptr<GameObjective> FlagPvpTimeOutObjective::Create(GameObjectiveType type) {
    auto objective = std::make_unique<FlagPvpTimeOutObjective>();
    objective->Type = type;
    objective->Condition = type == GameObjectiveType::Victory ? GameObjectiveConditionType::FlagPvpTimeOutVictory
                                                              : GameObjectiveConditionType::FlagPvpTimeOutDefeat;
    return objective;
}
void FlagPvpTimeOutObjective::OnUpdate() {
    if (WinTeam() == (Type == GameObjectiveType::Victory ? TeamFlagType::Red : TeamFlagType::Blue)) Attain();
}

TeamFlagType FlagPvpTimeOutObjective::WinTeam() {
    int red = 0, blue = 0;
    EachHero([&](const IActor& hero) {
        red += hero.TeamFlag == TeamFlagType::Red;
        blue += hero.TeamFlag == TeamFlagType::Blue;
    });
    // Blue is looked at first, so if both sides are empty Red wins. None comes only from here:
    // once the time is over, somebody has won.
    if (Stage::CurrentMode().RemainTime() > 0) return blue == 0 ? TeamFlagType::Red : red == 0 ? TeamFlagType::Blue : TeamFlagType::None;
    // 3 against 2 is decided here whatever their power; only 2 against 2 goes on to the sum of
    // power.
    if (red != blue) return red > blue ? TeamFlagType::Red : TeamFlagType::Blue;
    return PowerOf(TeamFlagType::Red) >= PowerOf(TeamFlagType::Blue) ? TeamFlagType::Red : TeamFlagType::Blue;
}

}  // namespace game

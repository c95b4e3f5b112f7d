/*
 * Advances a battle in fixed steps. OnUpdate gathers frame time and cuts it into steps; each Step
 * sorts the actors, then runs the stage, the actors, the listeners of ActorsStepped and the
 * manager's LateUpdate. That order has to stay, because BattleRandom hands out its numbers in the
 * order of the calls.
 */
#include "battle/rules/actor/BattleTime.h"

#include <algorithm>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/IStage.h"
#include "core/TimeController.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(BattleManualUpdator)

float BattleTime::DeltaTime() {
    if (BattleManualUpdator::IsActivating()) return BattleManualUpdator::DefaultUpdateInterval;
    return World::Here().Clock().delta;
}

Vec3 BattleRandom::Direction() {
    // Separate declarations fix the order of the three draws; as arguments of a call they could be
    // drawn in another order.
    const float x = NextFloat() * 2 - 1, y = NextFloat() * 2 - 1, z = NextFloat() * 2 - 1;
    return Normalized({x, y, z});
}

void BattleManualUpdator::OnUpdate() {
    constexpr int MostSteps = 12;  // what a long frame owes beyond them is dropped
    const BattleRules& rules = IStage::CurrentRules();
    const bool plays = rules.IsPlayed() && !rules.IsEnded();
    _elapsed += GetWorld().Clock().delta * (plays && Speed == 1 ? 2.0f : plays && Speed == 2 ? 0.5f : 1.0f);
    const float step = DefaultUpdateInterval * TimeController::Instance().TimeScale();
    // With a step of 0 the loop would run twelve steps of no length and then clear _elapsed.
    if (step <= 0) return;
    for (int steps = 0; _elapsed >= step; _elapsed -= step) {
        // With steps of 0.02 s and 0.3 s gathered, twelve steps use 0.24 s and the other 0.06 s
        // are dropped.
        if (steps++ == MostSteps) {
            _elapsed = 0;
            break;
        }
        Step(step);
    }
}

void BattleManualUpdator::Step(float seconds) {
    Sort();
    if (IStage* stage = IStage::Current()) stage->Step(seconds);
    // Sort made this copy, so whoever joins the manager during the step first acts in the next
    // one.
    for (const auto& actor : _actors)
        if (actor) actor->UpdateByTime(seconds);
    ActorsStepped(seconds);
    ActorManager::LateUpdate(_actors);
}

/// Whoever strikes softly acts first; assassins who fight hand to hand come last.
std::tuple<int32_t, TeamFlagType, int32_t> BattleManualUpdator::TurnOf(const ActorParameterBase& parameter, TeamFlagType team) {
    constexpr int32_t Assassin = 8, Last = 10000000;
    const RaceData* race = parameter.CachedRaceData();
    // A melee assassin with an attack of 300 gets 10000300. Ties go by team, then by race type.
    const bool late = (parameter.RaceTag() & int32_t(RaceTag::Melee)) != 0 && race && race->roleType == Assassin;
    return {parameter.TurnAttack() + (late ? Last : 0), team, parameter.RaceType()};
}

void BattleManualUpdator::Sort() {
    _actors.assign(ActorManager::Instance().Actors().begin(), ActorManager::Instance().Actors().end());
    if (UpdateOrder == UpdateOrderType::Default || !BalanceManager::GetBattleBalanceData()) return;
    // Compares the turns alone, so that equals stay in the manager's order.
    const auto before = [](const auto& a, const auto& b) { return a.first < b.first; };
    // Keeps its memory: this happens in every step.
    thread_local std::vector<std::pair<std::tuple<int32_t, TeamFlagType, int32_t>, Ref<IActor>>> keyed;
    for (const auto& actor : _actors) {
        if (!actor) continue;
        std::pair next(TurnOf(actor->Parameter(), actor->TeamFlag), actor);
        const auto place = std::upper_bound(keyed.begin(), keyed.end(), next, before);  // behind its equals
        keyed.insert(place, std::move(next));
    }
    _actors.clear();
    for (const auto& [turn, actor] : keyed) _actors.push_back(actor);
    keyed.clear();
}

}  // namespace game

/*
 * Sets bounds on what a company can have done in a game, from its heroes' attack and the health of
 * what the rule spawns. MightOf sums the attacks, and the other two functions take that sum as
 * `might`: one divides the boss's health by it, the other multiplies it by what can be dealt in
 * the time.
 */
#include "sandbox/SoloGames.h"

#include <algorithm>
#include <functional>
#include <numeric>

#include "account/modes/ArenaRule.h"
#include "arena/server/Actor.h"
#include "arena/server/ActorInfo.h"
#include "arena/server/SpawnPoint.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/LayoutRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "sandbox/Neighbours.h"

namespace game {

using Arena::Virtual::Actor;
using Arena::Virtual::ActorInfo;
using Arena::Virtual::SpawnPoint;

float SoloGames::MightOf(const Caller& caller, const ArenaRule& rule, const std::vector<HiredHero>& hired) {
    std::vector<float> attacks;
    const auto add = [&](const Ptr<ActorSchema>& hero) {
        if (hero) attacks.push_back(Actor::AttackOf(rule.gameType, hero, Empty));
    };
    for (const auto& hero : caller.Team().actors) add(ActorInfo::Create(*hero, int32_t(EquipPresetIdx::Raid))->schema);
    for (const auto& hero : ArenaRows().GetAllRotationHeroActorSchema(rule.gameType)) add(hero);
    for (const HiredHero& hero : hired)
        if (const Ptr<TeamSchema> lender = Neighbours::Find(caller, hero.teamId)) add(lender->FindActorByRaceType(hero.race));
    // One place for each entry and one for each of its sub-actors: 2 entries with 3 each make 2 *
    // (1 + 3) = 8. Only the strongest fill them, so a long roster doesn't raise the sum.
    const auto places = size_t(std::max(1, rule.maxEntryNum) * (1 + std::max(0, rule.maxSubActorNum)));
    std::ranges::sort(attacks, std::greater());
    attacks.resize(std::min(attacks.size(), places));
    return std::accumulate(attacks.begin(), attacks.end(), 0.0f);
}

double SoloGames::LeastSeconds(const ArenaRule& rule, float might) {
    double health = 0;  // of the weakest that may be meant
    for (const auto& point : rule.spawnPoints) {
        // Of several bosses the one with the least health counts, so that the bound isn't too high
        // for whoever met that one. A health of 0 means that none has been found yet.
        if (point->spawnType != int32_t(SpawnType::Boss)) continue;
        for (const auto& unit : point->spawnUnits)
            if (const double own = unit ? SpawnPoint::HealthOf(rule.gameType, *point, *unit) : 0; own > 0 && (health == 0 || own < health))
                health = own;
    }
    // Takes the most that can be dealt as a first blow plus a steady rate. With health 1000, might
    // 10, 20 at once and 4 a second, (100 - 20) / 4 gives 20 seconds.
    const double atOnce = Actor::MostDealtIn(0), aSecond = Actor::MostDealtIn(1) - atOnce;
    return might > 0 ? std::max(0.0, (health / might - atOnce) / aSecond) : 0;
}

double SoloGames::MostDamage(const ArenaRule& rule, float might, double seconds) {
    constexpr double Healed = 2;  // what they regain, and what the last blows have too much
    double health = 0;
    for (const auto& point : rule.spawnPoints) {
        // A fixed count goes first. Otherwise the interval tells: a game of 300 with an interval
        // of 60 has 1 + 5 = 6 waves, the first at the start.
        const int32_t waves = point->spawnCount >= 1      ? point->spawnCount
                              : point->spawnInterval >= 1 ? 1 + rule.gameDuration / point->spawnInterval
                                                          : 1;
        for (const auto& unit : point->spawnUnits)
            health += double(SpawnPoint::HealthOf(rule.gameType, *point, *unit)) * std::max(1, unit->spawnCount) * waves;
    }
    return std::min(health * Healed, double(might) * Actor::MostDealtIn(seconds));
}

}  // namespace game

/*
 * Generates teams from a seed, picks one by the number of the door and gives it the squad that
 * defends it. SetDefence ranks heroes by battle power and also works on a team that wasn't made
 * here.
 */
#include "account/modes/SurvivalPvpOpponents.h"

#include <algorithm>

#include "account/hero/ActorPower.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/PvpRecords.h"

namespace game {

Ptr<TeamSchema> SurvivalPvpOpponents::Make(int32_t cycle, int32_t seed) {
    const TeamGeneratorBalanceData* rows = BalanceManager::Get<TeamGeneratorBalanceData>();
    MersenneTwister random(seed);
    const List<Ptr<TeamSchema>> teams = rows ? rows->CreateSurvivalPvpAiTeams(random) : List<Ptr<TeamSchema>>();
    // Cycles 1, 2 and 3 take indexes 0, 2 and 4; with ten teams cycle 6 would ask for 10 and gets
    // the last, 9. A cycle below 1 counts as 1.
    if (teams.empty()) return nullptr;
    // From the weakest to the strongest, two of a kind: so they guard the doors.
    const Ptr<TeamSchema> team = teams[std::min(size_t(std::max(cycle, 1) - 1) * 2, teams.size() - 1)];
    team->isAI = true;
    SetDefence(*team);
    return team;
}

void SurvivalPvpOpponents::SetDefence(TeamSchema& team) {
    constexpr size_t Places = 5;
    std::vector<std::pair<int32_t, size_t>> heroes;  // the strongest first; of equals the one who came earlier
    // Power is negated so that an ascending sort puts the strongest first. Without a power
    // calculator everybody has 0 and the team's own order decides.
    for (size_t i = 0; i < team.actors.size(); ++i)
        heroes.emplace_back(ActorPower::current ? -ActorPower::current->CalcActorBattlePower(*team.actors[i], {}) : 0, i);
    std::ranges::sort(heroes);
    const auto squad = std::make_shared<SquadSchema>();
    squad->idx = SquadSchema::SurvivalPvpDefSquadIdx;
    squad->teamId = team._id;
    for (const auto& [power, i] : heroes) {
        if (squad->slots.size() == Places) break;
        const auto slot = std::make_shared<SquadSlotSchema>();
        slot->actorId = team.actors[i]->_id;
        slot->isControlActor = squad->slots.empty();
        squad->slots.push_back(slot);
    }
    // Removing first makes a repeated call replace the squad instead of adding a second one.
    team.RemoveSquad(squad->idx);
    team.AddSquad(squad);
}

}  // namespace game

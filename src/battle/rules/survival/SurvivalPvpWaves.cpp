/*
 * Deals the opposing actors out into squads, one for each wave, and puts these in order by the
 * races they share. SetOpponentSquads goes race by race and hands each actor to the next squad,
 * which spreads a race over as many squads as it can. GetOrderedSquads changes only the order of
 * the squads it is given. Nothing is kept between calls, and chance comes in only through the
 * generator passed to the first.
 */
#include <algorithm>
#include <map>
#include <set>

#include "battle/rules/survival/SurvivalPvpContext.h"
#include "data/TeamRecords.h"

namespace game {
namespace {

constexpr int32_t FreeRoll = 1, VeryHigh = 4;  // each his own enemy, and at once

// A race counts once however many slots have it, and a slot whose actor isn't in the list adds
// nothing.
std::set<int32_t> RacesOf(const SquadSchema& squad, const List<Ptr<ActorSchema>>& actors) {
    std::set<int32_t> races;
    for (const auto& slot : squad.slots)
        for (const auto& actor : actors)
            if (actor->_id == slot->actorId) {
                races.insert(actor->race);
                break;
            }
    return races;
}
int32_t CountShared(const std::set<int32_t>& a, const std::set<int32_t>& b) {
    return int32_t(std::ranges::count_if(a, [&b](int32_t race) { return b.contains(race); }));
}

}  // namespace

List<Ptr<SquadSchema>> SurvivalPvpWaves::SetOpponentSquads(int32_t squadCnt, const List<Ptr<ActorSchema>>& actors,
                                                           MersenneTwister& random) {
    List<Ptr<SquadSchema>> squads = Empty;
    for (int32_t i = 0; i < squadCnt; ++i) {
        squads.push_back(std::make_shared<SquadSchema>());
        squads.back()->idx = SquadSchema::SurvivalPvpOpponentSquadIdx;
    }
    // The map sorts the races by number, so what is shuffled doesn't depend on the order of the
    // actors. With two squads and the races dealt as a, b, c and then d, the first squad gets a
    // and c, the second b and d.
    std::map<int32_t, std::vector<Ptr<ActorSchema>>> byRace;
    for (const auto& actor : actors) byRace[actor->race].push_back(actor);
    std::vector<int32_t> races;
    for (const auto& [race, _] : byRace) races.push_back(race);
    Shuffle(random, races);
    size_t next = 0;
    for (const int32_t race : races)
        for (const auto& actor : byRace[race]) {
            // With no squads this must come before the index and the remainder below, which would
            // divide by zero.
            if (squads.empty()) return squads;
            SquadSchema& squad = *squads[next];
            next = (next + 1) % squads.size();
            // An actor who is in this squad already is dropped, though the turn has passed on.
            if (squad.FindSquadSlotByActorId(actor->_id.View())) continue;
            const auto slot = std::make_shared<SquadSlotSchema>();
            slot->actorId = actor->_id;
            slot->aiTargetTactics = FreeRoll;
            slot->aiAggressionTactics = VeryHigh;
            squad.slots.push_back(slot);
        }
    return squads;
}

/// The first has most in common with others; then each is as unlike the last one as can be, and rather like the one before that.
List<Ptr<SquadSchema>> SurvivalPvpWaves::GetOrderedSquads(const List<Ptr<ActorSchema>>& actors, const List<Ptr<SquadSchema>>& squads) {
    const int32_t count = int32_t(squads.size());
    List<Ptr<SquadSchema>> ordered = Empty;
    if (count == 0) return ordered;
    std::vector<std::set<int32_t>> races;
    for (const auto& squad : squads) races.push_back(RacesOf(*squad, actors));
    std::vector<int32_t> neighbours(squads.size());
    for (size_t i = 0; i < squads.size(); ++i)
        for (size_t j = 0; j < squads.size(); ++j) neighbours[i] += i != j && CountShared(races[i], races[j]) > 0;

    // Counts how many other squads share at least one race, not how many races they share. Of
    // equals the first is taken.
    std::vector<size_t> order{size_t(std::ranges::max_element(neighbours) - neighbours.begin())};
    while (order.size() < squads.size()) {
        size_t best = squads.size();
        int32_t bestScore = 0;
        for (size_t i = 0; i < squads.size(); ++i) {
            if (std::ranges::find(order, i) != order.end()) continue;
            // A race shared with the last squad weighs count times as much as one shared with the
            // squad before it. Among four squads, one race in common with the last and two with
            // the one before give -4 + 2 = -2, and lose to a squad with nothing in common, at 0.
            int32_t score = -CountShared(races[order.back()], races[i]) * count;
            if (order.size() >= 2) score += CountShared(races[order[order.size() - 2]], races[i]);
            // The first candidate is taken even with a negative score. After that only a higher
            // one replaces him, so of equals the lowest index wins.
            if (best == squads.size() || score > bestScore) best = i, bestScore = score;
        }
        order.push_back(best);
    }
    for (const size_t i : order) ordered.push_back(squads[i]);
    return ordered;
}

}  // namespace game

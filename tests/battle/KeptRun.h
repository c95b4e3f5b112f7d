/*
 * Answers from memory what a survival battle asks of its surroundings, so a run can be played
 * without a server. A test fills the team and the standing before the battle asks for them. Doors
 * are made on demand from a seed, and each progress reported is appended to a list that also
 * determines which door comes next. The answer for the next door can be held back, in which case
 * the test has to give it.
 */
#pragma once

#include "account/modes/SurvivalPvpOpponents.h"
#include "account/team/Session.h"
#include "battle/rules/survival/SurvivalPvpBattle.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "engine/record/Copy.h"

namespace game {

/// Keeps a run as a server would, and remembers what it was told.
struct KeptRun : SurvivalPvpBattle {
    Ptr<TeamSchema> team;
    SurvivalPvpStanding standing;
    std::vector<SurvivalPvpProgress> told;
    Func<void(const SurvivalPvpDoor&)> late;  // the answer that is still to come
    bool answersLate = false;
    int32_t seed = 100;

    // The seed of a door depends on its cycle alone: with seed 100, cycle 3 gets 103 each time it
    // is opened.
    SurvivalPvpDoor Open(int32_t cycle) const {
        SurvivalPvpDoor door{.cycle = cycle, .cycleSeed = seed + cycle};
        door.opponentTeams.push_back(SurvivalPvpOpponents::Make(cycle, door.cycleSeed));
        return door;
    }
    // Makes 24 characters, 23 zeros and one digit: hero 0 ends in 1, hero 11 in c. The index must
    // stay below 15, the number of digits here.
    static String IdOf(size_t hero) { return String(std::string(23, '0') + "123456789abcdef"[hero]); }
    /// So many heroes, each of another race.
    static Ptr<TeamSchema> Company(int32_t level, size_t owned) {
        constexpr int32_t Races[] = {1, 4, 7, 2, 3, 5, 6, 8, 9, 10, 11, 12};
        const Ptr<TeamSchema> team = Clone(TeamRows().initialTeamData);
        // Held before the list is cleared, because each hero is cloned from it.
        const Ptr<ActorSchema> first = team->actors.front();
        team->actors.clear();
        // Whoever asks for more than there are races gets one of each, 12 in all.
        for (size_t i = 0; i < std::min(owned, std::size(Races)); ++i) {
            const Ptr<ActorSchema> hero = Clone(first);
            hero->_id = IdOf(i);
            hero->race = Races[i];
            hero->level = level;
            team->actors.push_back(hero);
        }
        return team;
    }
    // Takes an index into the team, so the team has to be set and large enough.
    void SendIn(size_t hero, float hpRate) {
        standing.actorStates.push_back(std::make_shared<SurvivalPvpActorStateSchema>());
        *standing.actorStates.back() = {.actorId = team->actors[hero]->_id, .hpRate = hpRate, .inSquad = true};
    }
    void AskStanding(Func<void(const SurvivalPvpStanding&)> then) override {
        Session::Instance().Init(team);  // the company of the world in which the battle is
        then(standing);
    }
    void BeginDoor(Func<void()> then) override { then(); }
    // The report is added before it is counted, so from door 3 the first answer is door 4 and the
    // second door 5, although the standing itself stays at 3. A late answer is kept unopened, and
    // a further question would replace it.
    void AskNextDoor(const SurvivalPvpProgress& progress, Func<void(const SurvivalPvpDoor&)> then) override {
        told.push_back(progress);
        if (answersLate) late = std::move(then);
        else then(Open(standing.door.cycle + int32_t(told.size())));
    }
    void TakeBreak() override {}
};

}  // namespace game

// What companies hear of each other in the yard.

#include "data/ArenaRecords.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Sandbox.h"
#include "sandbox/answers/Dominion.h"
#include "server/requests/DuelRequests.h"

namespace game {
namespace {

// Answers with a company's name, its duel results and the gear of the hero that represents it, for
// players and neighbours alike.
const Answers<GameRequest::GetDuelInfo> getDuelInfo([](Caller& caller, const auto& sent, auto& answer) {
    Ptr<TeamSchema> team = Neighbours::Find(caller, sent.targetId);
    if (!team) throw Refusal("Friend_Gone");
    // This comes before the counters are read, so that today's wins and losses are those of today.
    ForgetYesterdaysDuels(caller.GetAccounts(), caller.Now(), *team);
    answer.teamName = team->name;
    answer.teamNameNo = team->nameNo;
    answer.teamLevel = team->level;
    answer.teamDesc = team->desc;
    // Neighbours have their duels looked up apart from the team; without any record the counters
    // stay as they are.
    if (const Ptr<DuelSchema> duels = team->isAI ? DuelsOfNeighbour(caller.GetAccounts(), caller.Now(), team->_id) : team->duel) {
        answer.totalWin = duels->totalWin;
        answer.totalLose = duels->totalLose;
        answer.todayWin = duels->todayWin;
        answer.todayLose = duels->todayLose;
    }
    Ptr<ActorSchema> hero = Neighbours::Representative(*team);
    // A company without a representative still gets its name and results told.
    if (!hero) return;
    Neighbours::With(hero->race);
    answer.actorInfo = Neighbours::Card(*hero);
    answer.items = hero->GetAllPresetEquips();
});

}  // namespace
}  // namespace game

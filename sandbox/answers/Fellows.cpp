// Who could come along to a live game: people whom the player looks for, and heroes for hire.

#include <algorithm>

#include "account/hero/ActorSchemaUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "sandbox/Neighbours.h"
#include "sandbox/RoadNames.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Whereabouts.h"
#include "server/requests/ArenaRequests.h"
#include "server/requests/TeamRequests.h"
#include "text/StringUtil.h"

namespace game {
namespace {

const Answers<GameRequest::GetArenaUserInfos> getPeople([](Caller& caller, const auto& sent, auto& answer) {
    answer.possibleTargetIds = Empty;
    for (const String& id : sent.teamIds) {
        // The player's own team isn't listed, even if its id was sent.
        if (id == caller.Team()._id) continue;
        // Show doesn't tell whether it has added a team, so the length of the list before and
        // after it does. Only a team that was added gets as far as CanCome, where the result of
        // Find is dereferenced at once.
        const size_t before = answer.teams.size();
        Neighbours::Show(caller, answer, id);
        if (answer.teams.size() == before) continue;
        if (Whereabouts::CanCome(*Neighbours::Find(caller, id), sent.gameType, caller.Now())) answer.possibleTargetIds.push_back(id);
    }
    // Whoever was here last will come soonest.
    std::ranges::stable_sort(answer.teams, std::greater(), [](const auto& team) { return team->lastActiveTime; });
});

/// "Name" or "Name#number".
const Answers<GameRequest::GetTeamIdsByName> findPeople([](Caller& caller, const auto& sent, auto& answer) {
    answer.list = Empty;
    // This string has to live as long as the handler does, for asked, name and number are only
    // views into it.
    const String typed = StringUtil::Trimmed(sent.name);
    const std::string_view asked = typed, name = asked.substr(0, asked.find('#'));
    // "Bram#42" gives the name "Bram" and the number "42". "Bram" alone and "Bram#" both give an
    // empty number, which fits every team of that name.
    const std::string_view number = name.size() < asked.size() ? asked.substr(name.size() + 1) : std::string_view();
    const auto add = [&](const TeamSchema& team) {
        using Found = GameRequest::GetTeamIdsByName::TeamDescs;
        if (RoadNames::IsMeant(team.name, name) && (number.empty() || team.nameNo == number))
            answer.list.push_back(std::make_shared<Found>(Found{team._id, team.nameNo}));
    };
    for (const auto& company : Neighbours::All()) add(*company);
    // The accounts give at most one id for the name. That team goes through add as well, so a
    // number that was typed must fit it too.
    if (const String id = caller.GetAccounts().TeamMeantBy(String(name)); !id.empty())
        if (const auto team = Neighbours::Find(caller, id)) add(*team);
});

/// The hero of a company who is most like the one the player is proudest of.
Ptr<ActorSchema> MostLike(const TeamSchema& company, const ActorSchema& own, const List<int32_t>& races) {
    // Pairs are compared by their first part and then by the second: the smaller gap in levels
    // wins, and between equal gaps the higher grade, which is why it is negated. For an own hero
    // of level 40, one of level 43 and grade 2 gives (3, -2), one of level 37 and grade 4 gives
    // (3, -4), and the latter is chosen.
    const auto distance = [&](const Ptr<ActorSchema>& hero) { return std::pair(std::abs(hero->level - own.level), -hero->grade); };
    Ptr<ActorSchema> best;
    // No races asked for means that any will do. On a full tie the earlier hero stays; if nobody
    // fits, the result is null.
    for (const auto& hero : company.actors)
        if ((races.empty() || races.Contains(hero->race)) && (!best || distance(hero) < distance(best))) best = hero;
    return best;
}

const Answers<GameRequest::GetArenaUserBots> getHired([](Caller& caller, const auto& sent, auto& answer) {
    const ArenaBalanceData& arena = ArenaRows();
    const auto power = [](const Ptr<ActorSchema>& hero) { return ActorSchemaUtil::CalcBattlePower(*hero, 0, 15); };
    const auto own = std::ranges::max_element(caller.Team().actors, std::less(), power);
    answer.teams = Empty;
    answer.actors = Empty;
    answer.items = Empty;
    // A team without heroes has nobody to compare with, and own must not be dereferenced then. The
    // lists were set before this, so the answer still holds three empty ones.
    if (own == caller.Team().actors.end()) return;

    const auto add = [&](const TeamSchema& company, const ActorSchema& hero) {
        Neighbours::With(hero.race);
        // Only the last card is looked at, so the heroes of one company have to be added one after
        // another to share a card.
        if (answer.teams.empty() || answer.teams.back()->_id != company._id) answer.teams.push_back(Neighbours::Card(company));
        answer.actors.push_back(Neighbours::Card(hero));
        answer.actors.back()->teamId = company._id;
        for (const auto& worn : hero.GetAllPresetEquips()) answer.items.push_back(worn);
    };
    // When one team is named, only its heroes are offered: the limits on numbers below don't
    // apply, and neither friends nor others are added.
    if (!sent.targetTeamId.empty()) {
        const Ptr<TeamSchema> company = Neighbours::Find(caller, sent.targetTeamId);
        for (const auto& hero : company ? company->actors : List<Ptr<ActorSchema>>(Empty))
            if (sent.raceTypes.empty() || sent.raceTypes.Contains(hero->race)) add(*company, *hero);
        return;
    }
    // What friends who play here have lent to the Night Watch comes first.
    for (const auto& one : caller.Team().friends) {
        // Companies that Neighbours finds without the caller are passed over here, for they are
        // offered further below.
        const Ptr<TeamSchema> company = Neighbours::Find(one->id) ? nullptr : Neighbours::Find(caller, one->id);
        for (const auto& slot : company && company->raid ? company->raid->officeSlots : List<Ptr<RaidOfficeSlotSchema>>(Empty))
            if (const Ptr<ActorSchema> hero = company->FindActor(slot->actorId))
                if (sent.raceTypes.empty() || sent.raceTypes.Contains(hero->race)) add(*company, *hero);
    }
    struct Offer {
        Ptr<TeamSchema> company;
        Ptr<ActorSchema> hero;
        int32_t distance;
    };
    std::vector<Offer> friends, others;
    // Each company offers one hero at most, and one with no hero of the wanted races offers none.
    for (const auto& company : Neighbours::All())
        if (const Ptr<ActorSchema> hero = MostLike(*company, **own, sent.raceTypes))
            (caller.Team().FindFriend(company->_id.View()) ? friends : others)
                .push_back({company, hero, std::abs(hero->level - (*own)->level)});
    const auto offer = [&](std::vector<Offer>& all, int32_t count) {
        // Sorting comes before cutting, so those nearest in level remain. Equal distances keep the
        // order in which the companies came.
        std::ranges::stable_sort(all, std::less(), &Offer::distance);
        // A negative count is raised to zero before the cast, where it would become a huge size.
        // Of 5 offers a count of 3 leaves 3, a count of 8 leaves all 5, and -1 leaves none.
        all.resize(std::min(all.size(), size_t(std::max(0, count))));
        for (const Offer& one : all) add(*one.company, *one.hero);
    };
    offer(friends, arena.friendBotSampleNum);
    offer(others, arena.userBotSampleNum);
});

}  // namespace
}  // namespace game

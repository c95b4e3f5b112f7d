// The tournament: 64 companies sign up on Sunday, and meet at eight on each evening after that until one is left.

#include <algorithm>

#include "account/economy/RewardGenDataUtil.h"
#include "account/team/SquadSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/ItemTypeUtil.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/PvpRecords.h"
#include "data/RecordLists.h"
#include "data/StageRecords.h"
#include "data/TournamentRecords.h"
#include "engine/base/Log.h"
#include "engine/record/Copy.h"
#include "engine/record/Record.h"
#include "engine/record/RecordJson.h"
#include "engine/text/Format.h"
#include "sandbox/Fights.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Rivals.h"
#include "sandbox/Sandbox.h"
#include "server/requests/SurvivalPvpRequests.h"

namespace game {
namespace {

using namespace GameRequest;
using Matches = List<Ptr<TournamentMatchSchema>>;

const TournamentData& Rules() { return *StageRows().tournamentData; }

// ---- its week ----

int64_t WeekOf(int64_t now) { return PlanSchemaUtil::GetPeriodStart(Rules().openPlan, now); }
// Halves the places until one is left: 64 >> 6 is still 1 and 64 >> 7 is 0, so 64 places make 6
// rounds, numbered 0 to 5. A number between two powers of two is rounded down.
int32_t RoundCount() {
    int32_t rounds = 0;
    while (Rules().maxEntryNum >> (rounds + 1) > 0) ++rounds;
    return rounds;
}
/// One each evening after the first day.
int32_t RoundsBegun(int64_t week, int64_t now) {
    int32_t played = 0;
    for (int32_t day = 1; day <= RoundCount(); ++day) {
        // Takes the last moment of each day and asks for the evening that had begun by then. Day 0
        // is for signing up, so day 1 looks just before the end of the second day. On the third
        // day, after its evening has begun, two evenings are past and the result is 2.
        const int64_t evening = PlanSchemaUtil::GetPeriodStart(Rules().dailySimulatePlan, week + (day + 1) * PlanSchemaUtil::OneDay - 1);
        if (evening <= now) ++played;
    }
    return played;
}
// Goes by the clock alone. Done means that the last evening has begun, not that the final is
// decided; whoever needs that difference compares RoundAt with RoundsBegun, as the answer to
// EnterTournament does.
TournamentState StateAt(int64_t now) {
    const int64_t week = WeekOf(now);
    if (now >= week + Rules().closePlan->timeRanges.at(0)->start) return TournamentState::Close;
    if (now < week + PlanSchemaUtil::OneDay) return TournamentState::Open;
    return RoundsBegun(week, now) >= RoundCount() ? TournamentState::Done : TournamentState::Ready;
}

// ---- who takes part: as they were when they signed up ----

String EntriesOf(int64_t week) { return Format("tournament of {0}", week); }
Ptr<TournamentEntrySchema> EntryOf(const TeamSchema& team, const SquadSchema& squad, int64_t week) {
    const auto entry = std::make_shared<TournamentEntrySchema>();
    entry->teamId = team._id;
    entry->tourId = Format("{0}", week);
    entry->selectedSquadIdx = squad.idx;
    // The squad is a copy, but the heroes and things added below are still those of the team. They
    // are fixed only when the entry is written out as JSON on signing up.
    entry->squads = {Clone(squad)};
    List<String> ids = Empty;
    for (const auto& slot : squad.slots) {
        const Ptr<ActorSchema> hero = team.FindActor(slot->actorId);
        // Slots whose hero isn't found in the team are left out, of the list as well as of the
        // battle power.
        if (!hero) continue;
        ids.push_back(hero->_id);
        entry->actors.push_back(hero);
        // Goes through all presets, not only the one for these fights. A thing worn in several of
        // them is entered once.
        for (const auto& preset : hero->presetEquips)
            for (const Ptr<ItemSchema>& worn : preset)
                if (!FindRecord(entry->items, &ItemSchema::_id, worn->_id)) entry->items.push_back(worn);
    }
    // FirstRound ranks the players by this number when there are more of them than places.
    entry->battlePower = team.CalcBattlePowerByActorIds(ids, int32_t(EquipPresetIdx::Pvp));
    return entry;
}
Ptr<TournamentEntrySchema> EntryOf(const Caller& caller, const String& teamId, int64_t week) {
    // A company of the road never signs up, so its entry is made anew from its team and its
    // defence squad. A player's comes from what was posted when he signed up, and is null if he
    // didn't.
    if (const Rivals::Company* company = Rivals::Find(teamId))
        return EntryOf(*company->team, *company->team->GetSquad(SquadSchema::FlagPvpDefXSquadIdx), week);
    const String word = caller.GetAccounts().Posted(EntriesOf(week)).ValueOf(teamId);
    return word.empty() ? nullptr : FromJson<TournamentEntrySchema>(word);
}

// ---- its games ----

struct Bracket {
    // All rounds in one list, each appended after the one before. RoundAt and InRound rely on that
    // order.
    Matches matches;
    static const RecordType Type;
};
RECORD(Bracket, matches)

String GamesOf(int64_t week) { return Format("games of {0}", week); }
// The whole bracket lies under this single key, so a round's results and the games that follow
// from them are posted together.
const char* const All = "all";

Ptr<TournamentMatchSchema> MatchOf(int64_t week, int32_t round, int32_t order, const String& a, const String& b, MersenneTwister& random) {
    const auto match = std::make_shared<TournamentMatchSchema>();
    match->_id = Format("{0}-{1}-{2}", week, round, order);
    match->tourId = Format("{0}", week);
    match->round = round;
    match->order = order;
    match->teamIdA = a;
    match->teamIdB = b;
    // Must agree with EntryOf, which takes the defence squad for companies of the road; players
    // sign up with their tournament squad.
    const auto squadOf = [](const String& id) {
        return Rivals::Find(id) ? int32_t(SquadSchema::FlagPvpDefXSquadIdx) : int32_t(SquadSchema::TournamentSquadIdx);
    };
    match->squadIdxA = squadOf(a);
    match->squadIdxB = squadOf(b);
    // Drawn when the game is set up and stored with it, so a fight that has to be started again
    // gets the same seed. It is never below 1.
    match->battleSeed = std::max(1, random.Next(1, 1'000'000'000));
    return match;
}

/// Players who have signed up, the strongest first, and companies of the road in the places that are left.
Matches FirstRound(const Caller& caller, int64_t week, MersenneTwister& random) {
    std::vector<std::pair<int32_t, String>> players;
    // The power is negated so that plain ascending order puts the strongest first: 5000 and 3000
    // become -5000 and -3000. Equal powers are ordered by team id.
    for (const auto& [team, word] : caller.GetAccounts().Posted(EntriesOf(week)))
        players.emplace_back(-FromJson<TournamentEntrySchema>(word)->battlePower, team);
    std::ranges::sort(players);
    const auto places = size_t(Rules().maxEntryNum);
    std::vector<String> teams;
    // With 70 players for 64 places, the 6 weakest stay out.
    for (const auto& [power, team] : players)
        if (teams.size() < places) teams.push_back(team);
    std::vector<String> others;
    for (const Rivals::Company& company : Rivals::All()) others.push_back(company.team->_id);
    // Each company drawn is taken off the list, so none gets two places. If the list runs out
    // first, the bracket is smaller than the rules allow.
    while (teams.size() < places && !others.empty()) {
        const auto next = others.begin() + random.Next(0, int32_t(others.size()) - 1);
        teams.push_back(*next);
        others.erase(next);
    }
    // Shuffled at the end, because until here the strongest stand next to each other and would
    // meet in the first round.
    for (size_t i = teams.size(); i > 1; --i) std::swap(teams[i - 1], teams[size_t(random.Next(0, int32_t(i) - 1))]);
    Matches matches = Empty;
    // Neighbours in the list meet: places 6 and 7 become game 3.
    for (size_t i = 0; i + 1 < teams.size(); i += 2) matches.push_back(MatchOf(week, 0, int32_t(i / 2), teams[i], teams[i + 1], random));
    return matches;
}

// The result shares its matches with the list it came from. Fight counts on this: a winner entered
// here stands in the bracket too.
Matches InRound(const Matches& all, int32_t round) {
    Matches games = Empty;
    for (const auto& match : all)
        if (match->round == round) games.push_back(match);
    return games;
}
/// The first that has an undecided game, or the one after the last.
int32_t RoundAt(const Matches& games) {
    // Since rounds are appended in order, the first open game belongs to the earliest open round.
    // With 6 rounds, a decided final gives 6.
    const auto open = std::ranges::find_if(games, [](const auto& match) { return match->winTeamId.empty(); });
    return open == games.end() ? RoundCount() : (*open)->round;
}

void SendPrize(const Caller& caller, const TournamentMatchSchema& match, const String& teamId) {
    const auto prize = std::ranges::find_if(Rules().roundRewardDatas, [&](const auto& row) { return row->round == match.round; });
    // Companies of the road get no letters, and a round without a row in the tables has no prize.
    if (Rivals::Find(teamId) || prize == Rules().roundRewardDatas.end()) return;
    // The winner has to be entered in the match before this is called; otherwise both sides would
    // get the loser's letter.
    const bool isWinner = match.winTeamId == teamId;
    const auto letter = std::make_shared<MailSchema>();
    letter->_id = Global::CreateObjectId();
    letter->teamId = teamId;
    letter->title = "$TournamentReward";
    // Doubled braces come out of Format as single ones, so the message is a small JSON object with
    // round, order and isWinner.
    letter->msg = Format("{{\"round\": {0}, \"order\": {1}, \"isWinner\": {2}}}", match.round, match.order, isWinner ? "true" : "false");
    letter->rewardGens = isWinner ? (*prize)->rewardsForWinner : (*prize)->rewardsForLoser;
    caller.Change(teamId, [&letter](TeamSchema& team) { team.mails.push_back(letter); });
}

// Declared ahead because the two call each other: Games starts a Fight, and a finished Fight asks
// for the Games again.
Matches Games(const Caller& caller, int64_t week);

/// All games of a round, beside the servers: until they are decided, the bracket shows them open.
void Fight(const Caller& caller, int64_t week, int32_t round, const Matches& games) {
    const std::string name(Format("round {0} of {1}", round, GamesOf(week)));
    // The name holds round and week. Everyone who looks at the bracket comes through here, and
    // this keeps them from starting the same round twice.
    if (caller.IsUnderWay(name)) return;
    std::vector<std::string> fights;
    const auto sideOf = [&](const String& teamId) {
        const Ptr<TournamentEntrySchema> entry = EntryOf(caller, teamId, week);
        if (!entry) throw std::runtime_error("an entry is gone");
        return Fights::Side::Of(teamId, entry->actors, entry->items, entry->squads.at(0));
    };
    // Both sides and the seed are written out as text now, while the accounts are at hand; the
    // work beside the servers needs nothing but these texts and the content folder.
    for (const auto& match : games) fights.push_back(Fights::Write({sideOf(match->teamIdA), sideOf(match->teamIdB), match->battleSeed}));
    // Runs after the present caller is gone, so it keeps only the numbers of week and round and
    // works with the caller it is given.
    const auto end = [week, round](Caller& later, const std::vector<bool>& won) {
        // Read anew, as what was posted may have changed since the fights began.
        const Ptr<Bracket> bracket = FromJson<Bracket>(later.GetAccounts().Posted(GamesOf(week)).ValueOf(All));
        const Matches decided = InRound(bracket->matches, round);
        // The results carry no ids: won[i] belongs to game i because the fights were written in
        // the order InRound gives. True means that side A has won.
        for (size_t i = 0; i < decided.size(); ++i) decided[i]->winTeamId = won[i] ? decided[i]->teamIdA : decided[i]->teamIdB;
        MersenneTwister random(NewSeed());
        // Winners of neighbouring games meet: games 0 and 1 feed game 0 of the next round, 2 and 3
        // feed game 1. After the final there is one game only, so the loop adds nothing.
        for (size_t i = 0; i + 1 < decided.size(); i += 2)
            bracket->matches.push_back(MatchOf(week, round + 1, int32_t(i / 2), decided[i]->winTeamId, decided[i + 1]->winTeamId, random));
        // Posted before Games is called below, which reads the bracket from here and would
        // otherwise find the round still open.
        later.GetAccounts().Post(GamesOf(week), All, ToJson(*bracket));
        for (const auto& match : decided)
            for (const String& team : {match->teamIdA, match->teamIdB}) SendPrize(later, *match, team);
        // If the next round's evening has passed as well, this starts it at once, so missed rounds
        // follow one another.
        Games(later, week);  // nobody may have looked in for days
    };
    // In two steps: the outer function decides the fights and touches no accounts, and the one it
    // returns enters the results with a caller of its own.
    caller.Later(name, [end, fights, content = caller.ContentFolder()](const std::stop_token& stop) {
        return [end, won = Fights::decide(fights, content, stop)](Caller& later) { end(later, won); };
    });
}

/// Those of that week. Has those fought whose evening has come.
Matches Games(const Caller& caller, int64_t week) {
    const String word = caller.GetAccounts().Posted(GamesOf(week)).ValueOf(All);
    Bracket bracket;
    if (!word.empty()) bracket = *FromJson<Bracket>(word);
    // The first question draws the bracket and posts it, so all later ones see the same. It must
    // not come while teams can still sign up, for whoever signs up afterwards wouldn't be in it;
    // the callers check the state or the week for that.
    if (bracket.matches.empty()) {
        MersenneTwister random(NewSeed());
        bracket.matches = FirstRound(caller, week, random);
        caller.GetAccounts().Post(GamesOf(week), All, ToJson(bracket));
    }
    // Once the first evening begins, one round has begun and round 0 is open: 0 < 1, so it is
    // fought. Afterwards round 1 is open, and 1 < 1 holds it back until the next evening.
    if (const int32_t round = RoundAt(bracket.matches); round < RoundsBegun(week, caller.Now()))
        Fight(caller, week, round, InRound(bracket.matches, round));
    return bracket.matches;
}

/// Weeks for which players have signed up, until their last game is decided: also after evenings on which no servers ran.
const char* const Unfinished = "unfinished tournaments";
void GoOn(const Caller& caller) {
    Accounts& accounts = caller.GetAccounts();
    const int64_t now = caller.Now();
    for (const auto& [name, word] : accounts.Posted(Unfinished)) {
        const int64_t week = std::atoll(name.c_str());
        // An empty word marks a week that is finished. The present week is left to the line after
        // the loop, which first checks that signing up is over.
        if (word.empty() || week == WeekOf(now)) continue;
        if (RoundAt(Games(caller, week)) == RoundCount()) accounts.Post(Unfinished, name, Empty);
    }
    if (StateAt(now) != TournamentState::Open) Games(caller, WeekOf(now));
}
const Duty evening([](Caller& caller) { GoOn(caller); });

// ---- what is asked ----

const Answers<EnterTournament> enter([](Caller& caller, const auto&, auto& answer) {
    const int64_t now = caller.Now(), week = WeekOf(now);
    const TournamentState state = StateAt(now);
    answer.tour = std::make_shared<TournamentSchema>();
    answer.tour->_id = Format("{0}", week);
    answer.tour->openTime = week;
    answer.tour->state = int32_t(state);
    // Null for a team that hasn't signed up.
    answer.myEntry = EntryOf(caller, caller.Team()._id, week);
    GoOn(caller);
    // While signing up is open there is no bracket to show, and after closing none is shown any
    // more.
    if (state == TournamentState::Open || state == TournamentState::Close) return;
    answer.matches = Games(caller, week);
    // The evening has begun but its round is still undecided. This replaces Ready, or Done on the
    // last evening.
    if (RoundAt(answer.matches) < RoundsBegun(week, now)) answer.tour->state = int32_t(TournamentState::Simulate);
    for (const auto& match : answer.matches)
        for (const String& id : {match->teamIdA, match->teamIdB}) {
            // A team that wins appears in several rounds, but its card is sent once.
            if (FindRecord(answer.teams, &TeamSchema::_id, id)) continue;
            const Rivals::Company* company = Rivals::Find(id);
            const Ptr<TeamSchema> team = company ? company->team : Neighbours::Find(caller, id);
            // A team that can't be found gets no card, though its games stay in the list.
            if (team) answer.teams.push_back(Neighbours::Card(*team));
        }
});

const Answers<RegisterTournamentEntry> signUp([](Caller& caller, const auto&, auto& answer) {
    if (StateAt(caller.Now()) != TournamentState::Open) throw Refusal("Event_NotRunning");
    const Ptr<SquadSchema> squad = caller.Team().GetSquad(SquadSchema::TournamentSquadIdx);
    if (!squad || SquadSchemaUtil::IsEmptySquad(*squad)) throw Refusal("Squad_NotPossible");
    const int64_t week = WeekOf(caller.Now());
    answer.myEntry = EntryOf(caller.Team(), *squad, week);
    // Written out as JSON, which fixes heroes and things as they are now: what the team changes
    // later doesn't reach its fights.
    caller.GetAccounts().Post(EntriesOf(week), caller.Team()._id, ToJson(*answer.myEntry));
    // Lets GoOn find this week again after it has passed. Any word that isn't empty would do.
    caller.GetAccounts().Post(Unfinished, Format("{0}", week), "open");
});

const Answers<GetTournamentMatchEntries> entries([](Caller& caller, const auto& sent, auto& answer) {
    const int64_t week = WeekOf(caller.Now());
    // Reads what is posted instead of calling Games, so this question neither draws a bracket nor
    // starts a round.
    const String word = caller.GetAccounts().Posted(GamesOf(week)).ValueOf(All);
    const Ptr<TournamentMatchSchema> match =
        word.empty() ? nullptr : FindRecord(FromJson<Bracket>(word)->matches, &TournamentMatchSchema::_id, sent.matchId);
    if (!match) throw Refusal("Event_NotRunning");
    // A side without an entry is left out, so the answer may hold fewer than two.
    for (const String& id : {match->teamIdA, match->teamIdB})
        if (const auto entry = EntryOf(caller, id, week)) answer.entries.push_back(entry);
});

}  // namespace
}  // namespace game

// Keys and addresses of the live server, and what it has to know of the accounts.

#include <algorithm>
#include <cstdlib>

#include "account/modes/ArenaDeals.h"
#include "account/modes/ArenaRule.h"
#include "account/modes/RaidDeals.h"
#include "account/modes/WorldBossRules.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/server/ActorInfo.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/Global.h"
#include "data/PvpRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/RecordJson.h"
#include "engine/text/Format.h"
#include "sandbox/Battles.h"
#include "sandbox/GreatBosses.h"
#include "sandbox/HireHelp.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "sandbox/SoloGames.h"
#include "sandbox/Victories.h"
#include "sandbox/answers/Dominion.h"
#include "sandbox/live/Places.h"
#include "server/requests/ArenaRequests.h"

namespace game {
namespace {

using Arena::Virtual::ActorInfo;

// Serves any answer that has ip, port and authKey, so the lobby and the guild place are told the
// same way. A new key is drawn each time it is asked.
template <class Answer>
void TellWay(Caller& caller, Answer& answer) {
    // This is the loopback address: the client looks for the live server on the machine it runs on
    // itself.
    answer.ip = "127.0.0.1";
    answer.port = caller.Live().Port();
    answer.authKey = caller.Live().NewKey(caller.Team()._id, caller.ReadsKorean());
}
/// The live thread has it before anything that the client says next.
void Choose(Caller& caller, Ptr<ActorInfo> hero, bool isHired) {
    // The task carries the team's id and the hero with it instead of the caller, so it doesn't
    // need the request to be still there when it runs.
    caller.Live().Post([&live = caller.Live(), teamId = caller.Team()._id, hero = std::move(hero), isHired] {
        // Each map has one entry for a team. A new choice replaces the former one in the same map,
        // while an own hero and a hired one stand side by side.
        ChosenHeroes& chosen = live.Part<ChosenHeroes>();
        (isHired ? chosen.hired : chosen.heroes)[teamId] = hero;
    });
}

const Answers<GameRequest::GetArenaAuthKey> getKey([](Caller& caller, const auto&, auto& answer) {
    answer.authKey = caller.Live().NewKey(caller.Team()._id, caller.ReadsKorean());
});
const Answers<GameRequest::GetLobbyServerInfo> getLobby([](Caller& caller, const auto&, auto& answer) { TellWay(caller, answer); });
const Answers<GameRequest::GetGuildServerInfo> getGuild([](Caller& caller, const auto&, auto& answer) { TellWay(caller, answer); });

const Answers<GameRequest::GetArenaToken> getToken([](Caller& caller, const auto&, auto& answer) {
    // A team without a token is no error: the answer goes out with its token left as it was.
    if (const auto token = caller.Live().desk.Token(caller.Team()._id)) answer.token = ToJson(*token);
});

const Answers<GameRequest::SetActorInfo> setHero([](Caller& caller, const auto& sent, auto&) {
    const Ptr<ActorSchema> hero = caller.Team().FindActor(sent.actorId);
    if (!hero) throw Refusal("Actor_Gone");
    Choose(caller, ActorInfo::Create(*hero, sent.equipPresetIdx), false);
});

/// One whom the game lends to everybody for the week.
const Answers<GameRequest::SetRotationActorInfo> setLentHero([](Caller& caller, const auto& sent, auto&) {
    const ArenaBalanceData& arena = ArenaRows();
    // Game type, race and the present time must all fit, since the lent heroes change with time.
    if (!arena.IsRotationHero(sent.gameType, sent.race, caller.Now())) throw Refusal("Actor_NotPossible");
    for (const auto& hero : arena.GetAllRotationHeroActorSchema(sent.gameType)) {
        if (hero->race != sent.race) continue;
        // He gets a new id, marked by LentId, and the caller's team, so the live server can treat
        // him as one of the team and still tell him from its own.
        hero->_id = ActorInfo::LentId(Global::CreateObjectId());
        hero->teamId = caller.Team()._id;
        const Ptr<ActorSchema> own = caller.Team().FindActorByRaceType(sent.race);
        // The costume is granted only if the team's own hero of that race wears it at this moment.
        // If 12 is asked for and the own hero wears 7, or there is no own hero, the lent one gets
        // 0.
        hero->costume = own && own->costume == sent.costume ? sent.costume : 0;
        return Choose(caller, ActorInfo::Create(hero), false);
    }
});

/// Another company's hero, or one more of one's own under a name made up for him: a mind leads him.
const Answers<GameRequest::SetUserBotActorInfo> hire([](Caller& caller, const auto& sent, auto&) {
    // A null lender means from here on that the hero is the caller's own.
    const Ptr<TeamSchema> lender = sent.isMyHero ? nullptr : Neighbours::Find(caller, sent.teamId);
    // An own hero must come under a made-up team id, and another's must belong to a team that can
    // be found and isn't the caller's.
    if (sent.isMyHero ? !Global::IsMyHeroBotTeamId(sent.teamId) : !lender || lender->_id == caller.Team()._id)
        throw Refusal("Actor_NotPossible");
    const Ptr<ActorSchema> hero = (lender ? *lender : caller.Team()).FindActor(sent.actorId);
    if (!hero) throw Refusal("Actor_Gone");
    const Ptr<ActorInfo> hired = ActorInfo::Create(*hero, sent.presetIdx);
    // For an own hero this is the made-up id, not the real team. HiredFor knows such heroes by it
    // and leaves them out of the bill.
    hired->schema->teamId = sent.teamId;
    hired->teamName = lender ? lender->name : caller.Team().name;
    hired->guildMark = -1;
    Choose(caller, hired, true);
});

const Answers<GameRequest::CreateArenaReviveTicket> createTicket([](Caller& caller, const auto& sent, auto& answer) {
    const ArenaBalanceData& arena = ArenaRows();
    if (sent.deathCount < 1) throw Refusal("Actor_NotPossible");
    // Deaths are counted from 1, so the revivals before this one are one fewer. With a limit of 2,
    // deaths 1 and 2 pass and death 3 is refused; a negative limit means none.
    const int32_t before = sent.deathCount - 1, most = arena.GetMaxReviveCount(sent.gameType);
    if (most >= 0 && before >= most) throw Refusal("Actor_NotPossible");
    const bool isSolo = sent.gameId == "solo";  // whose server is the client's own
    LiveDesk& desk = caller.Live().desk;
    // A request sent again for the same death ends here, before any price is named.
    if (!isSolo && desk.HasTicket(caller.Team()._id, sent.gameId, sent.deathCount)) return;  // paid, and not used yet
    if (!isSolo && !desk.SellsTicket(caller.Team()._id, sent.gameId, sent.deathCount)) throw Refusal("Arena_TooLate");
    // With one free revival, the first death has 0 before it and costs nothing; the second has 1
    // before it and is paid.
    answer.useCost = before >= arena.GetFreeReviveCount(sent.gameType);
    if (answer.useCost) Agree(caller, answer, ArenaDeals::Revive(sent.gameType));
    // Entered only after Agree, so that an exception there leaves no ticket behind. A solo game
    // keeps none at all.
    if (!isSolo) desk.AddTicket(caller.Team()._id, sent.gameId, sent.deathCount);
});

// ---- from the start to the end ----

/// A friend who plays here has lent him: his book says how often he was out. He rests between two games.
void BeHired(const Caller& caller, const HiredHero& hired) {
    if (!caller.Team().FindFriend(hired.teamId) || Neighbours::Find(hired.teamId)) return;
    // The note is kept under the hero's id and the hiring team, so he rests for this team alone
    // and may still be counted for another.
    const String lastTime = Format("{0} hired", hired.id);
    // Without a note the text is empty and atoll gives 0, so a first hire doesn't wait. The copy
    // into std::string is needed because a view need not end in a zero byte.
    const int64_t last = std::atoll(std::string(caller.GetAccounts().Posted(lastTime, caller.Team()._id).View()).c_str());
    if (caller.Now() < last + ArenaRows().userBotReuseDelay) return;
    bool isLent = false;
    // The lender's own record is changed, so the answer has to come out through isLent. The hero
    // is sought by race and must hold an office slot in the lender's raid; otherwise nothing is
    // counted.
    caller.Change(hired.teamId, [&](TeamSchema& lender) {
        const Ptr<ActorSchema> hero = lender.FindActorByRaceType(hired.race);
        isLent = hero && lender.raid && lender.raid->FindOfficeSlotByActorId(hero->_id.View());
        if (isLent) ++hero->hiredCnt;
    });
    if (!isLent) return;
    HireHelp::Count(caller, HireHelp::Hired, 1, hired.teamId);
    // Written only after a loan that counted, so a failed one starts no rest.
    caller.GetAccounts().Post(lastTime, caller.Team()._id, Format("{0}", caller.Now()));
}

/// Whom he pays for now, each once: of a room with others the live server knows who is there. He may have forgotten whom he has paid.
std::vector<HiredHero> HiredFor(const Caller& caller, const GameRequest::StartArenaBattle::RequestData& sent,
                                const Arena_GameToken* place) {
    // Stays empty for a solo game or without a token; then the checks against the room fall away
    // and the client's list is taken.
    const std::vector<HiredHero> there = place ? caller.Live().desk.HiredBy(caller.Team()._id, place->gameId) : std::vector<HiredHero>();
    std::vector<HiredHero> hired;
    for (const auto& named : sent.userBots) {
        if (!named || Global::IsMyHeroBotTeamId(named->teamId)) continue;
        // In a room, a hero whom the desk doesn't know is refused, and so is one named twice, in a
        // room or not.
        const auto known = std::ranges::find(there, named->_id, &HiredHero::id);
        if ((place && known == there.end()) || std::ranges::count(hired, named->_id, &HiredHero::id) > 0)
            throw Refusal("Arena_NotPossible");
        // In a room the desk's entry is used, so grade and awkLevel are not what the client sent.
        hired.push_back(place ? *known : HiredHero{named->_id, named->teamId, named->race, named->grade, named->awkLevel});
    }
    // Those not yet paid for must be named, those paid for may be left out. With A paid and B
    // unpaid, a list of B or of both passes, but A alone is refused.
    for (const HiredHero& hero : there)
        if (!hero.isPaid && std::ranges::count(hired, hero.id, &HiredHero::id) == 0) throw Refusal("Arena_NotPossible");
    return hired;
}

/// Also by whoever comes back into a battle that has begun while his line was down.
const Answers<GameRequest::StartArenaBattle> start([](Caller& caller, const auto& sent, auto& answer) {
    // No raid card is looked up yet, hence the two -1. The end of a solo game asks again with the
    // boss and seed of the card.
    const auto rule = ArenaRows().GetRule(sent.type, -1, -1);
    const auto place = sent.isSolo ? nullptr : caller.Live().desk.Token(caller.Team()._id);
    if (!rule || rule->levelName.empty() || (place && place->type != sent.type)) throw Refusal("Arena_NotPossible");
    // BeginGame tells a first start from a return, so whoever comes back isn't held to the demands
    // of a world boss again.
    const bool isFirstTime = !place || Battles::BeginGame(caller, place->gameId);
    if (isFirstTime && GameType::IsWorldBoss(sent.type)) GreatBosses::DemandWay(caller, sent.type, sent.isHelper);
    const std::vector<HiredHero> heroes = HiredFor(caller, sent, place.get());
    List<ArenaDeals::Hired> hired;
    for (const HiredHero& hero : heroes)
        hired.push_back({hero.teamId, hero.grade, hero.awkLevel, caller.Team().FindFriend(hero.teamId) != nullptr});
    Agree(caller, answer, ArenaDeals::Start(sent.type, sent.isHelper, hired));
    // SetPaid comes after this loop, because isPaid is what keeps a hero from being counted again
    // when the battle is rejoined.
    for (const HiredHero& hero : heroes)
        if (!hero.isPaid) BeHired(caller, hero);
    if (place) caller.Live().desk.SetPaid(place->gameId, heroes);
    // The order of the two conditions matters: the join is taken from the desk only when the
    // battle is a raid.
    if (GameType::IsRaid(sent.type) && caller.Live().desk.TakeJoin(caller.Team()._id)) RaidDeals::Join(*caller.Team().GetRaid());
    const float might = sent.isSolo ? SoloGames::MightOf(caller, *rule, heroes) : 0;
    // This note is what EndArenaBattle later relies on for a solo game: type, role, starting time,
    // race and might are read from here and not from the closing request.
    const LiveStart begun{place ? place->gameId : Empty, sent.type, sent.isSolo, sent.isHelper, caller.Now(), sent.mainActorRace, might};
    caller.GetAccounts().Post(LiveStart::Posted, caller.Team()._id, ToJson(begun));
});

/// Once.
Ptr<LiveStart> TakeStart(Caller& caller) {
    const String begun = caller.GetAccounts().Posted(LiveStart::Posted, caller.Team()._id);
    // Emptied before it is read, so a second report of the same battle finds no start.
    if (!begun.empty()) caller.GetAccounts().Post(LiveStart::Posted, caller.Team()._id, Empty);
    return begun.empty() ? nullptr : FromJson<LiveStart>(begun.View());
}

constexpr int64_t ShortestBattle = 5000;  // ms: so long a boss lies there before it counts

/// The most that a clear can be worth.
int32_t BestScore(const ArenaRule& rule) {
    // The time bonus is reckoned as if no time had passed. With a factor of 2, 180000 ms, a clear
    // score of 1000 and bonuses of 50, it is 360 + 1000 + 50 = 1410. Null entries add nothing.
    int32_t bonus = 0;
    for (const auto& one : rule.bonusScores) bonus += one ? one->score : 0;
    return exact::ToInt(rule.remainTimeBonusScoreFactor * float(rule.gameDuration) / 1000) + rule.clearScore + bonus;
}

/// A raid alone is fought for a card that the team holds.
Ptr<RaidCardSchema> CardOf(const TeamSchema& team, int32_t gameType) {
    // Null for other games and for a raid without a matching card; the caller then asks for the
    // rule with -1. The first card that fits wins.
    if (GameType::IsRaid(gameType) && team.raid)
        for (const auto& card : team.raid->cards)
            if (GameType::Make(GameCategoryType::Raid, card->type, card->degree) == gameType) return card;
    return nullptr;
}
/// Somebody else's raid was won with this team's help.
template <class Answer>
void CountHelp(TeamSchema& team, Answer& answer, int32_t race) {
    const Ptr<ActorSchema> hero = team.FindActorByRaceType(race);
    if (hero) ++hero->helpCnt;
    answer.helpRace = race;
    answer.helpCntOfRace = hero ? hero->helpCnt : 0;
    // Summed after the hero's own count went up, so this help is already in the total.
    for (const auto& own : team.actors) answer.helpCnt += own->helpCnt;
}

/// What the victory over a great boss changes in the rankings.
template <class Answer>
void CountBoss(Caller& caller, Answer& answer, int64_t damageDealt, int64_t damageTaken) {
    // The battle must be counted before the rankings are read, or the answer would be drawn from
    // rankings asked for too early.
    GreatBosses::Count(caller, {answer.gameType, answer.score, answer.isHelper, damageDealt, damageTaken});
    // A team without a row in a ranking leaves the fields as they were. The score pointer may be
    // null, as for the two damage rankings, whose scores are taken from this battle below.
    const auto tell = [&](WorldBossRankingType type, int32_t& rank, int32_t* score) {
        for (const auto& row : GreatBosses::Ranking(caller, GameType::GetSubType(answer.gameType), int32_t(type)))
            if (row->m == caller.Team()._id) {
                rank = row->cachedRank;
                if (score) *score = int32_t(std::min<int64_t>(row->s, INT32_MAX));
            }
    };
    tell(WorldBossRankingType::GuildScore, answer.myHuntRank, &answer.myHuntScore);
    tell(WorldBossRankingType::TotalDamageDealt, answer.myTotalDamageDealtRank, nullptr);
    tell(WorldBossRankingType::DamageTaken, answer.myDamageTakenRank, nullptr);
    answer.myTotalDamageDealtScore = int32_t(std::min<int64_t>(damageDealt, INT32_MAX));
    answer.myDamageTakenScore = int32_t(std::min<int64_t>(damageTaken, INT32_MAX));
}

/// Who has played with others is told and paid what the live server has seen; of a game played alone the client is believed, within
/// reason.
const Answers<GameRequest::EndArenaBattle> end([](Caller& caller, const auto& sent, auto& answer) {
    TeamSchema& team = caller.Team();
    // Both ways of ending a battle meet here. The answer's game type, source, result, role and
    // score must be set before it is called, because it reads them from there.
    const auto pay = [&](List<int32_t> races, double damageDealt, double damageTaken, int64_t begun) {
        if (answer.isHelper) answer.score = 0;  // it counts nowhere
        const ArenaDeals::Won won{answer.gameType, answer.sourceId, answer.isHelper, false, begun};
        if (answer.result != 1 || !ArenaDeals::Pays(won)) return;
        if (won.isHelper && !races.empty()) {
            CountHelp(team, answer, races[0]);
            HireHelp::Count(caller, HireHelp::Helped, 1);
        }
        Pay(caller, answer, {won, races, answer.score});
        // The clamp has to come before the cast, since a double too large for int64_t has no
        // defined conversion. A damage of 3e12 becomes 1000000000.
        constexpr double Most = 1e9;
        if (GameType::IsWorldBoss(won.gameType))
            CountBoss(caller, answer, int64_t(std::clamp(damageDealt, 0.0, Most)), int64_t(std::clamp(damageTaken, 0.0, Most)));
    };
    // A search for lost results leaves the note of a running battle in place.
    const Ptr<const LiveStart> start = sent.checkLostAndFound ? nullptr : TakeStart(caller);
    const bool isSolo = start && start->isSolo;
    const String played = start ? start->gameId : Empty;
    // A solo game has no result from the live server, so none is taken and the empty word leads on
    // to the lower half.
    const std::string word = isSolo ? std::string() : caller.GetAccounts().TakeResult(team._id, played, !sent.checkLostAndFound);
    if (const Ptr<const LiveResult> result = word.empty() ? nullptr : FromJson<LiveResult>(word)) {
        const Arena_GameEntryInfo* entry = ArenaExtensions::FindEntry(result->room.get(), team._id);
        answer.gameType = result->room->type;
        answer.sourceId = result->room->sourceId;
        answer.result = result->state;
        answer.score = result->score;
        answer.playTime = int32_t(result->playTime);
        // A team that isn't among the room's entries counts as no helper.
        answer.isHelper = entry && entry->isHelper;
        answer.actors = Empty;
        List<int32_t> races = Empty;
        double dealt = 0, taken = 0;
        for (const auto& hero : result->heroes) {
            dealt += double(hero->damageDealt);
            taken += double(hero->damageTaken);
            // A hero who isn't in the team's own list, such as a lent one, is told with a
            // proficiency of 0.
            const Ptr<ActorSchema> own = team.FindActor(hero->id);
            answer.actors.push_back(std::make_shared<GameRequest::EndArenaBattle::ActorData>(GameRequest::EndArenaBattle::ActorData{
                hero->id, hero->race, hero->kill, hero->death, hero->assist, own ? own->proficiency : 0}));
            races.push_back(hero->race);
        }
        EndAgainstOthers(caller, *result, answer);
        // EndGame decides whether this room is still to be paid. The answer is filled either way,
        // so a repeated report can still show the result.
        if (Battles::EndGame(caller, result->room->id)) pay(races, dealt, taken, result->room->startTime);
        return;
    }
    if (!isSolo) throw Refusal("Arena_NoResult");
    const Ptr<RaidCardSchema> card = CardOf(team, start->gameType);
    const auto rule = ArenaRows().GetRule(start->gameType, card ? card->bossType : -1, card ? card->randSeed : -1);
    const int64_t passed = caller.Now() - start->time;
    // With a start delay of 3000 and LeastSeconds of 12.5, it is 3000 + 5000 + 12500 = 20500 ms. A
    // victory told after 20000 ms by the server's clock is then taken as a defeat.
    const int64_t least = rule ? rule->startDelay + ShortestBattle + int64_t(1000 * SoloGames::LeastSeconds(*rule, start->might)) : 0;
    answer.gameType = start->gameType;
    answer.sourceId = card ? card->id : String(Empty);
    // A missing rule makes a defeat of it. A Battles::shortest of 0 or less switches the test of
    // time off.
    answer.result = sent.resultState == 1 && rule && (passed >= least || Battles::shortest <= 0);
    answer.isHelper = start->isHelper;
    // A true result implies that there is a rule, which is why it may be dereferenced here.
    answer.score = answer.result && sent.extraData ? std::clamp(sent.extraData->gameScore, 0, BestScore(*rule)) : 0;
    answer.playTime = int32_t(std::clamp<int64_t>(passed, 0, rule ? rule->gameDuration : 0));
    double dealt = 0, taken = 0;
    if (sent.extraData)
        for (const auto& hero : sent.extraData->actorRecords) {
            if (!hero) continue;
            dealt += hero->damageDealt;
            taken += hero->damageTaken;
        }
    // The ceiling grows with the time played, so playTime must have been clamped first. Without a
    // might the sum stays as the client told it.
    if (rule && start->might > 0) dealt = std::min(dealt, SoloGames::MostDamage(*rule, start->might, double(answer.playTime) / 1000));
    pay({start->race}, dealt, taken, start->time);
});

}  // namespace
}  // namespace game

// The war of the houses: what its screens ask, and attacks on a rival's forts.

#include "sandbox/HouseWar.h"

#include <algorithm>
#include <cmath>

#include "account/guild/GuildWarDeals.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/RecordLists.h"
#include "sandbox/Battles.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "sandbox/ScoreBoard.h"
#include "server/requests/GuildWarRequests.h"

namespace game {
namespace {

using namespace GameRequest;
using EntryState = GuildWarEntryStateSchema;

// Answers what a team asks about the guild war: the main, defence and offence screens, the
// beginning and end of an attack, and the reward for a fallen fort. The handlers each build a
// HouseWar from the caller and work on the day records and the company reached through it, and an
// impossible request ends in a thrown Refusal. Beginning and end of an attack are tied together by
// the battle seed alone: SeedOf derives it from the stored entry, and Finish finds the fort again
// by deriving it once more. The score is then counted into the record of the day on which the
// attack began.
void DemandOpen(const HouseWar& war) {
    if (war.hours.state != GuildWarHours::State::Open) throw Refusal("GuildWar_Preparing");
}

// ---- how it stands ----

const Answers<EnterGuildWarMainView> enter([](Caller& caller, const auto&, auto& answer) {
    const HouseWar war(caller);
    DemandOpen(war);
    HouseState& home = caller.Home();
    answer.entryState = war.forts.Of(caller.Team()._id).entry;
    answer.dailies = {std::make_shared<GuildWarDailySchema>(war.Today(home))};
    const auto ranking = war.Ranking();
    answer.totalRank = int32_t(ranking.size());
    // A house without a row in the ranking adds nothing, so ranks may hold fewer rows than there
    // are houses shown.
    const auto tellRank = [&](const String& guildId) {
        const auto row = FindRecord(ranking, &RankDataSchema::m, guildId);
        if (row) answer.ranks.push_back(std::make_shared<EnterGuildWarMainView::RankData>(guildId, int32_t(row->s), row->cachedRank));
    };
    tellRank(home.guild->_id);
    // The caller's own house has been added already, so it stays first in dailies and ranks and
    // the rival second. Without a rival the lists simply end there.
    if (const Ptr<HouseState> rival = war.RivalOf(home)) {
        answer.dailies.push_back(std::make_shared<GuildWarDailySchema>(war.Today(*rival)));
        answer.guilds.push_back(rival->Card());
        tellRank(rival->guild->_id);
    }
});

// Adds a team's card once, however many forts or records name it. An empty id, as an undefended
// fort has, and a team that can't be found are passed over without a refusal.
template <class Answer>
void ShowTeams(const Caller& caller, Answer& teams, const String& id) {
    if (id.empty() || FindRecord(teams, &TeamSchema::_id, id)) return;
    if (const Ptr<TeamSchema> team = Neighbours::Find(caller, id)) teams.push_back(Neighbours::Card(*team));
}

const Answers<EnterGuildWarDefenseView> enterDefense([](Caller& caller, const auto&, auto& answer) {
    const HouseWar war(caller);
    HouseState& home = caller.Home();
    const GuildWarDailySchema& today = war.Today(home);
    answer.guild = home.Card();
    answer.season = today.season;
    answer.day = today.day;
    answer.fortresses = today.defForts;
    // One step before the last reset still belongs to the day before. FindDay may come back with
    // nothing, and then yesterday's forts are left out.
    if (const auto yesterday = HouseWar::FindDay(home, GuildWarHours::At(war.hours.reset - 1)))
        answer.yesterdayFortresses = yesterday->defForts;
    for (const auto& fort : answer.fortresses) ShowTeams(caller, answer.teams, fort->teamId);
    const Ptr<HouseState> rival = war.RivalOf(home);
    if (!rival) return;
    answer.oppDaily = std::make_shared<GuildWarDailySchema>(war.Today(*rival));
    for (const auto& fort : answer.oppDaily->offForts)
        for (const auto& record : fort->records) ShowTeams(caller, answer.oppTeams, record->teamId);
});

const Answers<EnterGuildWarOffenseView> enterOffense([](Caller& caller, const auto& sent, auto& answer) {
    const HouseWar war(caller);
    DemandOpen(war);
    const GuildWarDailySchema& today = war.Today(caller.Home());
    // Being listed as one of today's opponents is checked first, so an existing house that isn't
    // being fought ends in the same refusal as one that is gone.
    const Ptr<HouseState> rival = today.opponents.Contains(sent.guildId) ? caller.Houses().Find(sent.guildId) : nullptr;
    if (!rival) throw Refusal("Guild_Changed");
    answer.daily = std::make_shared<GuildWarDailySchema>(today);
    answer.score = today.GetTotalOffenseScore(sent.guildId);
    answer.entryState = war.forts.Of(caller.Team()._id).entry;
    answer.guild = rival->Card();
    // The day's list holds the forts of its different opponents together, hence the filter.
    // Defenders and attackers go into one list of teams, where ShowTeams drops the repeats.
    for (const auto& fort : today.offForts) {
        if (fort->guildId != sent.guildId) continue;
        answer.fortresses.push_back(fort);
        ShowTeams(caller, answer.teams, fort->teamId);
        for (const auto& record : fort->records) ShowTeams(caller, answer.teams, record->teamId);
    }
});

// ---- an attack ----

/// Left in between, it begins again as it was.
int32_t SeedOf(const EntryState& entry, const String& guildId, int32_t type) {
    // Starts from the reset time in steps of 60'000 plus the fort type, then mixes in both ids
    // letter by letter. With a reset time of 120'000 and type 3 it starts at 5, and a letter 'a'
    // (97) makes that 5 * 31 + 97 = 252. Unsigned arithmetic may wrap here without harm.
    uint32_t seed = uint32_t(entry.resetTime / 60'000) + uint32_t(type);
    for (const char letter : entry.teamId.View()) seed = seed * 31 + uint8_t(letter);
    for (const char letter : guildId.View()) seed = seed * 31 + uint8_t(letter);
    // The shift drops the lowest bit so that the value fits a non-negative int32_t. Nothing but
    // the entry, house and type may flow into the result: Finish must get the same number again,
    // or a battle already begun can't be ended.
    return MersenneTwister(int32_t(seed >> 1)).Next(1, INT32_MAX);
}

// Throws instead of returning null, so callers may use the result unchecked.
Ptr<GuildWarOffenseFortressSchema> TargetOf(const GuildWarDailySchema& day, const String& guildId, int32_t type) {
    for (const auto& fort : day.offForts)
        if (fort->guildId == guildId && fort->type == type) return fort;
    throw Refusal("Guild_Changed");
}

const Answers<StartGuildWarOffense> start([](Caller& caller, const auto& sent, auto& answer) {
    const HouseWar war(caller);
    DemandOpen(war);
    const GuildWarDailySchema& today = war.Today(caller.Home());
    const Ptr<GuildWarOffenseFortressSchema> target = TargetOf(today, sent.guildId, sent.type);
    WarCompany own = war.forts.Of(caller.Team()._id);
    EntryState& entry = *own.entry;
    // A fallen fort, one already tried and a used-up number of battles are all refused here,
    // before a battle is begun or counted.
    if (target->hp <= 0 || entry.IsTried(sent.guildId.View(), sent.type) ||
        !entry.HasRemainedBattleCount(today.season, sent.guildId.View(), sent.type))
        throw Refusal("Guild_Changed");

    answer.battleSeed = Battles::Begin(caller, Battles::Fort, sent.type, SeedOf(entry, sent.guildId, sent.type));
    // A fort still listed as in combat was entered before and left. Going back in gets the same
    // seed and raises no count: battleCnt stays at 1 after the second start.
    if (!entry.IsInCombat(sent.guildId.View(), sent.type)) {
        GuildWarEntryStateGuildSchema& against = WarForts::Against(entry, sent.guildId);
        ++against.battleCnt;
        against.fortressesInCombat.push_back(sent.type);
        war.forts.Save(own);
    }
    for (const auto& unit : own.tomorrow->units)  // whom he has hired himself
        if (const auto* row = GuildWarRows().FindUnit(unit->type);
            row && row->category == int32_t(GuildFortressUnitCategoryType::Mercenary))
            answer.units.push_back(unit);
    // An empty team id means that nobody holds the fort, so the answer carries no defending
    // company.
    if (target->teamId.empty()) return;
    answer.fortress = war.forts.Of(target->teamId).today;
    war.forts.Tell(*answer.fortress, answer);
});

/// The fort for which that attack was begun, today or yesterday; it counts as tried from now on.
struct Begun {
    String guildId = Empty;
    int32_t type = 0;
    bool isToday = true;
};
// Derives the seed of each fort still in combat until one equals the seed sent, then moves that
// fort from in combat to tried. The caller has to save the company afterwards.
Begun Finish(WarCompany& own, int32_t seed) {
    // Today's entry is searched before yesterday's, which is needed because a battle may begin
    // before the reset and end after it. A missing entry counts as an empty list.
    for (const auto& entry : {own.entry, own.yesterday})
        for (const auto& against : entry ? entry->guilds : List<Ptr<GuildWarEntryStateGuildSchema>>(Empty))
            for (const int32_t type : against->fortressesInCombat)
                if (SeedOf(*entry, against->guildId, type) == seed) {
                    // This changes the very list being walked, which is only possible because type
                    // is a copy and the function returns before the loop goes on.
                    std::erase(against->fortressesInCombat, type);
                    against->fortressesTried.push_back(type);
                    return {against->guildId, type, entry == own.entry};
                }
    throw Refusal("Mission_NoBattle");
}

const Answers<EndGuildWarOffense> end([](Caller& caller, const auto& sent, auto& answer) {
    const HouseWar war(caller);
    WarCompany own = war.forts.Of(caller.Team()._id);
    Battles::Fought(caller, sent.battleSeed, !sent.areaClearTimes.empty() || sent.killNumInCurArea > 0);
    const Begun begun = Finish(own, sent.battleSeed);
    // The score belongs to the day on which the attack began, so a late end is judged by that
    // day's season and record.
    const GuildWarHours day = begun.isToday ? war.hours : GuildWarHours::At(war.hours.reset - 1);
    HouseState& home = caller.Home();
    const Ptr<GuildWarDailySchema> daily = HouseWar::FindDay(home, day);
    if (!daily) throw Refusal("Mission_NoBattle");
    const Ptr<GuildWarOffenseFortressSchema> target = TargetOf(*daily, begun.guildId, begun.type);
    const GuildFortressData* row = day.season ? day.season->FindFortress(begun.type) : nullptr;
    // No more areas may be cleared than the fort has scores for, and no more enemies killed than
    // there were: with three area scores a fourth time is refused, as are 5 kills among 4 enemies.
    // An empty list of times passes.
    const bool isPossible = row && sent.areaClearTimes.size() <= row->areaClearScores.size() && sent.killNumInCurArea >= 0 &&
                            sent.killNumInCurArea <= sent.enemyNumInCurArea &&
                            std::ranges::all_of(sent.areaClearTimes, [](float time) { return std::isfinite(time) && time >= 0; });
    if (!isPossible) throw Refusal("BadRequest");

    // Without a defender there is nothing to measure, so a fixed score takes the place of the one
    // worked out from times and kills.
    answer.score = target->teamId.empty() ? GuildWarRows().emptyFortressAttackScore
                                          : GuildWarRows().CalcScore(daily->season, begun.type, sent.areaClearTimes, sent.enemyNumInCurArea,
                                                                     sent.killNumInCurArea);
    war.Count(*daily, *target, caller.Team()._id, answer.score, caller.Now());
    if (!begun.isToday) {
        if (day.season == war.hours.season) HouseWar::Earn(home, caller.Team()._id, answer.score);  // the next one begins at nothing
        // Owes looks at the same fort that Count was just given, so this test has to stay behind
        // it.
        if (HouseWar::Owes(*target, caller.Team()._id))  // at midnight, when the others' shares went out, it still stood
            for (const auto& member : home.guild->members) war.PayWhatIsOwed(home, day, member->teamId);
    }
    war.forts.Save(own);
    if (const Ptr<TeamSchema> defender = target->teamId.empty() ? nullptr : Neighbours::Find(caller, target->teamId))
        answer.teamName = defender->name;
    // Asked only after the score has been counted. A house without a row is told 0.
    const auto place = FindRecord(war.Ranking(), &RankDataSchema::m, home.guild->_id);
    answer.guildRank = place ? place->cachedRank : 0;
    // Drawn from the battle's own seed, unlike the occupation rewards below, which take a new one.
    answer.rewards = GuildWarRows().MakeOffenseRewards(sent.battleSeed);
    Agree(caller, answer, GuildWarDeals::EndAttack());
});

// ---- what a fallen fort still owes ----

const Answers<GetGuildWarOccupyReward> takeOccupied([](Caller& caller, const auto& sent, auto& answer) {
    const HouseWar war(caller);
    const String& own = caller.Team()._id;
    answer.rewards = Empty;
    for (const auto& fort : war.Today(caller.Home()).offForts) {
        // Types that don't fit are skipped, not refused. If 1 and 2 are asked for and only 2 is
        // owed, 2 is paid and told as applied.
        if (fort->guildId != sent.targetGuildId || !sent.targetTypes.Contains(fort->type) || !HouseWar::Owes(*fort, own)) continue;
        const auto [place, total] = HouseWar::PlaceAt(*fort, own);
        const GameResources rewards = GuildWarRows().MakeOccupyRewards(NewSeed(), fort->type, place, total);
        answer.rewards.insert(answer.rewards.end(), rewards.begin(), rewards.end());
        answer.appliedTargetTypes.push_back(fort->type);
        // The loop variable is a const pointer to a record that isn't const, so this marks the
        // caller as rewarded in the day's own record.
        fort->rewarded.push_back(own);
    }
    // Refuses only if not a single fort could be paid.
    if (answer.appliedTargetTypes.empty()) throw Refusal("Guild_Changed");
    Agree(caller, answer, GuildWarDeals::TakeOccupied());
});

}  // namespace
}  // namespace game

/*
 * Runs the war without a clock of its own: making a HouseWar ends the days that have passed since
 * the last one begun, begins the next, and lets the companies without a player attack up to the
 * present hour. Begin sets up forts and rivals, Fight draws attacks from a seed, Count enters each
 * hit on both sides, and End turns a day's records into season scores and letters. A fort stands
 * in two records, as the attacker's target and as its owner's defence. Today's points stay in the
 * attack records until End adds them to the season's.
 */
#include "sandbox/HouseWar.h"

#include <algorithm>
#include <vector>

#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "engine/base/Sort.h"
#include "engine/text/Format.h"
#include "sandbox/HouseDoors.h"
#include "sandbox/Letters.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Sandbox.h"
#include "sandbox/ScoreBoard.h"

namespace game {
namespace {

constexpr int64_t Day = PlanSchemaUtil::OneDay;
// The day begun last is posted under this name. Under another name nothing would be found, and the
// next start would count as the very first.
constexpr const char* Kept = "house war days";
// These titles also decide which letters are joined into one, so a letter already written under
// another title would stay apart.
constexpr const char *OfForts = "$GuildWarOccupyReward", *OfMembers = "$GuildWarMemberReward", *OfHouses = "$GuildWarGuildReward";

/// The same for the same words on every machine.
int32_t Luck(const String& who, int64_t day, int32_t time) {
    // Unsigned numbers may wrap here, and the last shift makes the result fit a non-negative
    // int32_t. Fight works the attacks out anew for every stretch of the day, so a change of this
    // formula in mid-day could repeat or drop some.
    uint32_t luck = uint32_t(day / Day) * 131 + uint32_t(time);
    for (const char letter : who.View()) luck = luck * 31 + uint8_t(letter);
    return int32_t(luck >> 1);
}

bool HasPlayers(const HouseState& house) {
    return std::ranges::any_of(house.guild->members, [](const auto& member) { return !Neighbours::Find(member->teamId); });
}

/// Everybody meets everybody in turn: the first stays, the others move on by one each day.
void Turn(List<Ptr<HouseState>>& houses, int64_t day) {
    // Sorting by id gives the same start whatever order the houses come in. With four houses and
    // day number 5, 5 % 3 = 2 turns A B C D into A D B C, and neighbours in the list are then
    // paired. A single house must not get to the rotation, which would divide by zero.
    std::ranges::sort(houses, {}, [](const auto& house) { return house->guild->_id.View(); });
    if (houses.size() > 2)
        std::ranges::rotate(houses.begin() + 1, houses.begin() + 1 + day / Day % int64_t(houses.size() - 1), houses.end());
}

// One direction only: `one` gets the other as rival and its forts as targets. The targets are
// copies of the other's defences, so Begin must have set up the forts of all houses before the
// first call.
void Meet(HouseState& one, HouseState& other, const GuildWarHours& day) {
    GuildWarDailySchema& own = HouseWar::DayOf(one, day);
    own.opponents.push_back(other.guild->_id);
    for (const auto& fort : HouseWar::DayOf(other, day).defForts) {
        const auto target = std::make_shared<GuildWarOffenseFortressSchema>();
        target->type = fort->type;
        target->hp = fort->hp;
        target->teamId = fort->teamId;
        target->guildId = other.guild->_id;
        own.offForts.push_back(target);
    }
}

// Needs a day with a season. The doubled braces are Format's way to write a plain one, so the
// message is a small JSON object. Letters about forts carry 0 for both rank and total.
Ptr<MailSchema> Letter(const char* title, const GuildWarHours& day, int32_t rank, int32_t total, const List<Ptr<RewardGenData>>& rewards) {
    const auto letter = std::make_shared<MailSchema>();
    letter->_id = Global::CreateObjectId();
    letter->title = title;
    letter->msg = Format(R"({{"season":{0},"day":{1},"rank":{2},"totalRank":{3}}})", day.season->season, day.day, rank, total);
    letter->rewardGens = rewards;
    return letter;
}
// Writes the receiver into the letter itself, so every team needs a letter of its own; one object
// sent to two teams would name the second in both boxes.
void Send(TeamSchema& team, const Ptr<MailSchema>& letter) {
    constexpr int64_t Minute = 60'000;  // as exactly as it is known when somebody was last here
    letter->teamId = team._id;
    team.mails.push_back(letter);
    JoinLetters(team.mails, letter->title, team.lastActiveTime + Minute);
}

}  // namespace

HouseWar::HouseWar(Caller& c) : hours(GuildWarHours::At(c.Now())), forts(c), caller(c) {
    // Gives 0 when nothing has been posted yet, which stands for the very first start.
    const int64_t begun = std::atoll(caller.GetAccounts().Posted(Kept).ValueOf("begun").c_str());
    if (begun < hours.reset) {
        constexpr int64_t Longest = 60 * Day;  // nobody asks who stood where before
        const GuildWarHours today = hours;
        // The first start goes back to day 1 of a running season: on day 3 it begins two days ago.
        // Otherwise it takes up the day begun last, but goes back 60 days at most.
        int64_t day = std::max(begun, hours.reset - (begun == 0 && today.season ? (today.day - 1) * Day : Longest));
        // A day taken from `begun` was set up by an earlier run and may hold attacks, so beginning
        // it again would wipe them out. Any other starting day has not been begun yet.
        if (begun == 0 || day != begun) Begin(GuildWarHours::At(day));
        for (; day < hours.reset; day += Day) {
            // With `begun` two days back this ends that day, begins and ends yesterday, and begins
            // today. On the first start the days are counted, but nobody gets letters about them.
            End(GuildWarHours::At(day), begun != 0);
            Begin(GuildWarHours::At(day + Day));
        }
        caller.GetAccounts().Post(Kept, "begun", Format("{0}", hours.reset));
    }
    if (!hours.season) return;
    // Brings the present day up to now; `seen` keeps attacks of an earlier call from being counted
    // again.
    for (const Ptr<HouseState>& house : caller.Houses().All()) Fight(*house, hours, caller.Now());
}

Ptr<GuildWarDailySchema> HouseWar::FindDay(const HouseState& house, const GuildWarHours& day) {
    // Days outside a season are filed under season 0, here and in DayOf alike.
    for (const auto& known : house.war.days)
        if (known->season == (day.season ? day.season->season : 0) && known->day == day.day) return known;
    return nullptr;
}
GuildWarDailySchema& HouseWar::DayOf(HouseState& house, const GuildWarHours& day) {
    if (const Ptr<GuildWarDailySchema> known = FindDay(house, day)) return *known;
    const auto fresh = std::make_shared<GuildWarDailySchema>();
    fresh->guildId = house.guild->_id;
    fresh->season = day.season ? day.season->season : 0;
    fresh->day = day.day;
    house.war.days.push_back(fresh);
    // The fresh day stands last, so the oldest goes. A reference from an earlier call may dangle
    // once two more days have been added, so don't keep it over a change of day.
    if (house.war.days.size() > 2) house.war.days.erase(house.war.days.begin());
    return *fresh;
}
Ptr<HouseState> HouseWar::RivalOf(HouseState& house) const {
    const String* rival = Today(house).opponents.At(0);
    return rival ? caller.Houses().Find(*rival) : nullptr;
}

// Goes through the members and not through the keyholder's list, so a chosen company that has
// since moved out drops off by itself. With three forts and strengths of 900, 1200, 700 and 1000,
// the guards are those with 1200, 1000 and 900, in this order.
List<String> HouseWar::GuardsOf(const HouseState& house) const {
    const GuildWarHours tomorrow = GuildWarHours::At(hours.NextReset());
    const size_t most = tomorrow.season ? tomorrow.season->fortresses.size() : 0;
    const bool isPlayed = !Neighbours::Find(house.guild->masterId);  // else the keyholder takes the strongest
    std::vector<std::pair<int32_t, String>> able;
    for (const auto& member : house.guild->members) {
        const WarCompany company = forts.Of(member->teamId);
        const bool isChosen = !isPlayed || house.war.guards.Contains(member->teamId);
        if (isChosen && !company.entry->refuseAssign && GuildWarRows().IsAssignable(company.tomorrow.get()))
            able.emplace_back(company.tomorrow->bp, member->teamId);
    }
    Sort(able, [](const auto& a, const auto& b) { return a.first > b.first; });
    List<String> guards = Empty;
    for (size_t i = 0; i < std::min(able.size(), most); ++i) guards.push_back(able[i].second);
    return guards;
}

// ---- a day begins ----

void HouseWar::Begin(const GuildWarHours& day) const {
    if (!day.season) return;
    // Before anything of the new season is entered, since the places are worked out from the
    // scores that still stand there.
    if (day.day == 1) EndSeason();
    List<Ptr<HouseState>> played = Empty, others = Empty;
    for (const Ptr<HouseState>& house : caller.Houses().All()) {
        const List<String> guards = day.day == 1 ? List<String>(Empty) : GuardsOf(*house);  // the first day is for building
        GuildWarDailySchema& today = DayOf(*house, day);
        today.opponents = Empty;
        today.offForts = Empty;
        today.defForts = Empty;
        // Attacks of this day are counted from its reset on; Fight moves the mark forward.
        house->war.seen = day.reset;
        for (size_t i = 0; i < day.season->fortresses.size(); ++i) {
            const GuildFortressData& row = *day.season->fortresses[i];
            const auto fort = std::make_shared<GuildWarDefenseFortressSchema>();
            fort->type = row.type;
            // Forts beyond the last guard get an empty team, and with it the smaller set of rules:
            // their own hp here and a fixed score in Fight.
            fort->teamId = guards.ValueAt(int64_t(i), Empty);
            fort->hp = fort->teamId.empty() ? GuildWarRows().emptyFortressHp : row.hp;
            today.defForts.push_back(fort);
        }
        // A house with too few guards still has its forts, but it joins neither list and so has no
        // rival and no targets today.
        if (int32_t(guards.size()) >= GuildWarRows().reqFortressCountForDefense) (HasPlayers(*house) ? played : others).push_back(house);
    }
    Turn(played, day.reset);
    Turn(others, day.reset);
    // Turn leaves the first of the others in its place, and it would be the leftover player's
    // rival day after day. With three houses of players and O1 O2 O3 behind them, O2 moves up to
    // the third player instead.
    if (played.size() % 2 && !others.empty())
        std::ranges::rotate(others, others.begin() + 1);        // whoever is left over meets another each day
    played.insert(played.end(), others.begin(), others.end());  // players meet players
    for (size_t i = 0; i + 1 < played.size(); i += 2) {
        Meet(*played[i], *played[i + 1], day);
        Meet(*played[i + 1], *played[i], day);
    }
    // This is one-sided. Of five houses the fifth attacks the first, while the first keeps the
    // second as its only rival; its forts are then attacked from two sides.
    if (played.size() % 2 == 1 && played.size() > 1) Meet(*played.back(), *played.front(), day);  // nobody is left over
}

// ---- what happens there ----

void HouseWar::Count(const GuildWarDailySchema& day, GuildWarOffenseFortressSchema& fortress, const String& teamId, int32_t score,
                     int64_t time) const {
    // The record keeps the full score even if the fort had less left: 60 points against 40 hp
    // leave 0 hp and still count as 60.
    fortress.records.push_back(std::make_shared<GuildWarOffenseRecordSchema>(GuildWarOffenseRecordSchema{teamId, time, score}));
    fortress.hp = std::max(0, fortress.hp - score);
    const Ptr<HouseState> rival = caller.Houses().Find(fortress.guildId);
    for (const auto& theirs : rival ? rival->war.days : List<Ptr<GuildWarDailySchema>>(Empty)) {
        const auto hit = FindRecord(theirs->defForts, &GuildWarDefenseFortressSchema::type, fortress.type);
        if (theirs->season != day.season || theirs->day != day.day || !hit) continue;
        // Two houses may attack the same fort, each on its own copy, so the owner sees the lower
        // rest: with 100 hp, a hit of 30 by one and of 50 by the other leave 50 here.
        hit->hp = std::min(hit->hp, fortress.hp);
        ++hit->defCount;
        hit->totalDef += float(GuildWarRows().CalcDefRate(day.season, fortress.type, score));
    }
}
// Keeps one row for each team and sums into it. The row is changed in place, so a list passed here
// must not share its rows with one that has to stay as it is.
static void Add(List<Ptr<RankDataSchema>>& scores, const String& teamId, int64_t score) {
    Ptr<RankDataSchema> row = FindRecord(scores, &RankDataSchema::m, teamId);
    if (!row) scores.push_back(row = ScoreBoard::Row(teamId, 0));
    row->s += score;
}
// For days that are over. ScoresOf adds today's records by itself, so entering them here too would
// count them twice.
void HouseWar::Earn(HouseState& house, const String& teamId, int64_t score) { Add(house.war.scores, teamId, score); }

// Needs a day with a season. It can be called as often as one likes: each call works out the whole
// day's attacks and enters those between `seen` and `until`.
void HouseWar::Fight(HouseState& house, const GuildWarHours& day, int64_t until) const {
    constexpr int64_t Evening = 20 * PlanSchemaUtil::OneHour;  // then they have supper
    GuildWarDailySchema& today = DayOf(house, day);
    struct Attack {
        int64_t time;
        String teamId;
        int32_t luck;
    };
    std::vector<Attack> attacks;
    for (const auto& member : house.guild->members)
        for (int32_t i = 0; i < day.season->maxBattleCount && Neighbours::Find(member->teamId); ++i) {
            const int32_t luck = Luck(member->teamId, day.reset, i);
            const int64_t time = day.reset + MersenneTwister(luck).Next(int32_t(Evening));
            // Open at the start and closed at the end, so that stretches following each other
            // neither overlap nor leave a gap: with `until` at 12:00 an attack at 12:00 counts now
            // and not the next time.
            if (time > house.war.seen && time <= until && time > member->timestamp) attacks.push_back({time, member->teamId, luck});
        }
    house.war.seen = std::max(house.war.seen, until);
    // They were gathered member by member, but which fort is hit depends on who came before. Luck
    // settles equal times, so the order doesn't hang on the list of members.
    std::ranges::sort(attacks, {}, [](const Attack& attack) { return std::pair(attack.time, attack.luck); });
    for (const Attack& attack : attacks) {
        GuildWarOffenseFortressSchema* target = nullptr;  // all on one, until it has fallen
        for (const auto& fort : today.offForts)
            if (!target && fort->hp > 0) target = fort.get();
        // All targets have fallen, or there was no rival. The remaining attacks are lost, as
        // `seen` has already moved past them.
        if (!target) return;
        // The seed gives the number of rooms first, then a value for each, then the last argument
        // of CalcScore. Drawing in another order would give other scores from the same seed.
        MersenneTwister random(attack.luck);
        List<float> rooms = Empty;
        for (int32_t room = random.Next(1, 4); room > 0; --room) rooms.push_back(float(random.Next(15, 55)));
        const int32_t score = target->teamId.empty() ? GuildWarRows().emptyFortressAttackScore
                                                     : GuildWarRows().CalcScore(today.season, target->type, rooms, 3, random.Next(0, 2));
        Count(today, *target, attack.teamId, score, attack.time);
    }
}

// ---- what a fallen fort brings ----

bool HouseWar::OwesSomething() const {
    // Home is asked for only when the team has a house. The list is a copy that lives as long as
    // the reference, and it hides the member `forts`.
    const auto& forts = caller.Team().guild ? Today(caller.Home()).offForts : List<Ptr<GuildWarOffenseFortressSchema>>(Empty);
    return std::ranges::any_of(forts, [this](const auto& fort) { return Owes(*fort, caller.Team()._id); });
}
std::pair<int32_t, int32_t> HouseWar::PlaceAt(const GuildWarOffenseFortressSchema& fort, const String& teamId) {
    List<Ptr<RankDataSchema>> rows = Empty;
    // Several attacks of one company count together: 50 and 40 by A against 80 by B make 90 to 80,
    // so A is first of 2.
    for (const auto& record : fort.records) Add(rows, record->teamId, record->score);
    const auto own = FindRecord(ScoreBoard::Place(rows), &RankDataSchema::m, teamId);
    return own ? std::pair(own->cachedRank, int32_t(rows.size())) : std::pair(0, 0);
}
void HouseWar::PayWhatIsOwed(HouseState& house, const GuildWarHours& day, const String& teamId) const {
    List<Ptr<RewardGenData>> rewards = Empty;
    for (const auto& fort : DayOf(house, day).offForts) {
        if (Neighbours::Find(teamId) || !Owes(*fort, teamId)) continue;
        const auto [place, total] = PlaceAt(*fort, teamId);
        for (const auto& reward : GuildWarRows().GetOccupyRewardGens(fort->type, place, total)) rewards.push_back(reward);
        // Marked in the fort itself, so a second call, or a share fetched before, brings nothing
        // more. All forts of the day go into one letter.
        fort->rewarded.push_back(teamId);
    }
    if (!rewards.empty()) ChangeTeam(caller, teamId, [&](TeamSchema& team) { Send(team, Letter(OfForts, day, 0, 0, rewards)); });
}

// ---- a day is over ----

List<Ptr<RankDataSchema>> HouseWar::ScoresOf(const HouseState& house) const {
    List<Ptr<RankDataSchema>> scores = Empty;
    // Summed into fresh rows, so that today's points don't slip into the stored season scores.
    for (const auto& row : house.war.scores) Add(scores, row->m, row->s);
    const Ptr<GuildWarDailySchema> today = FindDay(house, hours);  // null while the days before it are still being ended
    for (const auto& fort : today ? today->offForts : List<Ptr<GuildWarOffenseFortressSchema>>(Empty))
        for (const auto& record : fort->records) Add(scores, record->teamId, record->score);
    return scores;
}
List<Ptr<RankDataSchema>> HouseWar::Ranking() const {
    List<Ptr<RankDataSchema>> rows = Empty;
    for (const Ptr<HouseState>& house : caller.Houses().All()) {
        int64_t score = 0;
        for (const auto& row : ScoresOf(*house)) score += row->s;
        if (score > 0) rows.push_back(ScoreBoard::Row(house->guild->_id, score));
    }
    return ScoreBoard::Place(std::move(rows));
}

// The steps build on each other: the remaining attacks are made first, then all records go into
// the season scores, and then the ranking can compare the houses with this day included.
void HouseWar::End(const GuildWarHours& day, bool tells) const {
    if (!day.season) return;
    const auto houses = caller.Houses().All();
    for (const Ptr<HouseState>& house : houses) Fight(*house, day, day.NextReset() - 1);
    for (const Ptr<HouseState>& house : houses)
        for (const auto& fort : DayOf(*house, day).offForts)
            for (const auto& record : fort->records) Earn(*house, record->teamId, record->score);
    if (!tells) return;
    for (const Ptr<HouseState>& house : houses)
        for (const auto& member : house->guild->members) PayWhatIsOwed(*house, day, member->teamId);
    const List<Ptr<RankDataSchema>> ranking = Ranking();
    const auto total = int32_t(ranking.size());
    for (const auto& row : ranking) {
        const Ptr<HouseState> house = caller.Houses().Find(row->m);
        if (!HasPlayers(*house)) continue;
        // Houses without a score have no row in the ranking and get no letter, and neither do
        // those in which nobody is a player.
        const auto shared = Letter(OfHouses, day, row->cachedRank, total, GuildWarRows().GetGuildRankRewards(row->cachedRank, total));
        shared->guildId = row->m;
        // What is lent to the caller's team is written back over the house's own list by
        // Houses::TakeBack, so a letter put straight into `house->mails` would be lost.
        const bool isOwn = caller.Team().guild && caller.Team().guildId == row->m;  // lent to the caller while he asks
        List<Ptr<MailSchema>>& box = isOwn ? caller.Team().guildMails : house->mails;
        box.push_back(shared);
        game::JoinLetters(box, OfHouses, 0);  // many read it, each at another time: it grows all the same
        for (const auto& member : house->guild->members)
            ChangeTeam(caller, member->teamId, [&](TeamSchema& team) {
                Send(team, Letter(OfMembers, day, row->cachedRank, total, GuildWarRows().GetRankRewards(row->cachedRank, total)));
            });
    }
}
void HouseWar::JoinLetters(TeamSchema& team) {
    // The letters for whole houses are missing here because End joins them as it posts them.
    // Without `game::` the call would look for this very method.
    for (const char* title : {OfForts, OfMembers}) game::JoinLetters(team.mails, title, 0);
}
void HouseWar::EndSeason() const {
    // Ranking leaves out houses without a score, so all places are cleared first, or such a house
    // would keep an older one. The scores go last, since Ranking reads them.
    for (const auto& house : caller.Houses().All()) house->war.lastSeasonRank = 0;
    for (const auto& row : Ranking()) caller.Houses().Find(row->m)->war.lastSeasonRank = row->cachedRank;
    for (const auto& house : caller.Houses().All()) house->war.scores = Empty;
}

}  // namespace game

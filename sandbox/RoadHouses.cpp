/*
 * Sets up the houses from a fixed table and lets the companies in them act when a caller looks in.
 * Make turns each row into a guild with members, keys and a square. Nothing runs by itself: Live
 * first answers an application, then passes on neglected keys, then lets one day happen in the
 * caller's house, while Invite picks a house for a company without one. Neighbours::Find on an id
 * alone is the test used throughout for a company that nobody plays.
 */
#include "sandbox/RoadHouses.h"

#include <algorithm>
#include <cstdlib>
#include <string>

#include "account/guild/GuildApi.h"
#include "account/progress/AchievementProgressUpdater.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "engine/record/Copy.h"
#include "engine/text/Format.h"
#include "sandbox/Calendar.h"
#include "sandbox/GuildGrowth.h"
#include "sandbox/HouseDoors.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Strangers.h"

namespace game {
namespace {

using enum GuildOpenType;

constexpr int32_t HouseKind = 0x40053;
constexpr int64_t FoundedOn = 1'700'000'000'000;

struct House {
    const char* name;
    const char* notice;
    GuildOpenType door;
    int32_t level, people, mark, square, asksLevel;
    List<Ptr<GuildSquarePlaceSchema>> ornaments;
};
Ptr<GuildSquarePlaceSchema> At(int32_t place, int32_t ornament, int32_t turn = 180) {
    return std::make_shared<GuildSquarePlaceSchema>(GuildSquarePlaceSchema{place, ornament, turn});
}
// The order counts: a house's id comes from its place here, and its people from how many live in
// the houses before it, so a new row is least trouble at the end. Names and notices stand word for
// word in the table of RoadNames.cpp, too, where their Korean is looked up.
const std::vector<House>& Road() {
    static const std::vector<House> road{
        {"Third Floor", "Mind the fourth step.", Closed, 11, 9, 9, 303, 1, {At(1, 3001), At(3, 2002), At(7, 1001), At(8, 1004)}},
        {"Wet Paint", "Don't lean on anything.", Open, 2, 5, 1, 101, 1, {At(4, 1001)}},
        {"Two Kettles", "Always one too many for tea. Bring your own cup.", HalfOpen, 8, 7, 2, 301, 1, {At(1, 3002), At(4, 1002)}},
        {"Odd Socks", "Found: one left boot.", Open, 4, 6, 3, 201, 1, {At(2, 2001), At(5, 1003)}},
        {"The Long Lunch", "Back soon.", Open, 6, 8, 4, 202, 5, {At(1, 3003), At(2, 2003)}},
        {"Nine Umbrellas", "Knock twice.", HalfOpen, 3, 4, 5, 101, 1, {At(6, 1005)}},
        {"Soft Landing", "The roof is being mended. Look up.", Open, 1, 4, 6, 101, 1, {}},
        {"Last Match", "Who had the last match?", HalfOpen, 10, 7, 12, 402, 12, {At(1, 3004), At(2, 2004), At(5, 1006)}},
        {"The Warm Side", "Soup at six. Bring spoons.", Open, 9, 8, 14, 501, 10, {At(1, 3005), At(3, 2005), At(6, 1007)}},
        {"Spare Chair", "There is one.", Open, 5, 6, 8, 203, 1, {At(3, 2006), At(7, 1008)}},
        {"Under the Eaves", "Quiet after ten.", Closed, 12, 9, 16, 601, 1, {At(1, 3006), At(2, 2007), At(9, 1009)}},
        {"The Loose Board", "Not that one. The other one.", HalfOpen, 7, 5, 10, 302, 8, {At(2, 2008), At(8, 1010)}}};
    return road;
}

// Enough for the level and a third of the way to the next: for level 3 it is what levels 1 and 2
// ask, and a third of what level 3 asks.
int64_t LoreOf(int32_t level) {
    int64_t lore = 0;
    for (int32_t below = 1; below < level; ++below) lore += GuildApi::GetGuildReqExpToNextLevel(below);
    return lore + GuildApi::GetGuildReqExpToNextLevel(level) / 3;
}

/// Lore and standing that a raid brings; the higher companies fight harder ones.
int32_t WonBy(const String& teamId) {
    const auto& all = Neighbours::All();
    const RaidCardData* raid = ArenaRows().FindRaidCardData(1);
    // The place in the list is stretched over the degrees: of 90 companies and 9 degrees, number
    // 45 gets 45 * 9 / 90 = 4.
    const size_t place = size_t(std::ranges::find(all, teamId, [](const auto& team) { return team->_id; }) - all.begin());
    const auto degree = raid ? raid->degrees.ValueAt(int64_t(place * raid->degrees.size() / all.size())) : nullptr;
    for (const auto& reward : degree ? degree->rewards : List<Ptr<RewardGenData>>())
        if (reward->type == int32_t(GameResourceType::GuildExp) && reward->point) return int32_t(reward->point->min);
    // Without the raid, the degree or a reward of lore nothing is won.
    return 0;
}

}  // namespace

int64_t RoadHouses::EarnedBy(const GuildMemberSchema& member, int64_t week, int64_t now) {
    // Whoever moved in during the week counts from then on, not from its beginning.
    const int64_t hours = (now - std::max(week, member.timestamp)) / PlanSchemaUtil::OneHour;
    // The last three characters of the id, read as hexadecimal; a shorter id won't do.
    const int64_t number = std::strtoll(std::string(member.teamId.View().substr(member.teamId.size() - 3)).c_str(), nullptr, 16);
    // As 5 and 24 have no common divisor, 24 numbers in a row get 24 different hours.
    const int64_t comesAt = number * 5 % 24;  // each at its hour, and in every house somebody early
    // Number 7 has comesAt = 35 % 24 = 11: nothing after 12 hours, one win after 13, two after 37.
    // The lower bound is for a timestamp that lies ahead of `now`.
    return std::max<int64_t>(0, (hours + comesAt) / 24) * WonBy(member.teamId);
}

List<Ptr<HouseState>> RoadHouses::Make() {
    const auto& companies = Neighbours::All();
    List<Ptr<HouseState>> made = Empty;
    // Runs on from house to house. With steps of 7 nobody lives in two houses as long as there are
    // at least the 78 companies that the table asks for, and their number can't be divided by 7.
    size_t next = 0;
    for (const House& house : Road()) {
        const auto state = std::make_shared<HouseState>();
        const auto guild = state->guild = std::make_shared<GuildSchema>();
        guild->_id = Strangers::Id(HouseKind, int32_t(made.size()) + 1);
        guild->name = house.name;
        guild->notice = house.notice;
        const List<String>& words = GuildRows().defaultGuildDescKeys;
        // The larger of the size and 1 avoids a division by zero when there are no descriptions;
        // then the text is Empty.
        guild->desc = words.ValueAt(int64_t(made.size() % std::max<size_t>(words.size(), 1)), Empty);
        guild->openType = int32_t(house.door);
        GuildGrowth::AddLore(*guild, LoreOf(house.level), FoundedOn);  // its deeds count from the beginning
        guild->gcoin = house.level * 150;
        guild->joinReqTeamLv = house.asksLevel;
        guild->joinReqActorGrade = guild->joinReqActorGradeCnt = 1;
        guild->mark = house.mark;
        guild->square = house.square;
        // Only a mark that isn't a default one needs a record of its own in the guild; with
        // squares it is the same.
        if (!GuildApi::IsDefaultGuildMark(house.mark))
            guild->marks.push_back(std::make_shared<GuildMarkSchema>(GuildMarkSchema{house.mark}));
        if (!GuildApi::IsDefaultGuildSquare(house.square))
            guild->squares.push_back(std::make_shared<GuildSqrSchema>(GuildSqrSchema{house.square}));
        const auto square = std::make_shared<GuildSquareSchema>(GuildSquareSchema{guild->_id, house.square});
        for (const auto& place : house.ornaments) {
            guild->ornaments.push_back(std::make_shared<GuildOrnamentSchema>(GuildOrnamentSchema{place->type, 1}));
            // The table lives as long as the program and serves every call of Make, so a square
            // must not share its places with it.
            square->places.push_back(engine::Clone(place));  // its people may move it
        }
        state->squares.push_back(square);

        // Their companies are ranked by strength: every seventh belongs together, so that each house has old hands and new ones.
        for (int32_t i = 0; i < house.people; ++i, ++next)
            GuildApi::AddMemberLocal(*guild, companies[next * 7 % companies.size()]->_id, FoundedOn + i * PlanSchemaUtil::OneDay);
        // Whoever is added first is founder and keyholder, the second has the spare keys. A house
        // therefore needs two people at least; the smallest in the table has four.
        guild->creatorId = guild->masterId = guild->members[0]->teamId;
        GuildApi::AddViceMasterLocal(*guild, guild->members[1]->teamId);
        // By the order of moving in. A house of four has nobody for the last one.
        constexpr int32_t positions[] = {9, 8, 6, 4, 2};
        for (size_t i = 0; i < std::size(positions) && i < guild->members.size(); ++i)
            GuildApi::SetPositionLocal(*guild, guild->members[i]->teamId, positions[i]);
        made.push_back(state);
    }
    return made;
}

// ---- how they behave ----

namespace {

/// Who comes to a player's door today: one who lives nowhere, and whom the house wants.
String Visitor(Houses& houses, const GuildSchema& guild, int64_t now) {
    const auto& all = Neighbours::All();
    for (size_t i = 0; i < all.size(); ++i) {
        // The search begins one company further each day and goes round once: with 90 companies,
        // day 200 begins at 20. The first who fits is taken, so the same day gives the same answer
        // until somebody moves.
        const TeamSchema& team = *all[(size_t(DayOf(now)) + i) % all.size()];
        if (!houses.HomeOf(team._id) && !GuildApi::HasApplicant(&guild, team._id.View()) && !GuildApi::ToJoin(team, guild, now))
            return team._id;
    }
    return Empty;
}

void LiveADay(Caller& caller, HouseState& home) {
    const int64_t now = caller.Now(), day = DayOf(now);
    if (home.lastDay == day) return;
    // Noted before anything happens, so that a second look on the same day does nothing. However
    // many days have passed since the last look, they bring the lore of one.
    home.lastDay = day;
    GuildSchema& guild = *home.guild;
    // Only members whom nobody plays bring lore here.
    for (const auto& member : guild.members)
        if (Neighbours::Find(member->teamId)) GuildGrowth::AddLore(guild, WonBy(member->teamId), now);
    // Visitors come only where a player has the keys.
    const String visitor = Neighbours::Find(guild.masterId) ? String(Empty) : Visitor(caller.Houses(), guild, now);
    if (visitor.empty()) return;
    if (guild.openType == int32_t(Open)) MoveIn(caller, guild, visitor);
    else GuildApi::AddApplicantLocal(guild, visitor, now);
}

/// A keyholder who hasn't been there for too long, or has deleted his company, loses the keys: to whoever has had spare keys longest, else
/// to the oldest member. Those whom nobody plays come last.
void PassOnKeys(const Caller& caller, GuildSchema& guild) {
    if (guild.masterId == caller.Team()._id || Neighbours::Find(guild.masterId)) return;
    const Ptr<TeamSchema> keyholder = Neighbours::Find(caller, guild.masterId);
    // A company that is gone or deleted counts as away for ever and is over any limit.
    const int64_t away = keyholder && keyholder->deletedAt == 0 ? caller.Now() - keyholder->lastActiveTime : INT64_MAX;
    if (away <= GuildRows().masterMaxAllowAbsenceTime) return;
    // Spare keys come first, then all members in their order. Holders of spare keys are in it
    // twice, which does no harm, as only the first match is taken.
    List<String> heirs = guild.viceMasterIds;
    for (const auto& member : guild.members) heirs.push_back(member->teamId);
    std::erase(heirs, guild.masterId);
    if (heirs.empty()) return;
    // With spare keys at A, whom nobody plays, and a player B among the members, the heirs are A,
    // A, B, and B gets the keys. Without any player it is A.
    const auto played = std::ranges::find_if(heirs, [](const String& id) { return !Neighbours::Find(id); });
    GuildApi::SetMasterLocal(guild, played == heirs.end() ? heirs[0] : *played);
}

/// A keyholder without a player thinks for a minute.
void AnswerAtTheDoor(Caller& caller) {
    constexpr int64_t Thinks = 60'000;
    TeamSchema& team = caller.Team();
    // The company may have applied nowhere, so the id is tested before a house is looked for.
    const Ptr<HouseState> house = GuildApi::IsValidObjectId(team.guildApplId.View()) ? caller.Houses().Find(team.guildApplId) : nullptr;
    const auto applied = house ? FindRecord(house->guild->appls, &GuildApplicantSchema::teamId, team._id) : nullptr;
    if (!applied || !Neighbours::Find(house->guild->masterId) || caller.Now() - applied->timestamp < Thinks) return;
    // The application goes before the house is asked again, so that nobody keeps waiting at a door
    // that turns out to be shut.
    LeaveDoors(caller, team);
    if (!GuildApi::ToAcceptInvitation(team, *house->guild, caller.Now())) MoveIn(caller, *house->guild, team._id);  // else it has filled up
}

}  // namespace

void RoadHouses::Live(Caller& caller) {
    if (!caller.Team().guild) AnswerAtTheDoor(caller);
    // Asked again, because the answer at the door may just have given the caller a house, and what
    // follows needs one.
    if (!caller.Team().guild) return;
    HouseState& home = caller.Home();
    // Before the day is lived: who holds the keys decides whether a visitor comes.
    PassOnKeys(caller, *home.guild);
    LiveADay(caller, home);
}

void RoadHouses::Invite(Caller& caller) {
    TeamSchema& team = caller.Team();
    if (team.guild || GuildApi::GetCurInvitationNum(&team) >= GuildApi::GetMaxInvitationNum()) return;
    List<Ptr<HouseState>> willing = Empty;
    for (const Ptr<HouseState>& house : caller.Houses().All())
        if (Neighbours::Find(house->guild->masterId) && !GuildApi::HasInvitation(&team, house->guild->_id.View()) &&
            !GuildApi::ToAcceptInvitation(team, *house->guild, 0))
            willing.push_back(house);
    // Whether it is the first time today is asked last, and only if some house is willing.
    if (willing.empty() || !Neighbours::IsFirstToday(caller, "invitation to a house")) return;
    // The day chooses: of 5 willing houses, day 203 takes the one at index 3.
    GuildApi::AddInvitationLocal(team, willing[size_t(DayOf(caller.Now())) % willing.size()]->guild->_id, caller.Now());
}

}  // namespace game

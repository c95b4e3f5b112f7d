/*
 * Keeps all houses in one map that is filled on first use from the stored texts and the houses of
 * the road. Find and All mark each house they hand out, and Save compares the marked ones with
 * their stored text and writes those that differ. During a request Lend puts the caller's house
 * into his team and TakeBack brings its lists home again, which has to happen before Save. Forget
 * drops everything, so that the next question reads it anew.
 */
#include "sandbox/Houses.h"

#include "account/guild/GuildApi.h"
#include "account/progress/AchievementUtil.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "engine/base/Log.h"
#include "engine/record/Record.h"
#include "engine/record/RecordJson.h"
#include "sandbox/Accounts.h"
#include "sandbox/Neighbours.h"
#include "sandbox/RoadHouses.h"
#include "sandbox/RoadNames.h"
#include "sandbox/ScoreBoard.h"

namespace game {

RECORD(HouseWarState, days, seen, guards, scores, lastSeasonRank)
RECORD(HouseState, guild, squares, shops, mails, earned, week, lastDay, war)

// ---- what its people have earned ----

int64_t HouseState::WeekOf(int64_t now) {
    // Without rules for the week every moment falls into week 0, and what has been earned is then
    // never cleared.
    const AchievementBalanceData* rules = BalanceManager::GetAchievementBalanceData();
    const auto* weekly = rules ? rules->FindAchievementSetData(AchievementSetType::GuildMemberWeeklyAchievement) : nullptr;
    return weekly ? PlanSchemaUtil::GetPeriodStart(weekly->resetPlan, now) : 0;
}
void HouseState::Earn(const String& teamId, int64_t standing, int64_t now) {
    // The old week's rows must go before `week` moves on, since afterwards nothing tells them from
    // new ones.
    if (week != WeekOf(now)) earned = Empty;
    week = WeekOf(now);
    Ptr<RankDataSchema> row = FindRecord(earned, &RankDataSchema::m, teamId);
    if (!row) earned.push_back(row = ScoreBoard::Row(teamId, 0));
    row->s += standing;
}
int64_t HouseState::EarnedBy(const GuildMemberSchema& member, int64_t now) const {
    if (Neighbours::Find(member.teamId)) return RoadHouses::EarnedBy(member, WeekOf(now), now);
    // Rows of a past week stay until somebody earns again, so the week is compared here too;
    // without that, last week's standing would still count.
    const auto row = week == WeekOf(now) ? FindRecord(earned, &RankDataSchema::m, member.teamId) : nullptr;
    return row ? row->s : 0;
}
int64_t HouseState::Standing(int64_t now) const {
    int64_t all = 0;
    // Counts those who live here now. A player who has moved out may still have a row in `earned`,
    // which adds nothing here but does in Houses::EarnedBy.
    for (const auto& member : guild->members) all += EarnedBy(*member, now);
    return all;
}

Ptr<GuildSchema> HouseState::Card(const String& reader) const {
    // Copies the guild's own record, while the members it points to are still those of the house:
    // whoever gets a card must not change them.
    const auto card = std::make_shared<GuildSchema>(*guild);
    card->gcoin = 0;
    card->notice = Empty;
    card->achievements = card->achievementSets = Empty;
    card->leavers = Empty;
    if (const auto left = FindRecord(guild->leavers, &GuildLeaverSchema::teamId, reader.View())) card->leavers.push_back(left);
    return card;
}

// ---- all of them ----

/// What the houses of the road had set up was once stored with its back to whoever comes.
static void FaceTheYard(HouseState& house, const HouseState& made) {
    for (const auto& square : house.squares)
        for (const auto& place : square->places) {
            // A place is turned only if it still holds the same type as in the newly made house
            // and has no rotation yet; whatever has been replaced or turned since is left alone.
            const auto first = FindRecord(made.squares.front()->places, &GuildSquarePlaceSchema::id, place->id);
            if (first && first->type == place->type && place->rot == 0) place->rot = first->rot;
        }
}

std::map<String, Houses::Kept>& Houses::Open() {
    // The flag is set before the loading starts, so a call from within it returns the map as it is
    // and doesn't start over.
    if (std::exchange(isOpen, true)) return houses;
    for (const auto& [id, text] : accounts.Houses()) {
        if (houses.contains(id)) continue;
        const Ptr<HouseState> house = FromJson<HouseState>(text);
        if (house && house->guild && house->guild->_id == id) {
            AchievementUtil::CountWhatWasTaken(*house->guild, Now());
            for (const auto& letter : house->mails) letter->guildId = id;  // old ones don't say whose they are
            // The text is kept as it was read, not as it is after the two changes above, so Save
            // notices them once the house has been lent.
            houses[id] = {house, text};
        } else LogError("the house " + std::string(id.View()) + " can't be read");
    }
    for (const Ptr<HouseState>& house : RoadHouses::Make()) {  // as long as nobody has changed them, they aren't stored
        // A stored house wins over the newly made one. For a new one the text counts as stored
        // already, so Save writes it only after something in it has changed.
        const auto known = houses.try_emplace(house->guild->_id, Kept{house, ToJson(*house)});
        if (!known.second) FaceTheYard(*known.first->second.house, *house);
    }
    return houses;
}

// A house that was given up stays in the map but is no longer handed out. The mark is what lets
// Save look at a house, so a pointer given out past this method could lose its changes.
Ptr<HouseState> Houses::Lent(Kept& kept) {
    if (kept.house->guild->deletedAt != 0) return nullptr;
    kept.isLent = true;
    return kept.house;
}
Ptr<HouseState> Houses::Find(const String& id) {
    const auto found = Open().find(id);
    return found == houses.end() ? nullptr : Lent(found->second);
}
// Marks every standing house as lent, so the next Save turns each into text to compare it.
List<Ptr<HouseState>> Houses::All() {
    List<Ptr<HouseState>> all = Empty;
    for (auto& [id, kept] : Open())
        if (const Ptr<HouseState> house = Lent(kept)) all.push_back(house);
    return all;
}
Ptr<HouseState> Houses::FindNamed(std::string_view name) {
    for (const Ptr<HouseState>& house : All())
        if (RoadNames::IsCalled(house->guild->name, name)) return house;
    return nullptr;
}
Ptr<HouseState> Houses::FindNamedLike(std::string_view part) {
    const std::string wanted = RoadNames::Sought(part);
    const auto has = [&wanted](const String& name) { return RoadNames::Sought(name).find(wanted) != std::string::npos; };
    // Empty text is found in every name, so a search for nothing has to be turned away or it would
    // yield the first house.
    for (const Ptr<HouseState>& house : All())
        if (!wanted.empty() && (has(house->guild->name) || has(RoadNames::InKorean(house->guild->name)))) return house;
    return nullptr;
}
Ptr<HouseState> Houses::HomeOf(const String& teamId) {
    for (const Ptr<HouseState>& house : All())
        if (GuildApi::HasMember(house->guild.get(), teamId.View())) return house;
    return nullptr;
}
int64_t Houses::EarnedBy(const String& teamId, int64_t now) {
    int64_t all = 0;
    // Reads the map directly: Find and All would leave out houses given up, and would mark the
    // others for Save without need.
    for (const auto& [id, kept] : Open())  // also those that have been given up
        if (const HouseState& house = *kept.house; house.week == HouseState::WeekOf(now))
            if (const auto row = FindRecord(house.earned, &RankDataSchema::m, teamId)) all += row->s;
    return all;
}
List<Ptr<RankDataSchema>> Houses::Ranking(int64_t now) {
    List<Ptr<RankDataSchema>> rows = Empty;
    for (const Ptr<HouseState>& house : All())  // whoever hasn't earned anything has no place yet
        if (const int64_t standing = house->Standing(now); standing > 0) rows.push_back(ScoreBoard::Row(house->guild->_id, standing));
    return ScoreBoard::Place(std::move(rows));
}
// With no stored text and the mark already set, the next Save is sure to write it.
void Houses::Add(const Ptr<HouseState>& house) { Open()[house->guild->_id] = {house, {}, true}; }

void Houses::Save() {
    for (auto& [id, kept] : houses) {
        // Clears the mark, so whoever wants to change a house after this must ask for it again.
        // One given up during the request is still marked from before and gets stored.
        if (!std::exchange(kept.isLent, false)) continue;
        std::string text = ToJson(*kept.house);
        if (text == kept.stored) continue;
        accounts.SaveHouse(id, text);
        kept.stored = std::move(text);
    }
}
void Houses::Forget() {
    // Pointers handed out earlier stay alive but no longer belong to the map, and changes made
    // through them aren't stored.
    houses.clear();
    isOpen = false;
}

// ---- one of them, and who lives there ----

void Houses::Lend(TeamSchema& team) {
    const Ptr<HouseState> home = GuildApi::IsValidObjectId(team.guildId.View()) ? Find(team.guildId) : nullptr;
    // The house's list of members decides, not the team's `guildId`, which is cleared if the two
    // disagree.
    if (!home || !GuildApi::HasMember(home->guild.get(), team._id.View())) {
        team.guildId = nullptr;
        return Strip(team);
    }
    team.guild = home->guild;
    team.guild->lastSeasonGuildWarRank = home->war.lastSeasonRank;  // some goods ask for it
    team.guildSquares = home->squares;
    team.guildShops = home->shops;
    team.guildMails = home->mails;
}
void Houses::TakeBack(TeamSchema& team) {
    // The guild must be the very same object. After Forget the house is a newly read one, and
    // lists from the older one must not overwrite it.
    if (const Ptr<HouseState> home = team.guild ? Find(team.guild->_id) : nullptr; home && home->guild == team.guild) {
        home->squares = team.guildSquares;
        home->shops = team.guildShops;
        home->mails = team.guildMails;
    }
    Strip(team);
}
// Leaves `guildId` as it is, so that Lend can find the house again.
void Houses::Strip(TeamSchema& team) {
    team.guild = nullptr;
    team.guildSquares = Empty;
    team.guildShops = Empty;
    team.guildMails = Empty;
}
void Houses::Move(TeamSchema& team, const String& guildId) {
    // Must come first, because Lend overwrites the lists and changes to the old house would be
    // lost. The new house must already name the team as a member, or Lend clears the `guildId`
    // just set.
    TakeBack(team);
    team.guildId = guildId;
    Lend(team);
}

}  // namespace game

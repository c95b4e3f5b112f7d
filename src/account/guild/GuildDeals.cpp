/*
 * Carries out what a team or house does at a price, and keeps the team's records in step when it
 * enters or leaves a house. Founding, renaming and extending return a Deal, made of a cause for
 * the analytics and the costs; nothing is paid here. Rename and Extend change the house at once,
 * so conditions must be checked before the call. For things that are lent, a table of functions
 * hides which of the three kinds is meant. Has and RoomFor tell a seller what a house owns and can
 * still take.
 */
#include "account/guild/GuildDeals.h"

#include <algorithm>
#include <limits>

#include "account/economy/GameResourceDataUtil.h"
#include "account/guild/GuildApi.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"

namespace game {

// Gives the price only. The house is made elsewhere and reaches the team through MoveIn.
Deal GuildDeals::Found() { return {AnalyticsActionType::CreateGuild, GuildApi::GetCreateCosts()}; }

void GuildDeals::MoveIn(TeamSchema& team, const Ptr<GuildSchema>& guild) {
    team.guildId = guild ? guild->_id : String();
    // Belonging to a house settles the open invitations and the application. ToJoin would
    // otherwise still find an application running.
    team.guildInv = nullptr;
    team.guildApplId = nullptr;
    team.SetupGuild(guild);
    // Yards and shops of an earlier house mustn't show up in the new one, so both are cleared
    // until they are set up again.
    team.SetupGuildSquares(nullptr);
    team.SetupGuildShops(nullptr);
}
void GuildDeals::MoveOut(TeamSchema& team, int64_t now) {
    const GuildBalanceData* rules = BalanceManager::GetGuildBalanceData();
    team.guildId = nullptr;
    // Read by ToFound, ToJoin and ToAcceptInvitation. Leaving at 5000 with a cooldown of 3600 bars
    // the team until 8600; without rules the wait is over at once. The house's own member list is
    // a matter for RemoveMemberLocal.
    team.guildJoinAllowTime =
        now + (rules && rules->rejoinGuildBalanceData ? rules->rejoinGuildBalanceData->leavedMemberRejoinNormalGuildCooldown : 0);
    team.SetupGuild(nullptr);
    team.SetupGuildSquares(nullptr);
    team.SetupGuildShops(nullptr);
    team.guildMails = Empty;
}
Deal GuildDeals::Rename(GuildSchema& guild, const String& name, int64_t now) {
    guild.name = name;
    // The starting point for the renaming cooldown, which isn't checked here.
    guild.renamedAt = now;
    return {AnalyticsActionType::SetGuildName, GuildApi::GetRenameGuildCosts()};
}

namespace {

/// What differs between the three kinds.
struct Row {
    GameResourceType kind;
    AnalyticsActionType cause;
    int64_t (*expireTime)(const GuildSchema* guild, int32_t type);
    void (*setExpireTime)(GuildSchema& guild, int32_t type, int64_t expireTime);
    GuildDeals::Lease (*rule)(const GuildBalanceData& rules, int32_t type);
};
// Find is a member function fixed at compile time. Each use becomes a plain function that fits the
// rule pointer above, although the three lookups return different types. Those types must have
// extendCost and extendDuration.
template <auto Find>
GuildDeals::Lease RuleOf(const GuildBalanceData& rules, int32_t type) {
    const auto* data = (rules.*Find)(type);
    return data ? GuildDeals::Lease{data->extendCost, data->extendDuration} : GuildDeals::Lease();
}
// Each kind has one row; a further kind that can be lent needs one more.
const Row rows[] = {
    {GameResourceType::GuildSquare, AnalyticsActionType::ExtendGuildSquareExpireTime, GuildApi::GetGuildSquareExpireTime,
     GuildApi::SetGuildSquareExpireTime, RuleOf<&GuildBalanceData::FindSquareData>},
    {GameResourceType::GuildMark, AnalyticsActionType::ExtendGuildMarkExpireTime, GuildApi::GetGuildMarkExpireTime,
     GuildApi::SetGuildMarkExpireTime, RuleOf<&GuildBalanceData::FindMarkData>},
    {GameResourceType::GuildOrnament, AnalyticsActionType::ExtendGuildOrnamentExpireTime, GuildApi::GetGuildOrnamentExpireTime,
     GuildApi::SetGuildOrnamentExpireTime, RuleOf<&GuildBalanceData::FindOrnamentData>}};

}  // namespace

GuildDeals::Lease GuildDeals::LeaseOf(const GuildSchema* guild, GameResourceType kind, int32_t type) {
    const GuildBalanceData* rules = BalanceManager::GetGuildBalanceData();
    for (const Row& row : rows)
        if (row.kind == kind && rules) {
            Lease lease = row.rule(*rules, type);
            // Without a house the lease still tells cost and duration, with its expiry left at the
            // default.
            if (guild) lease.expireTime = row.expireTime(guild, type);
            return lease;
        }
    return {};
}
Deal GuildDeals::Extend(GuildSchema& guild, GameResourceType kind, int32_t type, int64_t now) {
    const Lease lease = LeaseOf(&guild, kind, type);
    for (const Row& row : rows) {
        if (row.kind != kind) continue;
        // Counts from the later of the two times. With a duration of 600 at 1000, an expiry of
        // 1500 becomes 2100, so paying early loses nothing, while one of 800 becomes 1600. The
        // setter changes existing records only, so the thing must be in the house's list.
        row.setExpireTime(guild, type, std::max(lease.expireTime, now) + lease.duration);
        return {row.cause, {GameResourceDataUtil::MakePointCost(GameResourceType::GCoin, lease.cost)}};
    }
    // Other kinds can't be extended: nothing changes and the deal is empty.
    return {};
}

bool GuildDeals::Has(const GuildSchema* guild, const GameResourceData& product) {
    switch (GameResourceType(product.type)) {
        case GameResourceType::GuildSquare:
            return GuildApi::HasGuildSquare(guild, product.guildSquare);
        case GameResourceType::GuildMark:
            return GuildApi::HasGuildMark(guild, product.guildMark);
        case GameResourceType::GuildOrnament:
            return GuildApi::GetGuildOrnamentCnt(guild, product.guildOrnament) > 0;
        default:
            return false;
    }
}
int32_t GuildDeals::RoomFor(const GuildSchema* guild, const GameResourceData& product) {
    switch (GameResourceType(product.type)) {
        case GameResourceType::GuildSquare:
        case GameResourceType::GuildMark:
            // One square or mark of a type is enough, and the default ones count as owned.
            return Has(guild, product) ? 0 : 1;
        case GameResourceType::GuildOrnament: {
            const GuildBalanceData* rules = BalanceManager::GetGuildBalanceData();
            // With a limit of 5 and 3 owned, 2 more fit; the max keeps a house above the limit
            // from getting a negative number.
            return std::max(0, (rules ? rules->maxOrnamentStackableCnt : 0) - GuildApi::GetGuildOrnamentCnt(guild, product.guildOrnament));
        }
        default:
            // No limit from the house's side. Adding to this number would overflow, so compare
            // with it or take the smaller.
            return std::numeric_limits<int32_t>::max();
    }
}

}  // namespace game

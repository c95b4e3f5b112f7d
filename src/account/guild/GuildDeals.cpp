#include "account/guild/GuildDeals.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/guild/GuildApi.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"

namespace game {

Deal GuildDeals::Found() { return {AnalyticsActionType::CreateGuild, GuildApi::GetCreateCosts()}; }

void GuildDeals::MoveIn(TeamSchema& team, const Ptr<GuildSchema>& guild) {
    team.guildId = guild ? guild->_id : String();
    team.guildInv = nullptr;
    team.guildApplId = nullptr;
    team.SetupGuild(guild);
    team.SetupGuildSquares(nullptr);
    team.SetupGuildShops(nullptr);
}
void GuildDeals::MoveOut(TeamSchema& team, int64_t now) {
    const GuildBalanceData* rules = BalanceManager::GetGuildBalanceData();
    team.guildId = nullptr;
    team.guildJoinAllowTime =
        now + (rules && rules->rejoinGuildBalanceData ? rules->rejoinGuildBalanceData->leavedMemberRejoinNormalGuildCooldown : 0);
    team.SetupGuild(nullptr);
    team.SetupGuildSquares(nullptr);
    team.SetupGuildShops(nullptr);
}
Deal GuildDeals::Rename(GuildSchema& guild, const String& name, int64_t now) {
    guild.name = name;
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
template <auto Find>
GuildDeals::Lease RuleOf(const GuildBalanceData& rules, int32_t type) {
    const auto* data = (rules.*Find)(type);
    return data ? GuildDeals::Lease{data->extendCost, data->extendDuration} : GuildDeals::Lease();
}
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
            if (guild) lease.expireTime = row.expireTime(guild, type);
            return lease;
        }
    return {};
}
Deal GuildDeals::Extend(GuildSchema& guild, GameResourceType kind, int32_t type, int64_t now) {
    const Lease lease = LeaseOf(&guild, kind, type);
    for (const Row& row : rows) {
        if (row.kind != kind) continue;
        row.setExpireTime(guild, type, std::max(lease.expireTime, now) + lease.duration);
        return {row.cause, {GameResourceDataUtil::MakePointCost(GameResourceType::GCoin, lease.cost)}};
    }
    return {};
}

}  // namespace game

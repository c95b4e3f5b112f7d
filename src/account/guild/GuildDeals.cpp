#include "account/guild/GuildDeals.h"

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

}  // namespace game

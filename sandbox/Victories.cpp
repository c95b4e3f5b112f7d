#include "sandbox/Victories.h"

#include "account/economy/GameResourceDataUtil.h"
#include "core/MersenneTwister.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/Global.h"
#include "data/TeamRecords.h"
#include "sandbox/Neighbours.h"

namespace game {

/// Now and then a hunt has been so good that friends find a share of it on their porch.
static bool ShareWithFriends(Caller& caller, int32_t gameType) {
    const ArenaBalanceData& rows = *BalanceManager::GetArenaBalanceData();
    const WorldBossData* season = GameType::IsWorldBoss(gameType) ? rows.FindWorldBossData(GameType::GetSubType(gameType)) : nullptr;
    if ((!season && !GameType::IsRaid(gameType)) || caller.Team().friends.empty()) return false;
    const int32_t chance = season ? season->friendCommonRewardShareChance : rows.raidCardCommon->friendCommonRewardShareChance,
                  keepTime = season ? season->friendCommonRewardKeepTime : rows.raidCardCommon->friendCommonRewardKeepTime;
    if (MersenneTwister::Range(0, 999) >= chance || !Neighbours::IsFirstToday(caller, season ? "shares a great boss" : "shares a hunt"))
        return false;
    for (const auto& friendOf : caller.Team().friends) {
        const auto gift = std::make_shared<FriendCommonRewardRewardSchema>();
        gift->id = Global::CreateObjectId();
        gift->friendId = caller.Team()._id;
        gift->gameType = gameType;
        gift->expireTime = caller.Now() + keepTime;
        if (caller.GetAccounts().Load(friendOf->id))
            caller.Change(friendOf->id, [&gift](TeamSchema& team) {
                const int32_t most = BalanceManager::GetTeamBalanceData()->maxFriendCommonRewardCount;
                if (int32_t(team.friendCommonRewardRewards.size()) < most) team.friendCommonRewardRewards.push_back(gift);
            });
    }
    return true;
}

/// What the team has won for its house: a great boss says so himself, a raid counts as much as its lore.
static int32_t StandingOf(const ArenaDeals::Won& won, const GameResources& rewards) {
    return GameResourceDataUtil::GetTotalPointReward(
        rewards, GameType::IsRaid(won.gameType) ? GameResourceType::GuildExp : GameResourceType::GuildScore);
}

VictoryPay PayFor(Caller& caller, const Victory& victory) {
    TeamSchema& team = caller.Team();
    const ArenaDeals::Won& won = victory.won;
    VictoryPay pay;
    pay.rewards = BalanceManager::GetArenaBalanceData()->MakeClearRewards(won.gameType, NewSeed(), &victory.races, won.isHelper, false,
                                                                          team.guild != nullptr, victory.score);
    pay.gotchaRewards = DrawGotchas(pay.rewards);
    pay.deal = ArenaDeals::Win(team, won, caller.Now());
    if (team.guild) caller.Home().Earn(team._id, StandingOf(won, pay.rewards), caller.Now());
    pay.isShared = !won.isHelper && ShareWithFriends(caller, won.gameType);
    return pay;
}

}  // namespace game

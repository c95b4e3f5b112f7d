/*
 * Reckons what a victory pays and hands round the gifts that come of it. PayFor makes the rewards,
 * enters the win with the team, credits the house and last may share with friends. Gifts from
 * players and from companies that nobody plays both end in PutOnPorch, which keeps to the greatest
 * number allowed; CountShares tells how many are still good.
 */
#include "sandbox/Victories.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/Global.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "sandbox/Calendar.h"
#include "sandbox/Neighbours.h"

namespace game {

// The race of one hero drawn by chance. A team without heroes leaves early, as the upper end of
// the draw would be -1.
List<int32_t> Anybody(const TeamSchema& team) {
    if (team.actors.empty()) return Empty;
    return {team.actors[size_t(MersenneTwister::Range(0, int32_t(team.actors.size()) - 1))]->race};
}

/// Where no place is left, what nobody has taken in time makes room.
static void PutOnPorch(TeamSchema& team, const Ptr<FriendCommonRewardRewardSchema>& gift, int64_t now) {
    auto& gifts = team.friendCommonRewardRewards;
    const auto most = size_t(TeamRows().maxFriendCommonRewardCount);
    // Expired gifts are cleared away only when the list is full. If all that are there still hold,
    // the new one is dropped and nobody is told.
    if (gifts.size() >= most) std::erase_if(gifts, [now](const auto& old) { return old->expireTime <= now; });
    if (gifts.size() < most) gifts.push_back(gift);
}

// Makes a limit of `most` a day out of a question that is true once a day: each number gives a
// name of its own. With 3, the names end in 0, 1 and 2, and a fourth try finds them all used. A
// limit of 0 always says no.
static bool IsOneOfToday(const Caller& caller, const char* what, int32_t most) {
    for (int32_t i = 0; i < most; ++i)
        if (Neighbours::IsFirstToday(caller, Format("{0} {1}", what, i))) return true;
    return false;
}

/// Now and then a hunt has been so good that friends find a share of it on their porch.
static bool ShareWithFriends(Caller& caller, int32_t gameType) {
    const ArenaBalanceData& rows = ArenaRows();
    const WorldBossData* season = GameType::IsWorldBoss(gameType) ? rows.FindWorldBossData(GameType::GetSubType(gameType)) : nullptr;
    if ((!season && !GameType::IsRaid(gameType)) || caller.Team().friends.empty()) return false;
    const int32_t chance = season ? season->friendCommonRewardShareChance : rows.raidCardCommon->friendCommonRewardShareChance,
                  keepTime = season ? season->friendCommonRewardKeepTime : rows.raidCardCommon->friendCommonRewardKeepTime,
                  most = season ? season->dailyMaxFriendCommonRewardShareCount : rows.raidCardCommon->dailyMaxFriendCommonRewardShareCount;
    // The chance is in thousandths: 50 lets the draws 0 to 49 through. The draw comes first, so
    // that an unlucky one uses up none of the day's shares.
    if (MersenneTwister::Range(0, 999) >= chance || !IsOneOfToday(caller, season ? "shares a great boss" : "shares a hunt", most))
        return false;
    for (const auto& friendOf : caller.Team().friends) {
        const auto gift = std::make_shared<FriendCommonRewardRewardSchema>();
        gift->id = Global::CreateObjectId();
        gift->friendId = caller.Team()._id;
        gift->gameType = gameType;
        gift->expireTime = caller.Now() + keepTime;
        // Change refuses when there is no such team, and a refusal would undo the whole victory.
        // Friends without an account are therefore passed over here.
        if (caller.GetAccounts().Load(friendOf->id))
            caller.Change(friendOf->id, [&](TeamSchema& team) { PutOnPorch(team, gift, caller.Now()); });
    }
    return true;
}

// Puts one gift a day on the caller's own porch, in the name of a friend whom nobody plays.
void BeGivenAShare(Caller& caller) {
    constexpr int32_t RaidOfTheFirstDegree = 33554433;
    TeamSchema& own = caller.Team();
    List<String> companies = Empty;  // players share what they have won themselves
    for (const auto& one : own.friends)
        if (Neighbours::Find(one->id)) companies.push_back(one->id);
    // Whoever has no such friend leaves before the day's gift is asked for, so it is still to be
    // had if he finds one later that day.
    if (companies.empty() || !Neighbours::IsFirstToday(caller, "shared gift")) return;
    const auto day = size_t(DayOf(caller.Now()));
    const auto gift = std::make_shared<FriendCommonRewardRewardSchema>();
    gift->id = Global::CreateObjectId();
    // The giver changes with the day: of 3 companies, day 20000 takes number 2 and day 20001
    // number 0.
    gift->friendId = companies[day % companies.size()];
    gift->gameType = RaidOfTheFirstDegree;
    gift->expireTime = caller.Now() + ArenaRows().raidCardCommon->friendCommonRewardKeepTime;
    PutOnPorch(own, gift, caller.Now());
}

int32_t CountShares(const Caller& caller) {
    // A gift whose time is just now counts as expired, as it does in PutOnPorch.
    const auto isGood = [now = caller.Now()](const auto& gift) { return now < gift->expireTime; };
    return int32_t(std::ranges::count_if(caller.Team().friendCommonRewardRewards, isGood));
}

/// What the team has won for its house: as much as the house learns by it. A great boss's score counts in his own ranking alone.
static int32_t StandingOf(const GameResources& rewards) {
    return GameResourceDataUtil::GetTotalPointReward(rewards, GameResourceType::GuildExp);
}

VictoryPay PayFor(Caller& caller, const Victory& victory) {
    TeamSchema& team = caller.Team();
    const ArenaDeals::Won& won = victory.won;
    VictoryPay pay;
    pay.rewards =
        ArenaRows().MakeClearRewards(won.gameType, NewSeed(), &victory.races, won.isHelper, false, team.guild != nullptr, victory.score);
    // Before the gotchas are drawn and the pay goes out: who has no house gets no points for one.
    if (!team.guild) std::erase_if(pay.rewards, [](const auto& one) { return one->type == int32_t(GameResourceType::GuildExp); });
    pay.gotchaRewards = DrawGotchas(pay.rewards);
    pay.deal = ArenaDeals::Win(team, won, caller.Now());
    if (team.guild) {
        // Earned first and counted afterwards, so that the week's amount below holds this victory
        // too. Home refuses who has no house, hence the question above.
        caller.Home().Earn(team._id, StandingOf(pay.rewards), caller.Now());
        // Clients count it where they show the list. Whoever doesn't look before the week is over has earned its gifts all the same.
        pay.deal.counts.push_back(AchievementProgressUpdater::CreateGuildMemberWeeklyAchievementScoreAmount(
            int32_t(caller.Houses().EarnedBy(team._id, caller.Now()))));
    }
    // A helper's victory is asked about first: it neither draws nor uses up one of the day's
    // shares.
    pay.isShared = !won.isHelper && ShareWithFriends(caller, won.gameType);
    return pay;
}

}  // namespace game

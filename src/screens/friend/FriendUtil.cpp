/*
 * Fetches the player's friends, puts teams, heroes and guilds from an answer together, and judges
 * whether shared gifts would fit. `RequestGetFriends` stores the records in the account, prunes
 * the lists of inviters and new faces, and then fills the cache through `Keep`, which calls
 * `Assemble`. For gifts, `MostIn` lists the largest possible contents, and `HasRoomFor` adds these
 * up and checks them against the bag.
 */
#include "screens/friend/FriendUtil.h"

#include "account/progress/AchievementProgressUpdater.h"
#include "account/team/ServerBulkDatas.h"
#include "account/team/Session.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "screens/friend/FriendView.h"
#include "screens/friend/UIFriendTeamInfoPopup.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/FriendRequests.h"
#include "ui/ViewLoader.h"

namespace game {

void FriendUtil::RequestGetFriends(Func<void()> successCallback, Func<void()> failCallback) {
    AskServer<GameRequest::GetFriends>({}, [successCallback, failCallback](const auto& answer) {
        // The new friends go in before the pruning, so that the other lists are measured against
        // them and not against the old ones. The caller's callback runs last and finds account and
        // cache up to date.
        Team().friends = answer.friends;
        ForgetThoseWhoAreFriends();
        Keep(Session::Instance().TeamCache()->FriendTeamsCache, answer, GameClient::Instance().LastTimestamp());
        // Whoever has said yes meanwhile counts from here on, not only once the player is back in camp.
        AchievementProgressUpdater::UpdateCmds(
            Team(), {AchievementProgressUpdater::CreateTotalFriendCount(int32_t(answer.friends.size()))},
            AchievementProgressUpdaterParamMaker::MakeDefaultParam(GameClient::Instance().LastTimestamp()));
        if (successCallback) successCallback();
    }, [failCallback] {
        if (failCallback) failCallback();
    });
}

void FriendUtil::ForgetThoseWhoAreFriends() {
    Team().RemoveAllInvalidInviters();
    Session::Instance().TeamCache()->RemoveAllInvalidCachedInviterTeamSchemas();
    Session::Instance().TeamCache()->RemoveAllInvalidCachedRecommendedFriendTeamSchemas();
}

void FriendUtil::Assemble(const List<Ptr<TeamSchema>>& teams, const List<Ptr<ActorSchema>>& actors, const List<Ptr<GuildSchema>>& guilds) {
    // Sorting the heroes by team first means one pass and one lookup per team: 3,000 heroes and
    // 100 teams take some 3,100 steps instead of 300,000.
    Dict<String, List<Ptr<ActorSchema>>> heroes;  // by their team: a hundred companies bring thousands
    for (const auto& hero : actors)
        if (hero) heroes[hero->teamId].push_back(hero);
    for (const auto& team : teams) {
        if (!team) continue;
        TeamSchema::ServerBulkDatas own;
        // A team that came without heroes gets an empty list, not a null one.
        own.actors = Empty;
        if (const auto* its = heroes.Find(team->_id)) own.actors = *its;
        team->SetupServerBulkDatas(own);
        // Having no guild is written in two ways, as an empty id or as the null object id; both
        // skip the search.
        if (team->guildId.empty() || team->guildId == Global::NullObjectId) continue;
        for (const auto& guild : guilds)
            if (guild && guild->_id == team->guildId) {
                team->SetupGuild(guild);
                break;
            }
    }
}

void FriendUtil::ShowTeam(const String& teamId) {
    RequestGetFriendTeamInfoUtil::Request(teamId, [](bool success, const auto& answer) {
        if (success) UIFriendTeamInfoPopup::Show(answer->team, answer->actorIds, answer->raceTypes, answer->repActorRaceType, nullptr);
    });
}

List<Ptr<RewardGenData>> FriendUtil::MostIn(const FriendCommonRewardRewardSchema& gift) {
    constexpr int32_t Raid = 2, WorldBoss = 4;
    const ArenaBalanceData& hunts = ArenaRows();
    // Three numbers are packed into `gameType`: the category above bit 24, the kind in the 16 bits
    // below, the degree in the lowest 8. 0x04000302 is category 4, kind 3, degree 2. Shifts bind
    // tighter than `&`, so no brackets are needed.
    const int32_t category = gift.gameType >> 24, kind = gift.gameType >> 8 & 0xffff, degree = gift.gameType & 0xff;
    // Raids all look at card 1 and ignore the kind; for a world boss the kind picks the record.
    // Any other category leaves both null and the result empty.
    const RaidCardData* raid = category == Raid ? hunts.FindRaidCardData(1) : nullptr;
    const WorldBossData* boss = category == WorldBoss ? hunts.FindWorldBossData(kind) : nullptr;
    List<Ptr<RewardGenData>> most = Empty;
    const auto add = [&most](const List<Ptr<RewardGenData>>& gens) { most.insert(most.end(), gens.begin(), gens.end()); };
    // Degrees count from 1 and the list from 0, so degree 3 reads entry 2.
    if (const auto prize = raid ? raid->degrees.ValueAt(degree - 1) : nullptr) add(prize->rewards);
    if (const auto prize = boss ? boss->GetDifficultyData(degree) : nullptr) {
        // For a boss the rewards of every step are added to the basic ones, as if all steps had
        // been reached.
        add(prize->basicRewards);
        for (const auto& step : prize->exRewardsPerStep) add(step);
    }
    return most;
}
bool FriendUtil::HasRoomFor(const List<Ptr<FriendCommonRewardRewardSchema>>& gifts) {
    List<Ptr<RewardGenData>> most = Empty;
    for (const auto& gift : gifts)
        for (const auto& gen : MostIn(*gift)) most.push_back(gen);
    GameResources overflow;
    // Only a full purse among the overflow means no. Whatever else doesn't fit still counts as
    // room, just as the popup in `PreCheckBagSpace` lets the player go on with an overflowing
    // inventory.
    return ViewCommonUtil::CheckBagSpace(most, overflow) || !GameResourceNotAppliablePopupUtil::IsPurseFull(overflow);
}

void FriendUtil::ShowCommonReward() {
    // `FriendView::OnStartup` opens the tab named here and then empties the field.
    const auto param = std::make_shared<FriendViewParam>();
    param->startupMode = "CommonReward";
    ViewLoader::Instance().Push(ViewType::FriendView, param);
}

}  // namespace game

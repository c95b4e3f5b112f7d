#pragma once

#include "account/team/TeamCache.h"
#include "engine/base/Dict.h"

namespace game {

/// What servers tell of other companies, put together and kept.
struct FriendUtil {
    /// The player's friends, with their teams. One of the two hears.
    static void RequestGetFriends(Func<void()> successCallback, Func<void()> failCallback = nullptr);

    /// Gives each team the heroes and the house that came with it.
    static void Assemble(const List<Ptr<TeamSchema>>& teams, const List<Ptr<ActorSchema>>& actors, const List<Ptr<GuildSchema>>& guilds);
    template <class Answer>
    static void Keep(TeamCache::TeamSchemaCache& cache, const Answer& answer, int64_t now) {
        Assemble(answer.teams, answer.actors, answer.guilds);
        cache.SetDatas(answer.teams, now);
        cache.RankDatas = answer.actorRanks;
    }
    /// Who has become a friend neither invites nor is a new face any more.
    static void ForgetThoseWhoAreFriends();

    /// Another company's heroes, one by one as they are looked at.
    static void ShowTeam(const String& teamId);
    /// The most that there can be in a gift that friends share.
    static List<Ptr<RewardGenData>> MostIn(const FriendCommonRewardRewardSchema& gift);
    /// Whether the purses hold that: a gift that doesn't fit can't be taken.
    static bool HasRoomFor(const List<Ptr<FriendCommonRewardRewardSchema>>& gifts);
    /// The shelf of what friends share.
    static void ShowCommonReward();
};

}  // namespace game

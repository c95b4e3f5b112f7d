/*
 * Changes the friends and inviters of a team. ToInvite and ToAccept give the text key of what
 * stands in the way, or null; Accept and Remove don't ask again, so the caller has to put the
 * questions first, GetTimeToRemove among them. BeInvited and BeAccepted make the matching change
 * in the other team and may come twice without a second entry, but they don't look at IsFull.
 */
#include "account/social/FriendDeals.h"

#include "data/BalanceManager.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"

namespace game {

// Serves both lists. In friends the time is the one from which the delay before a removal counts.
static Ptr<FriendSchema> MakeFriend(const String& teamId, int64_t now) {
    const auto made = std::make_shared<FriendSchema>();
    made->id = teamId;
    made->time = now;
    return made;
}

bool FriendDeals::IsFull(const TeamSchema& team) { return int32_t(team.friends.size()) >= TeamRows().CalcMaxFriendNum(team.level); }

// The one who asks will gain a friend as well, so apart from asking himself he meets the same
// obstacles as the one who accepts.
FriendDeals::Obstacle FriendDeals::ToInvite(const TeamSchema& team, const String& teamId) {
    return teamId == team._id ? "code.uiinvitefriendcmd.3" : ToAccept(team, teamId);
}
FriendDeals::Obstacle FriendDeals::ToAccept(const TeamSchema& team, const String& inviterId) {
    if (team.FindFriend(inviterId.View())) return "Error_Friend_AlreadyFriend";
    return IsFull(team) ? "Error_Friend_IamFullOfFriends" : nullptr;
}
Deal FriendDeals::Accept(TeamSchema& team, const String& inviterId, int64_t now) {
    // The invitation goes first, so that the team doesn't stay in both lists. The friend gets a
    // new record, and his time starts with the agreement, not with the invitation.
    Reject(team, inviterId);
    team.friends.push_back(MakeFriend(inviterId, now));
    Deal deal;
    // Taken after the new friend was added: the achievement gets the total, not the increase.
    deal.counts = {AchievementProgressUpdater::CreateTotalFriendCount(int32_t(team.friends.size()))};
    return deal;
}
void FriendDeals::Reject(TeamSchema& team, const String& inviterId) { RemoveRecord(team.inviters, &FriendSchema::id, inviterId.View()); }

// Became a friend at 1000, with a delay of 500: at 1200 there are 300 left, at 1500 none. Somebody
// who isn't a friend gives 0 too.
int64_t FriendDeals::GetTimeToRemove(const TeamSchema& team, const String& friendId, int64_t now) {
    const Ptr<FriendSchema> own = team.FindFriend(friendId.View());
    return own ? own->time + TeamRows().removeFriendDelay - now : 0;
}
void FriendDeals::Remove(TeamSchema& team, const String& friendId) {
    RemoveRecord(team.friends, &FriendSchema::id, friendId.View());
    std::erase_if(team.friendCommonRewardRewards, [&](const auto& gift) { return gift && gift->friendId == friendId; });
}

// Goes by the reset plan and not by the time passed: whoever was greeted just before a period
// starts can be greeted again just after it.
bool FriendDeals::CanSendFriendship(const FriendSchema& to, int64_t now) {
    return to.lastFriendshipSendTime < PlanSchemaUtil::GetPeriodStart(TeamRows().friendshipSendResetPlan, now);
}
List<String> FriendDeals::SendFriendships(TeamSchema& team, const List<String>& friendTeamIds, int64_t now) {
    List<String> greeted = Empty;
    for (const String& id : friendTeamIds) {
        // Ids that aren't friends are skipped. The mark is set on the team's own record at once,
        // so an id that is listed twice is greeted once.
        const Ptr<FriendSchema> friendly = team.FindFriend(id.View());
        if (!friendly || !CanSendFriendship(*friendly, now)) continue;
        friendly->lastFriendshipSendTime = now;
        greeted.push_back(id);
    }
    return greeted;
}

Deal FriendDeals::ReceiveShared() { return {.cause = AnalyticsActionType::ReceiveFriendCommonReward, .showsHeroes = true}; }

void FriendDeals::BeInvited(TeamSchema& team, const String& byTeamId, int64_t now) {
    // An invitation that is repeated keeps the time of the first.
    if (!team.FindFriend(byTeamId.View()) && !FindRecord(team.inviters, &FriendSchema::id, byTeamId.View()))
        team.inviters.push_back(MakeFriend(byTeamId, now));
}
void FriendDeals::BeAccepted(TeamSchema& team, const String& byTeamId, int64_t now) {
    Reject(team, byTeamId);  // both may have asked
    // An existing friend keeps his record, and with it his time and the mark of the last greeting.
    if (!team.FindFriend(byTeamId.View())) team.friends.push_back(MakeFriend(byTeamId, now));
}

}  // namespace game

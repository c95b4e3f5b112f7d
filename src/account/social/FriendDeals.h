#pragma once

#include "account/economy/Deal.h"

namespace game {

/// Friends: one asks, the other agrees, and both have a friend more. For each step there is a question, whether anything stands in its way,
/// and the step itself, as in ActorGrowth.
class FriendDeals {
public:
    using Obstacle = const char*;

    static Obstacle ToInvite(const TeamSchema& team, const String& teamId);
    static Obstacle ToAccept(const TeamSchema& team, const String& inviterId);
    static Deal Accept(TeamSchema& team, const String& inviterId, int64_t now);
    static void Reject(TeamSchema& team, const String& inviterId);
    /// How much longer he has to stay a friend. 0 or less: he needn't.
    static int64_t GetTimeToRemove(const TeamSchema& team, const String& friendId, int64_t now);
    /// What he has shared goes with him.
    static void Remove(TeamSchema& team, const String& friendId);

    /// Each friend is greeted once in a while: a day.
    static bool CanSendFriendship(const FriendSchema& to, int64_t now);
    /// Marks those who are still to be greeted, and says who they were.
    static List<String> SendFriendships(TeamSchema& team, const List<String>& friendTeamIds, int64_t now);
    /// Gifts that friends have shared: they come with the answer.
    static Deal ReceiveShared();

    // ---- what happens to the other's account ----
    static bool IsFull(const TeamSchema& team);
    static void BeInvited(TeamSchema& team, const String& byTeamId, int64_t now);
    static void BeAccepted(TeamSchema& team, const String& byTeamId, int64_t now);
};

}  // namespace game

#pragma once

#include "screens/parts/flow/RequestSequence.h"

namespace game {

// Making friends, and parting. `showMsg`: the player hears what came of it. Whoever does the same to many at once says nothing.

/// Whoever has asked already is a friend at once.
struct InviteFriendSequence {
    static void Run(const String& teamId, bool showMsg, RequestSequence::ResultCallback callback);
};
struct AcceptFriendInvitationSequence {
    static void Run(const String& teamId, bool showMsg, RequestSequence::ResultCallback callback);
};
struct RejectFriendInvitationSequence {
    static void Run(const String& inviterId, bool showMsg, RequestSequence::ResultCallback callback);
};
/// Not before some time has passed since they became friends.
struct RemoveFriendSequence {
    static void Run(const String& friendTeamId, bool showMsg, RequestSequence::ResultCallback callback);
};

}  // namespace game

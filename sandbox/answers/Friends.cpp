// Friends among the teams of these servers.

#include "account/social/FriendDeals.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "sandbox/Payment.h"
#include "server/requests/FriendRequests.h"

namespace game {
namespace {

void Demand(FriendDeals::Obstacle obstacle) {
    if (obstacle) throw Refusal("Friend_AlreadyFriend");
}

const Answers<GameRequest::InviteFriend> invite([](Caller& caller, const auto& sent, auto&) {
    Demand(FriendDeals::ToInvite(caller.Team(), sent.targetTeamId));
    caller.Change(sent.targetTeamId, [&](TeamSchema& other) { FriendDeals::BeInvited(other, caller.Team()._id, caller.Now()); });
});

const Answers<GameRequest::AcceptFriendInvitation> accept([](Caller& caller, const auto& sent, auto& answer) {
    if (!FindRecord(caller.Team().inviters, &FriendSchema::id, sent.inviterId.View())) throw Refusal("Friend_NotInvited");
    Demand(FriendDeals::ToAccept(caller.Team(), sent.inviterId));
    Agree(caller, answer, FriendDeals::Accept(caller.Team(), sent.inviterId, caller.Now()));
    caller.Change(sent.inviterId, [&](TeamSchema& other) { FriendDeals::BeAccepted(other, caller.Team()._id, caller.Now()); });
});

const Answers<GameRequest::RejectFriendInvitation> reject([](Caller& caller, const auto& sent, auto&) {
    FriendDeals::Reject(caller.Team(), sent.inviterId);
});

const Answers<GameRequest::RemoveFriend> remove([](Caller& caller, const auto& sent, auto&) {
    if (FriendDeals::GetTimeToRemove(caller.Team(), sent.friendId, caller.Now()) > 0) throw Refusal("Friend_TooEarly");
    FriendDeals::Remove(caller.Team(), sent.friendId);
    caller.Change(sent.friendId, [&](TeamSchema& other) { FriendDeals::Remove(other, caller.Team()._id); });
});

}  // namespace
}  // namespace game

/*
 * Runs the four dealings between two companies: inviting, accepting, rejecting and parting. Each
 * has a `PreCheck` that judges by what the account and the caches know, and an `Execute` that
 * sends the request and brings caches and account in line once the server has agreed.
 * `FriendSequence` holds what they share: the other company's id, whether the player is told, and
 * the sending itself. The `Run` functions at the end start the flows, and an invitation to
 * somebody who has already asked is turned into an acceptance there.
 */
#include "screens/friend/FriendSequences.h"

#include "account/social/FriendDeals.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "screens/chat/ChatDirectMessage.h"
#include "server/requests/FriendRequests.h"
#include "text/TimeFormatter.h"
#include "ui/UIAlert.h"

namespace game {
namespace {

using Report = RequestSequence::ResultCallback;

TeamCache& Cache() { return *Session::Instance().TeamCache(); }

class FriendSequence : public RequestSequence {
public:
    FriendSequence(const String& id, bool show) : teamId(id), showMsg(show) {}

protected:
    void Tell(const String& text) const {
        if (showMsg) UIAlert::Show(text);
    }
    // Reports in either case, with or without a message. Whoever works through many companies
    // waits for this report before going on to the next.
    void Check(const Report& report, FriendDeals::Obstacle obstacle) const {
        if (obstacle) Tell(Localizer::LT(obstacle));
        report(!obstacle);
    }
    // Which error it was doesn't matter: a quiet run answers true, one that talks to the player
    // answers false.
    bool HandleError(GameResponseType) override { return !showMsg; }

    /// `change` is what the server has agreed to; `key` tells the player.
    template <class R, class Change>
    void SendAndTell(const Report& report, const char* key, Change change) {
        // `self` keeps the sequence alive until the answer is there, because the lambda reads
        // `showMsg` through `this`. `key` is held as a bare pointer, so it has to be a literal or
        // something that lives as long.
        Send<R>(report, {teamId}, change, [this, self = shared_from_this(), key, report](const auto&, const auto&) {
            if (showMsg) UIAlert::Tell(key);
            report(true);
        });
    }

    const String teamId;
    const bool showMsg;
};

class Invite final : public FriendSequence {
    using FriendSequence::FriendSequence;
    void PreCheck(Report report) override { Check(report, FriendDeals::ToInvite(Team(), teamId)); }
    void Execute(Report report) override {
        SendAndTell<GameRequest::InviteFriend>(report, "code.uiinvitefriendcmd.4", [this](const auto&, int64_t) {
            // Whoever has been invited is no longer offered as a new face.
            Cache().RecommendedFriendTeamsCache.RemoveData(teamId.View());
            // Some say yes at once: whoever looks into his book next finds them there.
            Cache().FriendTeamsCache.SetDataNumInServer(Cache().FriendTeamsCache.GetDataNumInServer() + 1);
            ChatDirectMessage::Send(ChatDirectMessage::MessageType::FriendInvitation, {teamId});
            return Deal{};
        });
    }
};

class Accept final : public FriendSequence {
    using FriendSequence::FriendSequence;
    void PreCheck(Report report) override { Check(report, FriendDeals::ToAccept(Team(), teamId)); }
    void Execute(Report report) override {
        SendAndTell<GameRequest::AcceptFriendInvitation>(report, "commonstring.msg.acceptFriendInvitation",
                                                         [this](const auto&, int64_t now) {
            // With the inviter's team at hand it moves from one list to the other; the Ptr holds
            // on to it while it is in neither. Without it only the totals are put right: 5
            // inviters and 10 friends become 4 and 11.
            if (const Ptr<TeamSchema> inviter = Cache().InviterTeamsCache.FindData(teamId.View())) {
                Cache().InviterTeamsCache.RemoveData(teamId.View());
                Cache().FriendTeamsCache.AddData(inviter);
            } else {  // asked for later
                Cache().InviterTeamsCache.SetDataNumInServer(Cache().InviterTeamsCache.GetDataNumInServer() - 1);
                Cache().FriendTeamsCache.SetDataNumInServer(Cache().FriendTeamsCache.GetDataNumInServer() + 1);
            }
            Cache().RecommendedFriendTeamsCache.RemoveData(teamId.View());
            ChatDirectMessage::Send(ChatDirectMessage::MessageType::FriendAccepted, {teamId});
            // The account's side of the friendship is a deal of its own, stamped with the time
            // handed in with the answer; the other sequences here return an empty one.
            return FriendDeals::Accept(Team(), teamId, now);
        });
    }
};

class Reject final : public FriendSequence {
    using FriendSequence::FriendSequence;
    // Somebody who isn't among the cached inviters ends the flow with false and without a word,
    // even when `showMsg` is set.
    void PreCheck(Report report) override { report(Cache().InviterTeamsCache.FindData(teamId.View()) != nullptr); }
    void Execute(Report report) override {
        SendAndTell<GameRequest::RejectFriendInvitation>(report, "code.uirejectfriendinvitationcmd.2", [this](const auto&, int64_t) {
            Cache().InviterTeamsCache.RemoveData(teamId.View());
            FriendDeals::Reject(Team(), teamId);
            return Deal{};
        });
    }
    // Unlike the base, this answers false for quiet runs too.
    bool HandleError(GameResponseType) override { return false; }
};

class Remove final : public FriendSequence {
    using FriendSequence::FriendSequence;
    void PreCheck(Report report) override {
        // What is left of the waiting time decides: with two hours left the player hears the whole
        // delay and those two hours, and the flow ends; at zero or below it goes on.
        const int64_t left = FriendDeals::GetTimeToRemove(Team(), teamId, Now());
        const auto words = [](int64_t span) { return TimeFormatter::GetSpecifiedTimeString(span, 1); };
        if (left > 0) Tell(Localizer::LTFormat("code.removefriendsequence.1", words(TeamRows().removeFriendDelay), words(left)));
        report(left <= 0);
    }
    void Execute(Report report) override {
        SendAndTell<GameRequest::RemoveFriend>(report, "code.uiremovefriendcmd.2", [this](const auto&, int64_t) {
            Cache().FriendTeamsCache.RemoveData(teamId.View());
            ChatDirectMessage::Send(ChatDirectMessage::MessageType::FriendParted, {teamId});
            FriendDeals::Remove(Team(), teamId);
            return Deal{};
        });
    }
};

}  // namespace

void InviteFriendSequence::Run(const String& teamId, bool showMsg, Report callback) {
    // The callback is moved in just one of the two branches, as the first one returns. Accepting
    // has its own check and its own message, so the player hears of a new friend and not of an
    // invitation sent.
    if (Team().FindInviter(teamId.View())) return AcceptFriendInvitationSequence::Run(teamId, showMsg, std::move(callback));
    StartFlow<Invite>(std::move(callback), teamId, showMsg);
}
void AcceptFriendInvitationSequence::Run(const String& teamId, bool showMsg, Report callback) {
    StartFlow<Accept>(std::move(callback), teamId, showMsg);
}
void RejectFriendInvitationSequence::Run(const String& inviterId, bool showMsg, Report callback) {
    StartFlow<Reject>(std::move(callback), inviterId, showMsg);
}
void RemoveFriendSequence::Run(const String& friendTeamId, bool showMsg, Report callback) {
    StartFlow<Remove>(std::move(callback), friendTeamId, showMsg);
}

}  // namespace game

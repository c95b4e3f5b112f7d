/*
 * Lets a guild member invite friends who have no guild, or other teams found through the base
 * popup. Show requests the friends and lists the homeless ones; CanBeAsked tells who may be
 * invited, and Invite sends the invitation, writes a direct message and then syncs the members to
 * learn what came of it.
 */
#include "screens/guild/UIGuildInvitePopup.h"

#include "account/guild/GuildApi.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "screens/chat/ChatDirectMessage.h"
#include "screens/friend/FriendUtil.h"
#include "screens/guild/GuildRequestUtil.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/GuildRequests.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIGuildInvitePopup)

void UIGuildInvitePopup::Show() {
    auto* popup = UIPopupBase::Show<UIGuildInvitePopup>("Ui/Popup/Guild/GuildInvitePopup");
    if (!popup) return;
    popup->Begin();
    const GameClient::Glance glance;
    // The answer may arrive after the popup has been closed, so it is reached through a checked
    // reference.
    FriendUtil::RequestGetFriends([self = Ref(popup)] {
        if (self) self->ShowFriends();
    });
}
/// Not everybody can type what a friend's name is written in.
void UIGuildInvitePopup::ShowFriends() {
    List<Ptr<TeamSchema>> homeless = Empty;
    for (const auto& friendly : Session::Instance().TeamCache()->FriendTeamsCache.Datas())
        if (!GuildApi::IsValidObjectId(friendly->guildId.View())) homeless.push_back(friendly);
    ShowTeams(homeless);
}
bool UIGuildInvitePopup::CanBeAsked(const TeamSchema& team) const {
    // Somebody who has already applied can't be invited as well, and neither can a member of
    // another guild.
    const GuildSchema* house = Team().guild.get();
    return house && !GuildApi::IsFull(*house) && !GuildApi::HasApplicant(house, team._id.View()) &&
           !GuildApi::IsValidObjectId(team.guildId.View());
}
void UIGuildInvitePopup::Invite(const String& teamId, Func<void()> asked) const {
    // The id is copied because the callbacks run after this call has returned. The message goes
    // out once the server has answered the invitation.
    AskServer<GameRequest::SendGuildInvitation>({Team().guildId, teamId}, [id = teamId, asked] {
        ChatDirectMessage::Send(ChatDirectMessage::MessageType::HouseInvitation, {id});
        asked();
        // Some move in at once, and whoever was shown out just now has to wait: the house's record tells.
        GuildRequestUtil::RequestSync(GuildSyncUnit::Member, [id, asked](GuildRequestUtil::GuildSyncResult) {
            asked();  // that may have been the last bed
            const GuildSchema* house = Team().guild.get();
            // Membership is tested before the waiting time, so a team that moved in at once is
            // announced as such even if a cooldown is still reported.
            const int64_t rests = GuildApi::GetGuildRejoinTargetGuildRemainCooldown(house, id.View(), Now());
            if (GuildApi::HasMember(house, id.View())) GuildRequestUtil::LookedAgain();  // he stands among them behind this popup
            UIAlert::Show(GuildApi::HasMember(house, id.View()) ? Localizer::LT("code.guildviewcontextapplicant.4")
                          : rests > 0 ? Localizer::LTFormat("ui.guild.invitedlater", TimeFormatter::GetSpecifiedTimeString(rests, 2))
                                      : Localizer::LT("code.guildviewcontextapplicant.15"),
                          false);
        });
    });
}

}  // namespace game

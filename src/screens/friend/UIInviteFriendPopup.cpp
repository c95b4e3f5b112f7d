/*
 * Looks for companies by name and lets the player invite them. OnSummit checks the typed name and
 * asks the server; ShowTeams then fills the list, or SayWhyNobody empties it and gives a reason.
 * An element's invite goes through onInvite to Invite, and if that worked, the popup marks the
 * company and works out anew who else can be asked. WordsForOneself, CanBeAsked and Invite are
 * virtual, so a derived popup can keep the search and change what an invitation is.
 */
#include "screens/friend/UIInviteFriendPopup.h"

#include "account/social/FriendDeals.h"
#include "account/team/Session.h"
#include "engine/ui/UIInput.h"
#include "engine/ui/UILabel.h"
#include "screens/friend/FriendSequences.h"
#include "screens/friend/FriendUtil.h"
#include "screens/parts/team/UITeamInfo.h"
#include "server/AskServer.h"
#include "server/requests/FriendRequests.h"
#include "text/Localizer.h"
#include "text/StringUtil.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UITeamInviteInfo, infoTeam, switcherCanInviteAction, switcherCanBeAsked)
METHODS(UITeamInviteInfo, OnInvite, OnDetail)
MEMBERS(UITeamInviteListElem)
MEMBERS(UITeamInviteList)
MEMBERS(UIInviteFriendPopup, inputTeamName, listUser, switcherByFoundUser, switcherHasName, labelNotFoundUserReason)
METHODS(UIInviteFriendPopup, OnSummit, OnTyped)

void UITeamInviteInfo::OnRefresh() {
    if (!Source()) return;
    if (infoTeam && Source()->teamSchema) infoTeam->SetSource(Source()->teamSchema);
    if (switcherCanInviteAction) switcherCanInviteAction->Switch(!Source()->isAsked);
    Switch(switcherCanBeAsked, Source()->canBeAsked);
}
void UITeamInviteInfo::OnInvite() {
    if (onInvite && Source()) onInvite(Source());
}
void UITeamInviteInfo::OnDetail() {
    if (Source() && Source()->teamSchema) FriendUtil::ShowTeam(Source()->teamSchema->_id);
}

void UIInviteFriendPopup::Show() {
    if (auto* popup = UIPopupBase::Show<UIInviteFriendPopup>("Ui/Popup/Friend/InviteFriendPopup")) popup->Begin();
}

void UIInviteFriendPopup::SayWhyNobody(const char* key) {
    Switch(switcherByFoundUser, false);
    Write(labelNotFoundUserReason, Localizer::LT(key));
    if (listUser) listUser->Clear();
}

// Leaves out null teams and the player's own. When it returns false, nothing on screen has changed
// yet, so the caller has to follow with SayWhyNobody.
bool UIInviteFriendPopup::ShowTeams(const List<Ptr<TeamSchema>>& teams) {
    List<Ptr<UITeamInviteInfoSource>> sources = Empty;
    for (const auto& team : teams)
        if (team && team->_id != Team()._id)
            sources.push_back(std::make_shared<UITeamInviteInfoSource>(UITeamInviteInfoSource{team, team->guild, CanBeAsked(*team)}));
    if (sources.empty()) return false;
    switcherByFoundUser->Switch(true);
    // The callbacks hold a Ref and test it, because the answer to an invitation may come after the
    // popup is gone. The company is marked as asked even then.
    listUser->postProcessor = [self = Ref(this)](UITeamInviteListElem& element) {
        element.onInvite = [self](const Ptr<UITeamInviteInfoSource>& company) {
            if (!company->teamSchema) return UIAlert::Refuse("code.uiinvitefriendpopup.3");
            if (!self) return;
            self->Invite(company->teamSchema->_id, [self, company] {
                company->isAsked = true;
                if (!self) return;
                // One invitation can change what is allowed for the others, so each source is
                // judged again, not just the invited one. Their teamSchema can't be null: the loop
                // above took in no null teams.
                for (const auto& other : self->listUser->Sources()) other->canBeAsked = self->CanBeAsked(*other->teamSchema);
                self->listUser->Refresh();
            });
        };
    };
    listUser->SetSourceList(sources).Renew();
    return true;
}

void UIInviteFriendPopup::OnTyped() { Switch(switcherHasName, !StringUtil::Trimmed(inputTeamName->Text()).empty()); }

void UIInviteFriendPopup::OnSummit() {
    const TeamSchema& own = Team();
    const String name = StringUtil::Trimmed(inputTeamName->Text());
    if (name.empty()) return UIAlert::Refuse("code.uiinvitefriendpopup.1");
    // Only the full form, such as Name#12, is recognised here and answered without the server. The
    // bare own name is sent, and ShowTeams drops the player's company from the answer.
    if (name == Format("{0}#{1}", own.name, own.nameNo)) return SayWhyNobody(WordsForOneself());
    AskServer<GameRequest::FindNewFriends>(this, {name}, [this](const auto& answer) {
        // Has to come before ShowTeams, which copies each team's guild into its source.
        FriendUtil::Assemble(answer.teams, answer.actors, answer.guilds);
        // An empty answer means that nobody has the name; teams of which none could be shown mean
        // that the player found himself.
        if (!ShowTeams(answer.teams)) SayWhyNobody(answer.teams.empty() ? "code.uiinvitefriendpopup.2" : WordsForOneself());
    }, [this](GameResponseType type) {
        // That nobody has the name is an answer; a lost session isn't.
        const bool isAnswer = type == GameResponseType::SpecifiedError || type == GameResponseType::NotFound;
        if (isAnswer) SayWhyNobody("code.uiinvitefriendpopup.2");
        return isAnswer;
    });
}

// ToInvite gives something when there is an obstacle, so a company can be asked when it gives
// nothing.
bool UIInviteFriendPopup::CanBeAsked(const TeamSchema& team) const { return !FriendDeals::ToInvite(Team(), team._id); }
void UIInviteFriendPopup::Invite(const String& teamId, Func<void()> asked) const {
    InviteFriendSequence::Run(teamId, true, [asked](bool worked) {
        if (worked) asked();
    });
}

}  // namespace game

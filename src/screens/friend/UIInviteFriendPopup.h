/*
 * Declares the popup that looks for companies by name, and the list that shows those found. Each
 * element draws one UITeamInviteInfoSource and passes a press on its invite button to onInvite,
 * which the popup sets.
 */
#pragma once

#include "data/TeamRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UIInput;
}

namespace game {

class UITeamInfo;

/// A company that was looked for by its name, to be asked to come along.
struct UITeamInviteInfoSource {
    Ptr<TeamSchema> teamSchema;
    Ptr<GuildSchema> guildSchema;
    // canBeAsked says whether an invitation is possible at all and is renewed after each one that
    // worked; isAsked turns true once this company has been invited from the list.
    bool canBeAsked = true, isAsked = false;
};
class UITeamInviteInfo : public UIInfo<UITeamInviteInfoSource> {
    COMPONENT(UITeamInviteInfo, UIInfo<UITeamInviteInfoSource>)
public:
    void OnInvite();
    void OnDetail();
    // While it is unset, OnInvite does nothing.
    Func<void(const Ptr<UITeamInviteInfoSource>&)> onInvite;

protected:
    void OnRefresh() override;

private:
    Ref<UITeamInfo> infoTeam;
    Ptr<UISwitcherByBool> switcherCanInviteAction, switcherCanBeAsked;
};
class UITeamInviteListElem : public UITeamInviteInfo {
    COMPONENT(UITeamInviteListElem, UITeamInviteInfo)
public:
    using UITeamInviteInfo::SetSourceOnly;
    UISource<UITeamInviteInfoSource>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        // Tags set for the previous source are cleared before the element takes the next one.
        ResetTags();
        return UITeamInviteInfo::SetSourceOnly(source, param);
    }
};
class UITeamInviteList : public UIList<UITeamInviteListElem, UITeamInviteInfoSource> {
    COMPONENT(UITeamInviteList, UIList<UITeamInviteListElem, UITeamInviteInfoSource>)
};

/// Somebody is looked for by name, and asked to be a friend.
class UIInviteFriendPopup : public UIPopupBase {
    COMPONENT(UIInviteFriendPopup, UIPopupBase)
public:
    static void Show();
    void OnSummit();
    void OnTyped();

protected:
    void Begin() {
        // Opens in the state without results, with the same words that an empty name gets; OnTyped
        // then sets switcherHasName to match the input.
        SayWhyNobody("code.uiinvitefriendpopup.1");
        OnTyped();
    }
    /// False when nobody is left but the player himself.
    bool ShowTeams(const List<Ptr<TeamSchema>>& teams);
    virtual const char* WordsForOneself() const { return "code.uiinvitefriendpopup.4"; }
    virtual bool CanBeAsked(const TeamSchema& team) const;
    // An override must call asked only after the invitation worked, since that marks the company
    // as invited.
    virtual void Invite(const String& teamId, Func<void()> asked) const;

private:
    void SayWhyNobody(const char* key);

    Ref<UIInput> inputTeamName;
    Ref<UITeamInviteList> listUser;
    Ptr<UISwitcherByBool> switcherByFoundUser, switcherHasName;
    Ref<UILabel> labelNotFoundUserReason;
};

}  // namespace game

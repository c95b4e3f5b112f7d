#pragma once

#include "screens/friend/UIInviteFriendPopup.h"

namespace game {

/// Friends without a house, or who is looked for here, are asked to move in. Several may be, one after the other.
class UIGuildInvitePopup : public UIInviteFriendPopup {
    COMPONENT(UIGuildInvitePopup, UIInviteFriendPopup)
public:
    static void Show();

protected:
    const char* WordsForOneself() const override { return "code.uiguildinvitepopup.1"; }
    bool CanBeAsked(const TeamSchema& team) const override;
    void Invite(const String& teamId, Func<void()> asked) const override;

private:
    void ShowFriends();
};

}  // namespace game

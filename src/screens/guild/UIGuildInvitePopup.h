#pragma once

#include "screens/friend/UIInviteFriendPopup.h"

namespace game {

/// Who is looked for here is asked to move in. Several may be, one after the other.
class UIGuildInvitePopup : public UIInviteFriendPopup {
    COMPONENT(UIGuildInvitePopup, UIInviteFriendPopup)
public:
    static void Show();

protected:
    const char* WordsForOneself() const override { return "code.uiguildinvitepopup.1"; }
    void Invite(const String& teamId, Func<void()> asked) const override;
};

}  // namespace game

/*
 * Opens the popup from its prefab path and, if it came up with its tabs, starts on "Raid".
 */
#include "screens/friend/UIFriendCommonRewardPopup.h"

#include "engine/object/Members.h"

namespace game {

MEMBERS(UIFriendCommonRewardPopup, tabType)

void UIFriendCommonRewardPopup::Show() {
    auto* popup = UIPopupBase::Show<UIFriendCommonRewardPopup>("Ui/Popup/Friend/FriendCommonRewardPopup", nullptr);
    if (popup && popup->tabType) popup->tabType->Init("Raid");
}

}  // namespace game

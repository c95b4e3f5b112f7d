#pragma once

#include "ui/UIPopupBase.h"
#include "ui/UITab.h"

namespace game {

/// How friends share what raids and great bosses leave behind: a page for each.
class UIFriendCommonRewardPopup : public UIPopupBase {
    COMPONENT(UIFriendCommonRewardPopup, UIPopupBase)
public:
    static void Show();

private:
    Ref<UITabString> tabType;
};

}  // namespace game

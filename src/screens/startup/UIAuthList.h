#pragma once

#include "platform/Auth.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISwitcher.h"

namespace game {

struct UIAuthListElemParam : UIParam {
    SDK::Auth::AuthType curAuthType = SDK::Auth::AuthType::None;  // of the account that plays
};

/// A kind of account.
class UIAuthListElem : public UIInfo<SDK::Auth::AuthType> {
    COMPONENT(UIAuthListElem, UIInfo<SDK::Auth::AuthType>)
protected:
    void OnRefresh() override;

private:
    Ptr<UISwitcherByString> switcherByAuthType, switcherByCurAuthType;  // by the kind's name
};

class UIAuthList : public UIList<UIAuthListElem, SDK::Auth::AuthType> {
    COMPONENT(UIAuthList, UIList<UIAuthListElem, SDK::Auth::AuthType>)
public:
    /// All kinds that players of this region can choose on this device. A guest isn't offered to become one.
    static List<SDK::Auth::AuthType> Offered(SDK::Auth::AuthType current);
    void ShowOffered(SDK::Auth::AuthType current);
};

}  // namespace game

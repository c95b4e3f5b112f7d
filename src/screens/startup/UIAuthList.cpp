/*
 * Lists the ways to sign in that the player can choose from here. Offered() filters the kinds by
 * region, current sign-in and SDK, and ShowOffered() gives each element the current kind, by which
 * OnRefresh() sets its second switcher.
 */
#include "screens/startup/UIAuthList.h"

#include "core/GlobalSaveData.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "ui/OptionalParts.h"

namespace game {

using AuthType = SDK::Auth::AuthType;

MEMBERS(UIAuthListElem, switcherByAuthType, switcherByCurAuthType)
MEMBERS(UIAuthList)

void UIAuthListElem::OnRefresh() {
    const auto* param = dynamic_cast<const UIAuthListElemParam*>(Param().get());
    Switch(switcherByAuthType, FormatValue(Source()).Text());
    if (switcherByCurAuthType) switcherByCurAuthType->Switch(FormatValue(param ? param->curAuthType : AuthType::None).Text());
}

List<AuthType> UIAuthList::Offered(AuthType current) {
    const String region = GlobalSaveData::Instance().RegionId();
    List<AuthType> kinds = Empty;
    // The order here is the order of the list. For region "us" and a current Guest, at most
    // Google, Facebook, Line and Twitter remain.
    for (const AuthType kind :
         {AuthType::Google, AuthType::Facebook, AuthType::Naver, AuthType::Line, AuthType::Twitter, AuthType::Guest}) {
        const bool isElsewhere = kind == AuthType::Naver && region != "kr" && region != "kr2";
        const bool isOwn = kind == AuthType::Guest && current == AuthType::Guest;
        if (!isElsewhere && !isOwn && SDK::Auth::IsOffered(kind)) kinds.push_back(kind);
    }
    return kinds;
}

void UIAuthList::ShowOffered(AuthType current) {
    // Set before Renew(), so that the renewed elements get this kind; `current` is copied because
    // the function outlives the call.
    postProcessor = [current](UIAuthListElem& element) {
        const auto param = std::make_shared<UIAuthListElemParam>();
        param->curAuthType = current;
        element.SetParamOnly(param);
    };
    SetSourceList(Offered(current)).Renew();
}

}  // namespace game

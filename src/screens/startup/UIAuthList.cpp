#include "screens/startup/UIAuthList.h"

#include "core/GlobalSaveData.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"

namespace game {

using AuthType = SDK::Auth::AuthType;

MEMBERS(UIAuthListElem, switcherByAuthType, switcherByCurAuthType)
MEMBERS(UIAuthList)

void UIAuthListElem::OnRefresh() {
    const auto* param = dynamic_cast<const UIAuthListElemParam*>(Param().get());
    if (switcherByAuthType) switcherByAuthType->Switch(FormatValue(Source()).Text());
    if (switcherByCurAuthType) switcherByCurAuthType->Switch(FormatValue(param ? param->curAuthType : AuthType::None).Text());
}

void UIAuthList::ShowOffered(AuthType current) {
    const String region = GlobalSaveData::Instance().RegionId();
    List<AuthType> kinds = {AuthType::Google, AuthType::Facebook};
    if (region == "kr" || region == "kr2") kinds.push_back(AuthType::Naver);
    kinds.push_back(AuthType::Line);
    kinds.push_back(AuthType::Twitter);
    if (current != AuthType::Guest) kinds.push_back(AuthType::Guest);

    postProcessor = [current](UIAuthListElem& element) {
        const auto param = std::make_shared<UIAuthListElemParam>();
        param->curAuthType = current;
        element.SetParamOnly(param);
    };
    SetSourceList(kinds).Renew();
}

}  // namespace game

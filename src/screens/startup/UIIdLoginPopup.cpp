#include "screens/startup/UIIdLoginPopup.h"

#include "core/GlobalSaveData.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UIInput.h"
#include "screens/startup/LoginViewUtil.h"
#include "text/Localizer.h"
#include "text/TextValidator.h"
#include "ui/UINoticePopup.h"

namespace game {

MEMBERS(UIIdLoginPopup, inputId, inputPw)
METHODS(UIIdLoginPopup, OnLoginTeam)

void UIIdLoginPopup::Show(const Ptr<LoginContext>& context, Func<void(Ptr<TeamSchema>)> callback) {
    const auto team = std::make_shared<Ptr<TeamSchema>>();
    auto* popup = ShowFromResource<UIIdLoginPopup>("_Prefab/IdLoginPopup", [team, callback](UIPopupResult) { callback(*team); });
    if (!popup) return;
    popup->loginContext = context;
    popup->team = team;
    const GlobalSaveData& save = GlobalSaveData::Instance();
    popup->inputId->SetText(save.DevAuthId());
    popup->inputPw->SetText(save.DevAuthPw());
}

void UIIdLoginPopup::OnLoginTeam() {
    if (!PreCheck()) return;
    const Ref<UIIdLoginPopup> self = this;
    const String id = inputId->Text(), password = inputPw->Text();
    LoginViewUtil::RequestLoginTeam(loginContext, SDK::Auth::AuthType::Dev, id, password, Empty, Empty,
                                    [self, id, password](const Ptr<TeamSchema>& signedIn, bool) {
                                        if (!self || !signedIn) return;
                                        GlobalSaveData& save = GlobalSaveData::Instance();
                                        save.SetAuth(int32_t(SDK::Auth::AuthType::Dev), signedIn->_id);
                                        save.SetDevAuthId(id);
                                        save.SetDevAuthPw(password);
                                        *self->team = signedIn;
                                        self->Yes();
                                    });
}

bool UIIdLoginPopup::PreCheck() const {
    const auto isEmpty = [](const UIInput& input) { return input.Text().empty() || input.Text() == input.Placeholder(); };
    const char* wrong = isEmpty(*inputId)                                         ? "commonstring.msg.inputId"
                        : isEmpty(*inputPw)                                       ? "code.uiidloginpopup.2"
                        : !TextValidator::Instance().IsValidName(inputId->Text()) ? "code.uiidloginpopup.1"
                                                                                  : nullptr;
    if (wrong) UINoticePopup::Show(Localizer::LT(wrong));
    return !wrong;
}

}  // namespace game

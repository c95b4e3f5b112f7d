/*
 * Picks the question to ask after a failed connection: a built-in popup with a way to quit when
 * the login view has failed repeatedly, otherwise the general message with retry and no, its text
 * put together from the message and the code.
 */
#include "ui/UINetworkErrorPopup.h"

#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "text/Localizer.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UINetworkErrorPopup, android, ios)
METHODS(UINetworkErrorPopup, Exit)

UIPopupBase* UINetworkErrorPopup::ShowWithCode(const String& message, const String& code, UIPopupCallback callback) {
    // The counter comes last in the condition, so failures on other views don't count. The first
    // three give 1, 2 and 3 and fall through.
    if (ViewLoader::HasInstance() && ViewLoader::Instance().CurrentViewType() == ViewType::LoginView && ++*ErrorCounter > 3) {
        UINetworkErrorPopup* popup = ShowFromResource<UINetworkErrorPopup>("_Prefab/LoginNetworkErrorPopup", std::move(callback));
        if (popup && popup->android) popup->android->SetActive(true);
        if (popup && popup->ios) popup->ios->SetActive(false);
        return popup;
    }
    String text = message.empty() ? Localizer::LT("Error_NetworkRetry") : message;
    if (!code.empty()) text = Format("{0}\n({1})", text, code);
    return UIMessagePopup::Show(nullptr, text, Localizer::LT("PopupBtn_Retry"), UIMessagePopup::OwnNo, std::move(callback));
}

void UINetworkErrorPopup::Exit() { Application::Instance()->Quit(); }

}  // namespace game

#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/String.h"
#include "engine/object/Component.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
}

namespace game {

class UITeamInfo;

/// The options' page about the account: who plays, where, and everything that can be done with an account.
class UIOptionInfo : public Component {
    COMPONENT(UIOptionInfo, Component)
public:
    void CopyIdToClipboard();
    void ShowTerms();
    void BindTeam();
    void Logout();
    void DeleteTeam();
    void UseCoupon();
    void SelectLanguage();
    void ExitGame();
    void ShowCustomerSupportPopup();

    /// Puts a text where other programs can take it. Set by whoever has the window.
    static inline Func<void(const String&)> copy;

protected:
    void OnStart() override;

private:
    static bool CheckOnlineMode();
    void InvalidateAuthState();
    /// Who plays next on this device starts from the beginning.
    static void ForgetSignIn();

    Ref<UITeamInfo> infoTeam;
    Ref<GameObject> btnBindTeam;
    Ref<UILabel> labelServer, labelTimezone, labelGameVersion, labelId;
    Ptr<UISwitcherByString> switcherByAuthType;
    Ptr<UISwitcherByBool> switcherByUseGameService, switcherHasRegion;
};

}  // namespace game

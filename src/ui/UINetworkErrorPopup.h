#pragma once

#include "ui/UIPopupBase.h"

namespace game {

/// Asks whether to try again after the connection failed. On the login screen, where nothing works without a connection, the fourth
/// question and all later ones also offer to leave the game.
class UINetworkErrorPopup : public UIPopupBase {
    COMPONENT(UINetworkErrorPopup, UIPopupBase)
public:
    static UIPopupBase* Show(UIPopupCallback callback) { return ShowWithCode(nullptr, nullptr, std::move(callback)); }
    /// `message` empty: the usual one. `code` is shown below it.
    static UIPopupBase* ShowWithCode(const String& message, const String& code, UIPopupCallback callback);

    void Exit();

    static inline PerWorld<int32_t> ErrorCounter;

private:
    Ref<GameObject> android, ios;
};

}  // namespace game

#pragma once

#include "engine/object/Routine.h"
#include "screens/startup/AuthAccount.h"
#include "ui/UIPopupBase.h"

namespace game {

class UIAuthList;
class UIAuthListElem;

/// Moves the team that plays to another kind of account, so that a guest's team outlives his device. Nobody is signed out of the game.
class UIOptionAuthPopup : public UIPopupBase {
    COMPONENT(UIOptionAuthPopup, UIPopupBase)
public:
    /// Whether the team can move anywhere on this device. IDs outlive it already.
    static bool IsOffered();
    /// First asks the present account whether the team is still its own. Developers have nothing to move, and no answer comes.
    static void Show(UIPopupCallback callback);

    void OnSelectedAuthListElem(UIAuthListElem& element);

private:
    static Routine CheckCurrent(UIPopupCallback callback);
    static void ShowInternal(const AuthAccount& account, UIPopupCallback callback);
    Routine TryAuth(AuthAccount::AuthType type);
    Routine TakeOverGuest(AuthAccount guest, Ptr<TeamSchema> guestTeam);
    Routine Link(AuthAccount account);
    void ChangeAuthType(const AuthAccount& account);

    Ref<UIAuthList> listAuth;
    AuthAccount _old;
    bool _trying = false;
};

}  // namespace game

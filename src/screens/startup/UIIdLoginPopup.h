#pragma once

#include "screens/startup/AuthAccount.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UIInput;
}

namespace game {

struct LoginContext;
struct TeamSchema;

/// The login by id and password, which are kept for the next time. Whoever is new founds a company.
class UIIdLoginPopup : public UIPopupBase {
    COMPONENT(UIIdLoginPopup, UIPopupBase)
public:
    /// The signed-in team; null when the player has given up.
    static void Show(const Ptr<LoginContext>& context, Func<void(Ptr<TeamSchema>)> callback);
    void OnLoginTeam();
    void OnIdTyped();  // the password comes next

private:
    bool PreCheck() const;
    bool IsSureOfPassword(const AuthAccount& account);
    Routine SignIn(AuthAccount account);

    Ref<UIInput> inputId, inputPw;
    Ptr<LoginContext> loginContext;
    Ptr<Ptr<TeamSchema>> team;  // outlives the popup
    bool trying = false;
    String newId;          // nobody has it yet
    List<String> typedPw;  // what was typed for it
};

}  // namespace game

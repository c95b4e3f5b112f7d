#pragma once

#include "screens/startup/AuthAccount.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace game {

struct LoginContext;
struct TeamSchema;
class UIAuthList;
class UIAuthListElem;
class UILoginTeamInfo;

/// Turns an account into a signed-in team: with the one that this device knows, or as the player chooses. From here a team can also be
/// moved to another account.
class UIAuthLoginPopup : public UIPopupBase {
    COMPONENT(UIAuthLoginPopup, UIPopupBase)
public:
    using AuthType = SDK::Auth::AuthType;
    using Callback = Func<void(Ptr<TeamSchema>)>;  // null: nobody has signed in

    /// `autoLogin`: without asking, when this device knows the account. The work ends with its owner.
    static void Show(Component& owner, const Ptr<LoginContext>& context, bool autoLogin, Callback callback);

    void OnSelectedAuthListElem(UIAuthListElem& element);
    void OnChangeAuth();
    void OnLogout();
    /// Closing the list of accounts leads back to the account that was shown before it.
    void CheckWhenClose(UIPopupResult, Func<void(bool)> answer) override;

private:
    enum class State { Login, AuthInfo };  // the list of accounts, the current account

    /// The list of accounts; straight on where there is only the guest.
    static Routine Choose(Ptr<LoginContext> context, Callback callback);
    static Routine SignInAgain(Ptr<LoginContext> context, bool autoLogin, Callback callback);
    static void ShowInternal(const Ptr<LoginContext>& context, const AuthAccount& account, const Ptr<TeamSchema>& team, Callback callback);
    static void RequestLoginTeam(const Ptr<LoginContext>& context, const AuthAccount& account, const String& teamId, Callback callback);
    static void SelectAuthedTeam(const List<Ptr<TeamSchema>>& teams, const String& teamId, Callback callback);
    static Routine LoginExistingTeam(Ptr<LoginContext> context, AuthAccount account, Ptr<TeamSchema> team, Callback callback);

    /// Signs in with another kind of account and asks for its teams. Null: it came to nothing, and the player knows.
    static Routine AskTeams(AuthType type, Func<void(List<Ptr<TeamSchema>>)> callback);
    static Routine SignInWith(Ptr<LoginContext> context, AuthType type, Callback callback);

    void InvalidateState();
    Routine TryAuth(AuthType type);
    Routine Link(AuthAccount account, List<Ptr<TeamSchema>> teams);
    Routine LinkToGuest(AuthAccount guest, Ptr<TeamSchema> guestTeam);
    void Linked(const AuthAccount& account);
    void ChangeAuthType(const AuthAccount& account, const Ptr<TeamSchema>& team);

    Ref<UIAuthList> listAuth;
    Ref<GameObject> btnChangeAuth;
    Ptr<UISwitcherByString> switcherByState, switcherByInAuthState;
    Ref<UILoginTeamInfo> teamInfoInAuthInfoState;

    List<State> states;  // the last is shown
    Ptr<LoginContext> loginContext;
    AuthAccount current;  // None: there is none yet
    Ptr<TeamSchema> currentTeam;
    Ptr<Ptr<TeamSchema>> result;  // outlives the popup
    bool trying = false;
};

}  // namespace game

/*
 * Signs a team in through a chain of coroutines: a step passes its outcome on through a Reply or a
 * callback, and null means that it came to nothing. SignInAgain begins with the account type in
 * GlobalSaveData; with no usable one, or no team behind it, Choose takes over. The popup keeps a
 * stack of states, whose top InvalidateState draws from `current` and `currentTeam`. An account
 * picked from the list goes through TryAuth: without a current account it signs in, with one it
 * moves the current team over. A login, a move or a logout rewrites the saved account for the next
 * start.
 */
#include "screens/startup/UIAuthLoginPopup.h"

#include "core/GlobalSaveData.h"
#include "core/Reply.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "screens/startup/LoginViewUtil.h"
#include "screens/startup/UIAuthList.h"
#include "screens/startup/UILoginTeamInfo.h"
#include "screens/startup/UISelectTeamPopup.h"
#include "text/Localizer.h"
#include "ui/ProgressBlock.h"
#include "ui/UIMessagePopup.h"
#include "ui/UINoticePopup.h"

namespace game {

MEMBERS(UIAuthLoginPopup, listAuth, btnChangeAuth, switcherByState, switcherByInAuthState, teamInfoInAuthInfoState)
METHODS(UIAuthLoginPopup, OnSelectedAuthListElem, OnChangeAuth, OnLogout)

using SDK::Auth;
using Teams = List<Ptr<TeamSchema>>;

namespace {

String Text(const char* key) { return Localizer::LT(key); }

void Ask(const String& question, Func<void(UIPopupResult)> answer) {
    UIMessagePopup::Show(Empty, question, Empty, UIMessagePopup::OwnNo, std::move(answer));
}

/// Waits until the player has read it: the login may begin anew afterwards.
Routine Tell(String message) {
    // A Reply is handed over as the callback and then awaited for the value it was called with.
    // The routines below turn callback functions into steps in the same way.
    const Reply<UIPopupResult> read;
    UINoticePopup::Show(message, read);
    co_await read;
}

constexpr AuthAccount::TellError TellError = &LoginViewUtil::TellError;

}  // namespace

// ---- with the account that this device knows ----

void UIAuthLoginPopup::Show(Component& owner, const Ptr<LoginContext>& context, bool autoLogin, Callback callback) {
    owner.GetWorld().Start(owner, SignInAgain(context, autoLogin, std::move(callback)));
}

// Routines here take their parameters by value, since a reference could point to something gone
// after the first co_await.
Routine UIAuthLoginPopup::SignInAgain(Ptr<LoginContext> context, bool autoLogin, Callback callback) {
    GlobalSaveData& save = GlobalSaveData::Instance();
    const auto type = AuthType(save.AuthType());
    const bool isKnown = type != AuthType::None && type != AuthType::Dev;  // IDs have a form of their own
    // A saved guest is known, so after this sign-out it still goes on to Auth::SignIn below, while
    // None and Dev end in Choose.
    if (!isKnown || type == AuthType::Guest) Auth::SignOutOfProviders();
    if (!isKnown) {
        co_await Choose(context, callback);
        co_return;
    }
    const Reply<Auth::SignInResult> answered;
    {
        // The block lasts for the sign-in alone. The answer is awaited but not examined: an empty
        // account id is what counts as not signed in.
        const ProgressBlock block(Empty);
        Auth::SignIn(type, answered);
        co_await answered;
    }
    const AuthAccount account = AuthAccount::SignedIn(type);
    Teams teams = Empty;
    if (!account.id.empty()) {
        const Reply<Teams> owned;
        account.RequestTeams(TellError, owned);
        teams = co_await owned;
        // Null and empty differ. Null means that no list arrived, so the saved account stays for
        // another attempt; an empty list leads to the branch below, which forgets the account.
        if (teams.IsNull()) {
            callback(nullptr);
            co_return;
        }
    }
    if (teams.empty()) {  // not signed in, or without a team
        Auth::SignOut(type);
        save.ClearAuth();
        co_await Choose(context, callback);
        co_return;
    }
    const Reply<Ptr<TeamSchema>> chosen;
    // With several teams the saved id picks the one played last, so the player is asked only when
    // it is not among them.
    SelectAuthedTeam(teams, save.AuthTeamId(), chosen);
    const Ptr<TeamSchema> team = co_await chosen;
    if (!team) callback(nullptr);
    else if (autoLogin) co_await LoginExistingTeam(context, account, team, callback);
    else ShowInternal(context, account, team, callback);
}

// ---- as the player chooses ----

Routine UIAuthLoginPopup::Choose(Ptr<LoginContext> context, Callback callback) {
    // A list with one entry would be no choice, so a guest-only offer goes directly to the sign-in
    // and no popup is created.
    if (UIAuthList::Offered(AuthType::None) == List<AuthType>{AuthType::Guest}) co_await SignInWith(context, AuthType::Guest, callback);
    else ShowInternal(context, {}, nullptr, callback);
}

void UIAuthLoginPopup::ShowInternal(const Ptr<LoginContext>& context, const AuthAccount& account, const Ptr<TeamSchema>& team,
                                    Callback callback) {
    // Shared between the popup and its closing callback. It starts as null and is filled only by
    // TryAuth, so closing in another way reports null.
    const auto result = std::make_shared<Ptr<TeamSchema>>();
    auto* popup = ShowFromResource<UIAuthLoginPopup>("_Prefab/AuthLoginPopup", [result, callback](UIPopupResult) { callback(*result); });
    if (!popup) return;
    popup->result = result;
    popup->loginContext = context;
    popup->current = account;
    popup->currentTeam = team;
    popup->states = {account.type == AuthType::None ? State::Login : State::AuthInfo};
    // Comes last because it reads the states, the account and the team set above.
    popup->InvalidateState();
}

void UIAuthLoginPopup::InvalidateState() {
    // The stack must not be empty here; CheckWhenClose therefore redraws only when a state is
    // left.
    const bool showsAccount = states.back() == State::AuthInfo;
    if (switcherByState) switcherByState->Switch(showsAccount ? "AuthInfo" : "Login");
    if (!showsAccount) {
        if (listAuth) listAuth->ShowOffered(current.type);
        return;
    }
    // Without another kind to change to, the button would lead to an empty list.
    if (btnChangeAuth) btnChangeAuth->SetActive(!UIAuthList::Offered(current.type).empty());
    if (teamInfoInAuthInfoState) teamInfoInAuthInfoState->SetSource(currentTeam);
    if (switcherByInAuthState) switcherByInAuthState->Switch(FormatValue(current.type).Text());
}

// Closing takes one state off the stack. {AuthInfo, Login} becomes {AuthInfo}, which is redrawn,
// and the answer false keeps the popup open; {Login} becomes empty, and the answer true lets it
// close.
void UIAuthLoginPopup::CheckWhenClose(UIPopupResult, Func<void(bool)> answer) {
    if (!states.empty()) states.pop_back();
    const bool wasLast = states.empty();
    if (!wasLast) InvalidateState();
    answer(wasLast);
}

void UIAuthLoginPopup::OnSelectedAuthListElem(UIAuthListElem& element) {
    // While an attempt runs, further choices are dropped, so two sign-ins don't compete for
    // `current` and `result`.
    if (!trying) GetWorld().Start(*this, TryAuth(element.Source()));
}
void UIAuthLoginPopup::OnChangeAuth() {
    // `current` itself keeps its id and token: BindTeam is called on it later, when the team moves
    // to the new account.
    Auth::SignOut(current.type);
    states.push_back(State::Login);
    InvalidateState();
}
void UIAuthLoginPopup::OnLogout() {
    // The popup may be gone by the time the question is answered, so the reference is tested
    // before use.
    const Ref<UIAuthLoginPopup> self = this;
    Ask(Text("code.uiauthloginpopup.6"), [self](UIPopupResult answer) {
        if (answer != UIPopupResult::Yes || !self) return;
        self->ChangeAuthType({}, nullptr);
        self->Close();
    });
}

// The same list serves two purposes. With no current account the choice signs in and ends the
// popup; otherwise it names the account that the current team shall move to.
Routine UIAuthLoginPopup::TryAuth(AuthType type) {
    const AuthAccount::Turn turn(trying);
    if (current.type == AuthType::None) {
        const Reply<Ptr<TeamSchema>> signedIn;
        co_await SignInWith(loginContext, type, signedIn);
        *result = co_await signedIn;
        // `result` has to be set before this, because the callback given to ShowInternal reads it
        // on closing.
        if (*result) Close();  // else the player has been told, and may try another account
        co_return;
    }
    const Reply<Teams> owned;
    co_await AskTeams(type, owned);
    const Teams teams = co_await owned;
    // On null AskTeams has already told the player, and the current account stays as it was.
    if (!teams.IsNull()) co_await Link(AuthAccount::SignedIn(type), teams);
}

Routine UIAuthLoginPopup::AskTeams(AuthType type, Func<void(Teams)> callback) {
    const Reply<Auth::SignInResult> answered;
    AuthAccount::SignIn(type, answered);
    // Just Failed stops here; with another answer the teams are requested. On either path the
    // messages are read before the callback runs, so the caller can go on at once.
    if (co_await answered == Auth::SignInResult::Failed) {
        co_await Tell(Text("code.uiauthloginpopup.3") + "\n\n" + Auth::GetLastMessage());
        callback(nullptr);
        co_return;
    }
    const Reply<Teams> owned;
    AuthAccount::SignedIn(type).RequestTeams(TellError, owned);
    const Teams teams = co_await owned;
    if (teams.IsNull()) co_await Tell(Text("code.uiauthloginpopup.2"));
    callback(teams);
}

// An account with teams logs in to one of them; an account without any goes on to a login that
// names no team. Both branches answer the same Reply, awaited once at the end.
Routine UIAuthLoginPopup::SignInWith(Ptr<LoginContext> context, AuthType type, Callback callback) {
    const Reply<Teams> owned;
    co_await AskTeams(type, owned);
    const Teams teams = co_await owned;
    if (teams.IsNull()) {
        callback(nullptr);
        co_return;
    }
    const AuthAccount account = AuthAccount::SignedIn(type);
    const Reply<Ptr<TeamSchema>> signedIn;
    if (!teams.empty()) {
        const Reply<Ptr<TeamSchema>> chosen;
        SelectAuthedTeam(teams, Empty, chosen);
        // Giving up the choice yields a null team, which LoginExistingTeam turns into a sign-out
        // and a null answer.
        co_await LoginExistingTeam(context, account, co_await chosen, signedIn);
    } else {
        if (type == AuthType::Guest) {
            const Reply<UIPopupResult> warned;
            // Whoever has signed out may take the way in for the way back.
            const String known = GlobalSaveData::Instance().DevAuthId();
            // The question differs when an ID login is saved on this device: it then names that
            // ID.
            Ask(known.empty() ? Text("code.uiauthloginpopup.4") : Localizer::LTFormat("ui.auth.newbeside", known), warned);
            if (co_await warned != UIPopupResult::Yes) {
                Auth::SignOut(type);
                callback(nullptr);
                co_return;
            }
        }
        RequestLoginTeam(context, account, Empty, signedIn);
    }
    callback(co_await signedIn);
}

/// Moves the current team to another account.
Routine UIAuthLoginPopup::Link(AuthAccount account, Teams teams) {
    // Three cases: an account without teams takes the current one, for a guest after a warning; a
    // guest with a team must give that up first; another account with teams is refused.
    if (teams.empty()) {
        if (account.type == AuthType::Guest) {
            const Reply<UIPopupResult> warned;
            Ask(Text("code.uiauthloginpopup.7"), warned);
            if (co_await warned != UIPopupResult::Yes) {
                Auth::SignOut(account.type);
                co_return;
            }
        }
        const Reply<bool> bound;
        // The request is made by the old account, which still holds the team. `current` changes in
        // Linked, after success.
        current.BindTeam(currentTeam->_id, account, TellError, bound);
        if (co_await bound) Linked(account);
        else Auth::SignOut(account.type);
    } else if (account.type == AuthType::Guest) {
        co_await LinkToGuest(account, teams[0]);
    } else {
        Auth::SignOut(account.type);
        bool isOwn = false;
        // Tells apart an account that already has this very team from one with a different team;
        // the latter message names the level and name of its first team.
        for (const Ptr<TeamSchema>& team : teams) isOwn |= team->_id == currentTeam->_id;
        UINoticePopup::Show(isOwn ? Text("code.uiauthloginpopup.9")
                                  : Format(Text("code.uiauthloginpopup.10"), teams[0]->level, teams[0]->name));
    }
}

/// The guest's own team gives way to the current one.
Routine UIAuthLoginPopup::LinkToGuest(AuthAccount guest, Ptr<TeamSchema> guestTeam) {
    const Reply<UIPopupResult> agreed;
    Ask(Format(Text("code.uiauthloginpopup.8"), guestTeam->level, guestTeam->name, currentTeam->level, currentTeam->name), agreed);
    if (co_await agreed == UIPopupResult::Yes) {
        const Reply<bool> released, bound;
        // Binding to an empty account releases the guest's team. This comes before the second
        // request, so that the guest is free when the current team is bound to it.
        guest.BindTeam(guestTeam->_id, {}, TellError, released);
        if (co_await released) {
            current.BindTeam(currentTeam->_id, guest, TellError, bound);
            if (co_await bound) {
                Linked(guest);
                co_return;
            }
        }
    }
    // A refusal, a failed release and a failed binding all arrive here; `current` has not been
    // touched.
    Auth::SignOut(AuthType::Guest);
}

void UIAuthLoginPopup::Linked(const AuthAccount& account) {
    // Comes first, because InvalidateState draws the new account from `current`.
    ChangeAuthType(account, currentTeam);
    states.pop_back();
    InvalidateState();
}

void UIAuthLoginPopup::ChangeAuthType(const AuthAccount& account, const Ptr<TeamSchema>& team) {
    // Signing out by type would also end the new account's session if both were of the same kind.
    // It must precede the assignment below, which overwrites the old type.
    if (current.type != account.type) Auth::SignOut(current.type);
    // After a logout this saves None and no team, which sends the next SignInAgain to Choose.
    GlobalSaveData::Instance().SetAuth(int32_t(account.type), team ? team->_id : String(Empty));
    current = account;
    currentTeam = team;
}

// ---- requests ----

void UIAuthLoginPopup::RequestLoginTeam(const Ptr<LoginContext>& context, const AuthAccount& account, const String& teamId,
                                        Callback callback) {
    LoginViewUtil::RequestLoginTeam(context, account.type, account.id, account.token, teamId, Empty,
                                    [callback, type = account.type](const Ptr<TeamSchema>& team, bool) {
        // Saved before the callback and only on success, so a failed login leaves the earlier
        // account in place.
        if (team) GlobalSaveData::Instance().SetAuth(int32_t(type), team->_id);
        callback(team);
    });
}

void UIAuthLoginPopup::SelectAuthedTeam(const Teams& teams, const String& teamId, Callback callback) {
    // A single team is taken whatever `teamId` says. With teams A and B, the id B answers B at
    // once, while an unknown id C opens the popup. Callers make sure that the list isn't empty.
    if (teams.size() == 1) return callback(teams[0]);
    for (const Ptr<TeamSchema>& team : teams)
        if (team->_id == teamId) return callback(team);
    UISelectTeamPopup::Show(teams, std::move(callback));
}

Routine UIAuthLoginPopup::LoginExistingTeam(Ptr<LoginContext> context, AuthAccount account, Ptr<TeamSchema> team, Callback callback) {
    if (!team) {
        Auth::SignOut(account.type);
        callback(nullptr);
        co_return;
    }
    const Reply<String> chosen;
    co_await AuthAccount::Recover(account, team, TellError, chosen);
    const String teamId = co_await chosen;
    // The login uses the id that Recover answers, not the one of the team passed in; null ends the
    // attempt.
    if (teamId.IsNull()) callback(nullptr);
    else RequestLoginTeam(context, account, teamId, callback);
}

}  // namespace game

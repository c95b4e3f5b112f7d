/*
 * Signs the player in to a team, first with the saved account and otherwise through a popup that
 * lists the ways to sign in. SignInAgain signs in, fetches the account's teams and picks one, then
 * either logs in at once or opens the popup. In the popup, TryAuth does the same for the way the
 * player picked, and either logs in or links the new account to the current team. The popup keeps
 * a stack of states whose top is shown, and `current` with `currentTeam` as what a link starts
 * from. The caller's callback gets the team, or null when there was no login.
 */
#include "startup/UIAuthLoginPopup.h"

#include "core/GlobalSaveData.h"
#include "core/Reply.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "server/GameClient.h"
#include "server/requests/TeamRequests.h"
#include "startup/LoginViewUtil.h"
#include "startup/UIAuthCancelPopup.h"
#include "startup/UIAuthList.h"
#include "startup/UILoginTeamInfo.h"
#include "startup/UISelectTeamPopup.h"
#include "team/ServerBulkDatas.h"
#include "ui/ProgressBlock.h"
#include "ui/UIMessagePopup.h"
#include "ui/UINoticePopup.h"

namespace game {

MEMBERS(UIAuthLoginPopup, listAuth, switcherByState, switcherByInAuthState, teamInfoInAuthInfoState)
METHODS(UIAuthLoginPopup, OnSelectedAuthListElem, OnChangeAuth, OnLogout)

using SDK::Auth;
using Teams = List<Ptr<TeamSchema>>;

namespace {

String Text(const char* key) { return Localizer::LT(key); }

void Ask(const String& question, Func<void(UIPopupResult)> answer) {
    UIMessagePopup::Show(Empty, question, Empty, UIMessagePopup::OwnNo, std::move(answer));
}

}  // namespace

// ---- with the account that this device knows ----

void UIAuthLoginPopup::Show(Component& owner, const Ptr<LoginContext>& context, bool autoLogin, Callback callback) {
    owner.GetWorld().Start(owner, SignInAgain(context, autoLogin, std::move(callback)));
}

Routine UIAuthLoginPopup::SignInAgain(Ptr<LoginContext> context, bool autoLogin, Callback callback) {
    GlobalSaveData& save = GlobalSaveData::Instance();
    const auto type = AuthType(save.AuthType());
    if (type == AuthType::None || type == AuthType::Guest) Auth::SignOutOfProviders();
    if (type == AuthType::None) {
        ShowInternal(context, {}, nullptr, callback);
        co_return;
    }
    // A Reply is handed over as the callback and then awaited, which turns a call with a callback
    // into a step of the routine.
    const Reply<Auth::SignInResult> answered;
    {
        // The block lasts to the end of this scope: it is there while the sign-in runs and gone
        // before the teams are requested or a popup opens.
        const ProgressBlock block(Empty);
        Auth::SignIn(type, answered);
        co_await answered;
    }
    const Account account = Account::SignedIn(type);
    Teams teams = Empty;
    // The sign-in's result isn't looked at; an account without an id tells that it failed. Such an
    // account skips the request, so `teams` stays empty and the branch for empty teams below takes
    // it.
    if (!account.id.empty()) {
        const Reply<Teams> owned;
        RequestAuthedTeams(account, owned);
        teams = co_await owned;
        // Null means that the request failed, an empty list that the account has no team. After a
        // failure the saved account is kept for another try, while an empty list clears it.
        if (teams.IsNull()) {
            callback(nullptr);
            co_return;
        }
    }
    if (teams.empty()) {  // not signed in, or without a team
        Auth::SignOut(type);
        save.ClearAuth();
        ShowInternal(context, {}, nullptr, callback);
        co_return;
    }
    const Reply<Ptr<TeamSchema>> chosen;
    // The team saved at the last login is taken without asking. The player has to choose only when
    // there are several teams and that one isn't among them.
    SelectAuthedTeam(teams, save.AuthTeamId(), chosen);
    const Ptr<TeamSchema> team = co_await chosen;
    if (!team) callback(nullptr);
    else if (autoLogin) co_await LoginExistingTeam(context, account, team, callback);
    else ShowInternal(context, account, team, callback);
}

// ---- as the player chooses ----

void UIAuthLoginPopup::ShowInternal(const Ptr<LoginContext>& context, const Account& account, const Ptr<TeamSchema>& team,
                                    Callback callback) {
    // The popup and its close callback share this cell. Finish writes the team into it, so a popup
    // closed in any other way reports null.
    const auto result = std::make_shared<Ptr<TeamSchema>>();
    auto* popup = ShowFromResource<UIAuthLoginPopup>("_Prefab/AuthLoginPopup", [result, callback](UIPopupResult) { callback(*result); });
    if (!popup) return;
    popup->result = result;
    popup->loginContext = context;
    popup->current = account;
    popup->currentTeam = team;
    // Without an account the stack starts at the list of sign-ins, and with one at the account's
    // own page.
    popup->states = {account.type == AuthType::None ? State::Login : State::AuthInfo};
    popup->InvalidateState();
}

// Shows the top of the stack, so it has to be called after each change of `states`, `current` or
// `currentTeam`, and never with an empty stack.
void UIAuthLoginPopup::InvalidateState() {
    const bool showsAccount = states.back() == State::AuthInfo;
    if (switcherByState) switcherByState->Switch(showsAccount ? "AuthInfo" : "Login");
    if (!showsAccount) {
        if (listAuth) listAuth->ShowOffered(current.type);
        return;
    }
    if (teamInfoInAuthInfoState) teamInfoInAuthInfoState->SetSource(currentTeam);
    if (switcherByInAuthState) switcherByInAuthState->Switch(FormatValue(current.type).Text());
}

// A close request takes off one state. From {AuthInfo, Login} it goes back to AuthInfo and refuses
// the close; from a single state it leaves the stack empty and lets the popup go.
void UIAuthLoginPopup::CheckWhenClose(UIPopupResult, Func<void(bool)> answer) {
    states.pop_back();
    const bool wasLast = states.empty();
    if (!wasLast) InvalidateState();
    answer(wasLast);
}

void UIAuthLoginPopup::OnSelectedAuthListElem(UIAuthListElem& element) {
    // `trying` is set for as long as TryAuth runs, so a second choice in that time is ignored.
    if (!trying) GetWorld().Start(*this, TryAuth(element.Source()));
}
void UIAuthLoginPopup::OnChangeAuth() {
    // The provider is signed out, but `current` and `currentTeam` stay. TryAuth sees from them
    // that it has to link, and BindTeam sends the id and token of `current`.
    Auth::SignOut(current.type);
    states.push_back(State::Login);
    InvalidateState();
}
void UIAuthLoginPopup::OnLogout() {
    const Ref<UIAuthLoginPopup> self = this;
    Ask(Text("code.uiauthloginpopup.6"), [self](UIPopupResult answer) {
        // The popup may be gone by the time the question is answered, so the Ref is checked before
        // use.
        if (answer != UIPopupResult::Yes || !self) return;
        // Saves an empty account and no team. `result` stays null, and that is what the caller
        // gets once the popup closes.
        self->ChangeAuthType({}, nullptr);
        self->Close();
    });
}

Routine UIAuthLoginPopup::TryAuth(AuthType type) {
    // Clears the flag in its destructor, so each of the many co_returns below lets the player
    // choose again.
    struct Turn {
        bool& flag;
        explicit Turn(bool& f) : flag(f) { flag = true; }
        ~Turn() { flag = false; }
    } const turn(trying);

    const Reply<Auth::SignInResult> answered;
    if (type == AuthType::Guest) {
        Auth::SignIn(type, answered);
    } else {
        const Ref<UIAuthCancelPopup> waiting = UIAuthCancelPopup::Show([type](UIPopupResult result) {
            // Cancel only tells the provider. The routine goes on waiting for the answer of SignIn
            // itself.
            if (result == UIPopupResult::Cancel) Auth::Cancel(type);
        });
        const Func<void(Auth::SignInResult)> answer = answered;
        Auth::SignIn(type, [waiting, answer](Auth::SignInResult result) {
            // The player may have closed this popup already by cancelling. It goes before the
            // answer is passed on, so it doesn't lie over what the routine shows next.
            if (waiting) waiting->Close();
            answer(result);
        });
    }
    if (co_await answered == Auth::SignInResult::Failed) {
        UINoticePopup::Show(Text("code.uiauthloginpopup.3") + "\n\n" + Auth::GetLastMessage());
        co_return;
    }
    const Account account = Account::SignedIn(type);
    const Reply<Teams> owned;
    RequestAuthedTeams(account, owned);
    const Teams teams = co_await owned;
    if (teams.IsNull()) {
        UINoticePopup::Show(Text("code.uiauthloginpopup.2"));
        co_return;
    }
    // With an account in place, the new sign-in is to be linked to its team; without one, it is a
    // plain login.
    const bool links = current.type != AuthType::None;

    // An account without teams is free to take the current team, or to log in with no team named.
    // A guest is asked first, with a different question for linking and for logging in.
    if (teams.empty()) {
        if (type == AuthType::Guest) {
            const Reply<UIPopupResult> warned;
            Ask(Text(links ? "code.uiauthloginpopup.7" : "code.uiauthloginpopup.4"), warned);
            if (co_await warned != UIPopupResult::Yes) {
                Auth::SignOut(type);
                co_return;
            }
        }
        if (links) {
            const Reply<bool> bound;
            BindTeam(current, currentTeam->_id, account, bound);
            // `current` changes only after the server has agreed. On a failure the new account is
            // signed out and the popup stays as it was.
            if (co_await bound) Linked(account);
            else Auth::SignOut(type);
        } else {
            const Reply<Ptr<TeamSchema>> signedIn;
            RequestLoginTeam(loginContext, account, Empty, signedIn);
            Finish(account, co_await signedIn);
        }
        co_return;
    }

    if (!links) {
        // Two replies are needed, because LoginExistingTeam may end before the server has answered
        // the login. It answers `signedIn` with null when no team was chosen, so Finish is reached
        // then too.
        const Reply<Ptr<TeamSchema>> chosen, signedIn;
        SelectAuthedTeam(teams, Empty, chosen);
        co_await LoginExistingTeam(loginContext, account, co_await chosen, signedIn);
        Finish(account, co_await signedIn);
    } else if (type == AuthType::Guest) {
        // Only the first of the guest's teams is looked at.
        co_await LinkToGuest(account, teams[0]);
    } else {
        // Any other account that already has teams can't be linked. It is signed out again, and
        // the notice depends on whether one of its teams is the current one.
        Auth::SignOut(type);
        bool isOwn = false;
        for (const Ptr<TeamSchema>& team : teams) isOwn |= team->_id == currentTeam->_id;
        UINoticePopup::Show(isOwn ? Text("code.uiauthloginpopup.9")
                                  : Format(Text("code.uiauthloginpopup.10"), teams[0]->level, teams[0]->name));
    }
}

/// The guest's own team gives way to the current one.
Routine UIAuthLoginPopup::LinkToGuest(Account guest, Ptr<TeamSchema> guestTeam) {
    const Reply<UIPopupResult> agreed;
    Ask(Format(Text("code.uiauthloginpopup.8"), guestTeam->level, guestTeam->name, currentTeam->level, currentTeam->name), agreed);
    if (co_await agreed == UIPopupResult::Yes) {
        const Reply<bool> released, bound;
        // An empty target account takes the team off the guest. The current team is bound to the
        // guest only after this has succeeded.
        BindTeam(guest, guestTeam->_id, {}, released);
        if (co_await released) {
            BindTeam(current, currentTeam->_id, guest, bound);
            if (co_await bound) {
                Linked(guest);
                co_return;
            }
        }
    }
    // Reached when the player declines or a request fails; success has returned above and keeps
    // the guest signed in.
    Auth::SignOut(AuthType::Guest);
}

void UIAuthLoginPopup::Linked(const Account& account) {
    // The new account has to be in place before InvalidateState reads it. The pop removes the
    // Login state that OnChangeAuth put above AuthInfo.
    ChangeAuthType(account, currentTeam);
    states.pop_back();
    InvalidateState();
}

void UIAuthLoginPopup::Finish(const Account& account, const Ptr<TeamSchema>& team) {
    if (!team) return;  // the player has been told, and may try another account
    // This is what SignInAgain reads the next time to sign in and to find the team again.
    GlobalSaveData::Instance().SetAuth(int32_t(account.type), team->_id);
    *result = team;
    // `result` has to be filled before this, since closing passes it to the caller.
    Close();
}

void UIAuthLoginPopup::ChangeAuthType(const Account& account, const Ptr<TeamSchema>& team) {
    // When both accounts are of one type, signing out would end the session that has just begun.
    if (current.type != account.type) Auth::SignOut(current.type);
    GlobalSaveData::Instance().SetAuth(int32_t(account.type), team ? team->_id : String(Empty));
    current = account;
    currentTeam = team;
}

// ---- requests ----

void UIAuthLoginPopup::RequestAuthedTeams(const Account& account, Func<void(Teams)> callback) {
    using Answer = GameRequest::GetTeamsByAuthId::ResponseData;
    GameRequest::GetTeamsByAuthId::Request({int32_t(account.type), account.id},
                                           [callback](GameResponseType type, const Ptr<Answer>& answer) {
                                               // On an error the callback goes to the handler as
                                               // its last argument, and null reaches the caller
                                               // when the handler runs it.
                                               if (type != GameResponseType::OK)
                                                   return LoginViewUtil::LoginGameRequestErrorHandler(
                                                       type, GameClient::Instance().LastErrMsg(), false, [callback] { callback(nullptr); });
                                               // Starts empty and not null, since null is the sign
                                               // of a failed request. An OK without an answer thus
                                               // counts as having no teams.
                                               Teams teams = Empty;
                                               for (const Ptr<TeamSchema>& team : answer ? answer->teams : Teams()) {
                                                   TeamSchema::ServerBulkDatas known;
                                                   // The actors come once for all teams, so each team
                                                   // is handed the whole set.
                                                   known.actors = answer->actors;
                                                   team->SetupServerBulkDatas(known);
                                                   teams.push_back(team);
                                               }
                                               callback(teams);
                                               return true;
                                           });
}

void UIAuthLoginPopup::RequestLoginTeam(const Ptr<LoginContext>& context, const Account& account, const String& teamId, Callback callback) {
    LoginViewUtil::RequestLoginTeam(context, account.type, account.id, account.token, teamId, Empty,
                                    [callback](const Ptr<TeamSchema>& team, bool) { callback(team); });
}

void UIAuthLoginPopup::SelectAuthedTeam(const Teams& teams, const String& teamId, Callback callback) {
    // A single team is taken even if its id isn't the one asked for.
    if (teams.size() == 1) return callback(teams[0]);
    for (const Ptr<TeamSchema>& team : teams)
        if (team->_id == teamId) return callback(team);
    UISelectTeamPopup::Show(teams, std::move(callback));
}

Routine UIAuthLoginPopup::LoginExistingTeam(Ptr<LoginContext> context, Account account, Ptr<TeamSchema> team, Callback callback) {
    // No team means that the player chose none, so the account is signed out and the caller gets
    // null.
    if (!team) {
        Auth::SignOut(account.type);
        callback(nullptr);
        co_return;
    }
    // A team marked as deleted needs a decision first. Yes goes straight on to the login request,
    // No has to release the team from the account before it, and any other answer ends with null
    // and sends nothing.
    if (team->deletedAt > 0) {
        const Reply<UIPopupResult> recovered;
        UIRecoverTeamPopup::Show(*team, recovered);
        const UIPopupResult answer = co_await recovered;
        if (answer != UIPopupResult::Yes && answer != UIPopupResult::No) {
            callback(nullptr);
            co_return;
        }
        if (answer == UIPopupResult::No) {
            const Reply<bool> released;
            BindTeam(account, team->_id, {}, released);
            if (!co_await released) {
                Auth::SignOut(account.type);
                callback(nullptr);
                co_return;
            }
        }
    }
    RequestLoginTeam(context, account, team->_id, callback);
}

// Moves a team from one account to another, or off `from` when `to` is empty. Each account is sent
// with its token.
void UIAuthLoginPopup::BindTeam(const Account& from, const String& teamId, const Account& to, Func<void(bool)> callback) {
    GameRequest::BindTeam::Request({int32_t(from.type), from.id, from.token, teamId, int32_t(to.type), to.id, to.token},
                                   [callback](GameResponseType type, const auto&) {
                                       // The caller hears of a failure before the error handler is
                                       // called, so a waiting routine needn't depend on what the
                                       // handler does.
                                       callback(type == GameResponseType::OK);
                                       return type == GameResponseType::OK ||
                                              LoginViewUtil::LoginGameRequestErrorHandler(type, GameClient::Instance().LastErrMsg(), false);
                                   });
}

}  // namespace game

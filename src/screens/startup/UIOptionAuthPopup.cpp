/*
 * Moves the playing team from one account to another. Show starts CheckCurrent, which signs in to
 * the present account and opens the popup if that account still lists the team. A choice in the
 * list runs TryAuth, which signs in to the next account, asks for its teams and then links, asks
 * through TakeOverGuest, or refuses. Link binds the team, and on success the new account is saved
 * and the popup closes. _old is the account that holds the team, and the bind request goes out
 * through it.
 */
#include "screens/startup/UIOptionAuthPopup.h"

#include "account/team/Session.h"
#include "core/GlobalSaveData.h"
#include "core/Reply.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "screens/startup/UIAuthList.h"
#include "text/Localizer.h"
#include "ui/ProgressBlock.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/UINoticePopup.h"

namespace game {

MEMBERS(UIOptionAuthPopup, listAuth)
METHODS(UIOptionAuthPopup, OnSelectedAuthListElem)

using SDK::Auth;
using AuthType = Auth::AuthType;
using Teams = List<Ptr<TeamSchema>>;

namespace {

String Text(const char* key) { return Localizer::LT(key); }

/// The team goes on playing whatever its accounts say.
bool TellError(GameResponseType type, Func<void()> read) {
    const String message = GameClient::BuildResponseErrorMessage(type, GameClient::Instance().LastErrMsg());
    UINoticePopup::Show(message, [read](UIPopupResult) {
        if (read) read();
    });
    return true;
}
/// What was moved tells its own failure.
bool IsTold(GameResponseType, Func<void()>) { return true; }

bool HasCurrentTeam(const Teams& teams) {
    for (const Ptr<TeamSchema>& team : teams)
        if (team->_id == Team()._id) return true;
    return false;
}

}  // namespace

// ---- the present account ----

bool UIOptionAuthPopup::IsOffered() {
    const auto type = AuthType(GlobalSaveData::Instance().AuthType());
    return type != AuthType::None && type != AuthType::Dev && !UIAuthList::Offered(type).empty();
}

void UIOptionAuthPopup::Show(UIPopupCallback callback) {
    if (!IsOffered()) return;
    // The check runs on the topmost popup because this one does not exist yet. With nothing
    // offered or no popup open, the callback is never called.
    if (UIPopupBase* below = UIPopupBase::GetLastPopup()) below->GetWorld().Start(*below, CheckCurrent(std::move(callback)));
}

Routine UIOptionAuthPopup::CheckCurrent(UIPopupCallback callback) {
    const auto type = AuthType(GlobalSaveData::Instance().AuthType());
    if (type == AuthType::Guest) Auth::SignOutOfProviders();
    const Reply<Auth::SignInResult> answered;
    {
        // Lives to the end of this scope, so it covers the sign-in but not the request for teams.
        const ProgressBlock block(Text("code.loginview_sdk.8"));
        Auth::SignIn(type, answered);
        co_await answered;
    }
    const AuthAccount account = AuthAccount::SignedIn(type);
    const char* failure = "code.uioptionauthpopup.4";
    if (co_await answered == Auth::SignInResult::Ok) {
        const Reply<Teams> owned;
        account.RequestTeams(TellError, owned);
        const Teams teams = co_await owned;
        if (HasCurrentTeam(teams)) {
            ShowInternal(account, callback);
            co_return;
        }
        // A list without the team gets its own message; when no list came, the general one stays.
        if (!teams.IsNull()) failure = "code.uioptionauthpopup.9";
        // The sign-in worked but the popup will not open, so the account is signed out again in
        // both cases.
        Auth::SignOut(type);
    }
    UINoticePopup::Show(Text(failure), [callback](UIPopupResult) { callback(UIPopupResult::Close); });
}

void UIOptionAuthPopup::ShowInternal(const AuthAccount& account, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIOptionAuthPopup>("Ui/Popup/OptionAuthPopup", std::move(callback));
    if (!popup) return;
    // Must be set before the player can choose, since TryAuth compares with it and Link binds
    // through it.
    popup->_old = account;
    if (popup->listAuth) popup->listAuth->ShowOffered(account.type);
}

// ---- the next one ----

void UIOptionAuthPopup::OnSelectedAuthListElem(UIAuthListElem& element) {
    if (!_trying) GetWorld().Start(*this, TryAuth(element.Source()));
}

Routine UIOptionAuthPopup::TryAuth(AuthType type) {
    // Lives as long as the routine, through early returns and the awaited Link and TakeOverGuest,
    // so a second choice is ignored until the whole attempt is over.
    const AuthAccount::Turn turn(_trying);

    if (type == AuthType::Line && _old.type == AuthType::Line) {  // that company would only answer with the same account again
        UIAlert::Show(Text("code.uioptionauthpopup.10"));
        co_return;
    }
    // For another account of the same kind the present token has to go first, or the sign-in would
    // start with it still there.
    if (type == _old.type && !Auth::GetAuthToken(type).empty()) Auth::SignOut(type);

    const Reply<Auth::SignInResult> answered;
    AuthAccount::SignIn(type, answered);
    if (co_await answered == Auth::SignInResult::Failed) {
        UINoticePopup::Show(Text("code.uioptionauthpopup.3") + "\n\n" + Auth::GetLastMessage());
        co_return;
    }
    const AuthAccount account = AuthAccount::SignedIn(type);
    const Reply<Teams> owned;
    account.RequestTeams(TellError, owned);
    const Teams teams = co_await owned;

    // No list ends the attempt with a notice. An account without teams takes the playing team at
    // once, a guest account with a team needs the player's consent, and another kind with a team
    // is signed out and refused.
    if (teams.IsNull()) {
        UINoticePopup::Show(Text("code.uioptionauthpopup.2"));
    } else if (teams.empty()) {
        co_await Link(account);
    } else if (type == AuthType::Guest) {
        co_await TakeOverGuest(account, teams[0]);
    } else {
        Auth::SignOut(type);
        UINoticePopup::Show(HasCurrentTeam(teams) ? Text("code.uioptionauthpopup.6")
                                                  : Format(Text("code.uioptionauthpopup.7"), teams[0]->level, teams[0]->name));
    }
}

/// The guest's own team gives way to the one that plays.
Routine UIOptionAuthPopup::TakeOverGuest(AuthAccount guest, Ptr<TeamSchema> guestTeam) {
    const TeamSchema& team = Team();
    const Reply<UIPopupResult> agreed;
    UIMessagePopup::Show(Empty, Format(Text("code.uioptionauthpopup.5"), guestTeam->level, guestTeam->name, team.level, team.name), Empty,
                         UIMessagePopup::OwnNo, agreed);
    if (co_await agreed != UIPopupResult::Yes) {
        Auth::SignOut(AuthType::Guest);
        co_return;
    }
    const Reply<bool> released;
    // The empty target account frees the guest account of its own team. Link has to wait for this
    // answer, because it gives the same account the playing team.
    guest.BindTeam(guestTeam->_id, {}, IsTold, released);
    if (co_await released) {
        co_await Link(guest);
        co_return;
    }
    Auth::SignOut(AuthType::Guest);
    UINoticePopup::Show(Text("code.uioptionauthpopup.8"));
}

Routine UIOptionAuthPopup::Link(AuthAccount account) {
    const Reply<bool> bound;
    // The account that holds the team makes the request and names the new one as target. If it
    // fails, only the new account is signed out; _old is unchanged and the popup stays open for
    // another try.
    _old.BindTeam(Team()._id, account, IsTold, bound);
    if (co_await bound) {
        ChangeAuthType(account);
        Close();
    } else {
        Auth::SignOut(account.type);
        UINoticePopup::Show(Text("code.uioptionauthpopup.8"));
    }
}

void UIOptionAuthPopup::ChangeAuthType(const AuthAccount& account) {
    // Within the same kind a sign-out would hit the account that was just linked, so it is left
    // out. _old is replaced last because this test still needs the former type.
    if (_old.type != account.type) Auth::SignOut(_old.type);
    GlobalSaveData::Instance().SetAuth(int32_t(account.type), Team()._id);
    _old = account;
}

}  // namespace game

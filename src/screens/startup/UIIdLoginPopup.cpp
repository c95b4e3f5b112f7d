/*
 * Logs in with a typed ID and password. Show fills in the saved pair, OnLoginTeam tidies and
 * checks the input, and SignIn asks the server for the ID's teams. An ID without a team belongs to
 * somebody new, who must type the password again before the login goes on. The pair is saved after
 * success, and a failure leaves the popup open for another try.
 */
#include "screens/startup/UIIdLoginPopup.h"

#include "core/GlobalSaveData.h"
#include "core/Reply.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIInput.h"
#include "screens/startup/LoginViewUtil.h"
#include "text/Localizer.h"
#include "text/StringUtil.h"
#include "text/TextValidator.h"
#include "ui/UINoticePopup.h"

namespace game {

MEMBERS(UIIdLoginPopup, inputId, inputPw)
METHODS(UIIdLoginPopup, OnLoginTeam, OnIdTyped)

/// Once he has read it he writes on.
static UIPopupCallback FocusOn(UIInput& input) {
    // Holds a reference that is tested later, since the field may be gone when the notice is
    // closed.
    return [field = Ref<UIInput>(&input)](UIPopupResult) {
        if (field) field->Focus();
    };
}

void UIIdLoginPopup::Show(const Ptr<LoginContext>& context, Func<void(Ptr<TeamSchema>)> callback) {
    // The closing callback reads this holder, which stays null unless SignIn succeeds.
    const auto team = std::make_shared<Ptr<TeamSchema>>();
    auto* popup = ShowFromResource<UIIdLoginPopup>("_Prefab/IdLoginPopup", [team, callback](UIPopupResult) { callback(*team); });
    if (!popup) return;
    popup->loginContext = context;
    popup->team = team;
    const GlobalSaveData& save = GlobalSaveData::Instance();
    // With a saved ID the cursor goes to the password, even if that is filled in too; otherwise it
    // goes to the ID.
    popup->inputId->SetText(save.DevAuthId());
    popup->inputPw->SetText(save.DevAuthPw());
    (popup->inputId->Text().empty() ? popup->inputId : popup->inputPw)->Focus();  // there is nothing else to do here
}

void UIIdLoginPopup::OnLoginTeam() {
    // Written back to the field, so that the check, the request and the saved ID use the same
    // text: " kim " becomes "kim". The password is left as typed.
    if (const String id = StringUtil::Trimmed(inputId->Text()); id != inputId->Text()) inputId->SetText(id);
    if (!trying && PreCheck()) GetWorld().Start(*this, SignIn({SDK::Auth::AuthType::Dev, inputId->Text(), inputPw->Text()}));
}

void UIIdLoginPopup::OnIdTyped() {
    // An empty ID takes the other branch, where PreCheck says what is missing.
    if (!inputId->Text().empty() && inputPw->Text().empty()) inputPw->Focus();
    else OnLoginTeam();
}

Routine UIIdLoginPopup::SignIn(AuthAccount account) {
    const AuthAccount::Turn turn(trying);
    const Reply<List<Ptr<TeamSchema>>> owned;
    account.RequestTeams(&LoginViewUtil::TellError, owned);
    const List<Ptr<TeamSchema>> teams = co_await owned;
    // Null means no list arrived; an empty one means nobody plays under this ID yet, and then the
    // password must be confirmed.
    if (teams.IsNull() || (teams.empty() && !IsSureOfPassword(account))) co_return;
    if (!teams.empty()) {
        const Reply<String> chosen;
        // Here it matters only whether the answer is null: the login below names no team.
        co_await AuthAccount::Recover(account, teams[0], &LoginViewUtil::TellError, chosen);
        if ((co_await chosen).IsNull()) co_return;
    }
    const Reply<Ptr<TeamSchema>> answered;
    LoginViewUtil::RequestLoginTeam(
        loginContext, account.type, account.id, account.token, Empty, Empty,
        [tell = Func<void(Ptr<TeamSchema>)>(answered)](const Ptr<TeamSchema>& signedIn, bool) { tell(signedIn); });
    *team = co_await answered;
    if (!*team) co_return;
    GlobalSaveData& save = GlobalSaveData::Instance();
    save.SetAuth(int32_t(account.type), (*team)->_id);
    save.SetDevAuthId(account.id);
    save.SetDevAuthPw(account.token);
    // Comes last, because closing hands `*team` to the caller.
    Yes();
}

/// Nobody sees what he types, and with a slip in it he would never find his company again: whoever is new types the same twice.
/// The slip may have been in any of them.
bool UIIdLoginPopup::IsSureOfPassword(const AuthAccount& account) {
    // For a new ID, "abc" is stored and asked for again; "abd" matches nothing, is stored too and
    // is reported as different; "abc" then matches the first and passes. Another ID starts over
    // with an empty list.
    const bool isSameId = std::exchange(newId, account.id) == account.id;
    if (!isSameId) typedPw = Empty;
    if (typedPw.Contains(account.token)) return true;
    typedPw.push_back(account.token);
    inputPw->SetText(Empty);
    UINoticePopup::Show(Localizer::LTFormat(isSameId ? "ui.idlogin.differs" : "ui.idlogin.again", account.id), FocusOn(*inputPw));
    return false;
}

bool UIIdLoginPopup::PreCheck() const {
    // A field whose text equals its placeholder counts as empty.
    const auto isEmpty = [](const UIInput& input) { return input.Text().empty() || input.Text() == input.Placeholder(); };
    const char* wrong = isEmpty(*inputId)                                         ? "commonstring.msg.inputId"
                        : isEmpty(*inputPw)                                       ? "code.uiidloginpopup.2"
                        : !TextValidator::Instance().IsValidName(inputId->Text()) ? "code.uiidloginpopup.1"
                                                                                  : nullptr;
    // The cursor goes to the password only if that alone is missing; a malformed ID leads back to
    // the ID.
    UIInput& missing = isEmpty(*inputPw) && !isEmpty(*inputId) ? *inputPw : *inputId;
    if (wrong) UINoticePopup::Show(Localizer::LT(wrong), FocusOn(missing));
    return !wrong;
}

}  // namespace game

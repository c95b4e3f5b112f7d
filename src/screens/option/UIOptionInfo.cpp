/*
 * Fills the account page when it starts and carries out what its buttons ask for. Signing out,
 * deleting the account, changing the language and leaving the game all go through Ask, which runs
 * the deed only on a yes. The first three of these end by disconnecting GameClient; signing out
 * and deleting call ForgetSignIn before that. Buttons that call CheckOnlineMode simply stop when
 * it says no, because it has told the player already.
 */
#include "screens/option/UIOptionInfo.h"

#include <algorithm>

#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "battle/rules/stage/GameMode.h"
#include "battle/rules/stage/Stage.h"
#include "content/CdnConfig.h"
#include "content/CdnConfigManager.h"
#include "content/CdnSetting.h"
#include "core/GlobalSaveData.h"
#include "data/TeamRecords.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "platform/Auth.h"
#include "screens/option/UICouponPopup.h"
#include "screens/option/UICustomerSupportPopup.h"
#include "screens/parts/team/UITeamInfo.h"
#include "screens/startup/LoginViewUtil.h"
#include "screens/startup/UIAccessTermsPopup.h"
#include "screens/startup/UIOptionAuthPopup.h"
#include "screens/startup/UISelectLanguagePopup.h"
#include "server/AskServer.h"
#include "server/ClientInfo.h"
#include "server/GameClient.h"
#include "server/requests/TeamRequests.h"
#include "text/Localizer.h"
#include "text/StringResourceManager.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/UINoticePopup.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIOptionInfo, infoTeam, btnBindTeam, labelServer, labelTimezone, labelGameVersion, labelId, switcherByAuthType,
        switcherByUseGameService, switcherHasRegion)
METHODS(UIOptionInfo, CopyIdToClipboard, ShowTerms, BindTeam, Logout, DeleteTeam, UseCoupon, SelectLanguage, ExitGame,
        ShowCustomerSupportPopup)

namespace {

/// A company that comes back finds battles of others, and of the Round, where it has left them. All else is over.
bool EndsBattle() {
    // True only while the battle view is the current one and its stage has no result yet. Arena
    // modes and flag PvP give false, so their questions get no extra warning.
    const Stage* stage = Stage::Instance();
    if (ViewLoader::Instance().CurrentViewType() != ViewType::BattleView || !stage || stage->Result() != BattleResult::None) return false;
    const GameModeType mode = Stage::CurrentMode().Type;
    return !GameModeUtility::IsArenaMode(mode) && !GameModeUtility::IsFlagPvp(mode);
}

/// A question whose buttons say what they do.
void Ask(const char* question, const char* deed, Func<void()> yes, Func<void()> no = nullptr) {
    String words = Localizer::LT(question);
    // The warning goes before the last " [" of the question. "Leave? [Yes]" has it at 6, so the
    // warning lands between "Leave?" and " [Yes]". Without a bracket rfind gives npos, min turns
    // that into the length, and the warning is appended.
    if (EndsBattle()) {
        std::string text(words.View());
        text.insert(std::min(text.rfind(" ["), text.size()), " " + std::string(Localizer::LT("ui.option.endsbattle").View()));
        words = text;  // what the buttons say is still last
    }
    // Whatever isn't Yes counts as a no, also a popup that is closed some other way. `no` may be
    // null and is tested; `yes` is called untested, so callers must pass one.
    UIMessagePopup::Show(Empty, words, Localizer::LT(deed), Localizer::LT("ui.idlogin.cancel"),
                         [yes = std::move(yes), no = std::move(no)](UIPopupResult result) {
        if (result == UIPopupResult::Yes) yes();
        else if (no) no();
    });
}

/// The minutes go on while the page is open, also over a battle that stands still.
Routine ShowClock(Ref<UILabel> label, String timezone) {
    // The text is set before the first wait, so the label isn't blank for a second, and the loop
    // ends once the label is gone. Both parameters are taken by value, since the coroutine runs on
    // after its caller has returned.
    for (; label; co_await UnscaledSeconds(1)) label->SetText(TimeFormatter::GetServerTimeStringByTimeZone(timezone));
}

SDK::Auth::AuthType SignedInBy() { return SDK::Auth::AuthType(GlobalSaveData::Instance().AuthType()); }

}  // namespace

void UIOptionInfo::OnStart() {
    infoTeam->SetSource(Session::Instance().TeamPtr());
    // Null without the CDN. The page then shows "N/A" as server, "-" as time zone, and starts no
    // clock.
    const CdnRegionConfig* region = CdnSetting::UseCdn() ? CdnConfigManager::Instance().SelectedRegionConfig() : nullptr;
    Switch(switcherHasRegion, region != nullptr);
    labelServer->SetText(region ? region->region_name : String("N/A"));
    if (region) GetWorld().Start(*this, ShowClock(labelTimezone, region->timezone));
    else labelTimezone->SetText("-");
    if (labelGameVersion) {
        // With version 1.2, client 34 and an empty patch the label reads "1.2 (C34, P0)".
        const String& patch = *GameClient::CdnPatchNumber;  // empty: the content came with the program
        labelGameVersion->SetText(Format("{0} (C{1}, P{2})", GameRequestAppInfo::Info()->appVersion, GameClient::VersionString(),
                                         patch.empty() ? String("0") : patch));
    }
    // This text is put together here from a localized format, so it has to be built again whenever
    // the labels are refreshed. One lambda serves both the first time and later ones.
    const auto showNumber = [this] { labelId->SetText(Format(Localizer::LT("code.uioptioninfo.2"), Team()._id)); };
    showNumber();
    Localizer::LabelsRefreshed().Add(this, showNumber);  // another language is being tried
    InvalidateAuthState();
}

void UIOptionInfo::InvalidateAuthState() {
    // The switcher goes by the name of the enum's value, not by its number, so its entries must be
    // spelled like the names of AuthType.
    const SDK::Auth::AuthType type = SignedInBy();
    if (switcherByAuthType) switcherByAuthType->Switch(EnumNames(&type)->NameOf(int32_t(type)));
    btnBindTeam->SetActive(UIOptionAuthPopup::IsOffered());
    Switch(switcherByUseGameService, false);
}

bool UIOptionInfo::CheckOnlineMode() {
    if (Session::Instance().IsOnlineMode) return true;
    UIAlert::Refuse("ui.option.offline");
    return false;
}

void UIOptionInfo::CopyIdToClipboard() {
    if (copy) copy(Team()._id);
    UIAlert::Tell("code.uioptioninfo.19");
}

void UIOptionInfo::ShowTerms() {
    if (CheckOnlineMode()) UIAccessTermsPopup::Show(true, nullptr);
}

void UIOptionInfo::BindTeam() {
    // The popup can still be open when this page is gone, hence the check. The answer itself
    // doesn't matter: the sign-in is read again after each.
    const Ref<UIOptionInfo> self = this;
    if (CheckOnlineMode())
        UIOptionAuthPopup::Show([self](UIPopupResult) {
            if (self) self->InvalidateAuthState();
        });
}

void UIOptionInfo::ForgetSignIn() {
    // SignOut comes first because SignedInBy reads the saved type, which ClearAuth is there to
    // wipe.
    SDK::Auth::SignOut(SignedInBy());
    GlobalSaveData::Instance().ClearAuth();
}

void UIOptionInfo::Logout() {
    if (!CheckOnlineMode()) return;
    Ask("code.uioptioninfo.24", "ui.option.signout", [] {
        // The sign-in is forgotten before the connection ends, so that what follows no longer
        // finds the old one.
        ForgetSignIn();
        GameClient::Instance().Disconnect();
    });
}

void UIOptionInfo::DeleteTeam() {
    if (!CheckOnlineMode()) return;
    Ask("code.uioptioninfo.25", "ui.option.delete", [] {
        // The sign-in is dropped in the handler of the server's answer, not as soon as the player
        // says yes. The connection stays until the notice has been answered, so the player can
        // read it.
        AskServer<GameRequest::DeleteTeam>({}, [](const auto&) {
            ForgetSignIn();
            UINoticePopup::Show(Localizer::LT("code.uioptioninfo.26"), [](UIPopupResult) { GameClient::Instance().Disconnect(); });
        });
    });
}

void UIOptionInfo::UseCoupon() { UICouponPopup::Show(nullptr); }
void UIOptionInfo::ShowCustomerSupportPopup() { UICustomerSupportPopup::Show(nullptr); }

void UIOptionInfo::SelectLanguage() {
    if (!CheckOnlineMode()) return;
    // The callback needs the popup that Show is only about to return. Both share this cell, which
    // is filled after Show returns; a callback that came earlier would find it empty and do
    // nothing.
    const auto popup = std::make_shared<Ref<UISelectLanguagePopup>>();
    *popup = UISelectLanguagePopup::Show(Localizer::CurLanguage(), true, [popup](UIPopupResult result) {
        if (result != UIPopupResult::Yes || !*popup) return;
        // The language is copied out now, while the popup is there. `change` runs only after a
        // second question has been answered.
        const auto change = [language = (*popup)->SelectedLanguage()] {
            GameOptionManager::Instance().SetLanguage(language);
            CdnSetting::languageCode = SystemLanguageUtil::GetLanguageCodeBySystemLanguage(Localizer::CurLanguage());
            StringResourceManager::Reload();
            GameClient::Instance().Disconnect();  // the game begins again in the new language
        };
        // The one question here with a deed for no: the player has picked a language and then
        // thinks better of it, so SpeakAsBefore runs.
        Ask("code.uioptioninfo.28", "ui.option.changelanguage", change, UISelectLanguagePopup::SpeakAsBefore);
    });
}

void UIOptionInfo::ExitGame() {
    // Asks for no online mode, so the game can be left offline too.
    Ask("code.uioptioninfo.27", "ui.option.exit", [] { Application::Instance()->Quit(); });
}

}  // namespace game

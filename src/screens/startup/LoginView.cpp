/*
 * Runs the login screen as coroutines: Prepare leads step by step to the buttons, and Login leads
 * from a button to the camp. A step hands a Reply or Done to a popup or request as its callback
 * and awaits it, so the order of the lines is the order of events. When a step cannot go on, it
 * calls Open for a fresh screen or drops the connection, whose handler calls Open too. A login
 * interrupted by a patch is kept in the LoginViewParam, and the next Prepare takes it up again.
 */
#include "screens/startup/LoginView.h"

#include "account/team/Session.h"
#include "content/CdnSetting.h"
#include "core/DeviceInfo.h"
#include "core/GlobalSaveData.h"
#include "core/InstallSecret.h"
#include "core/Reply.h"
#include "core/SaveSettings.h"
#include "core/TimeUtil.h"
#include "data/AdventureRecords.h"
#include "data/TeamRecords.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/RoutineFailure.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/text/UIFont.h"
#include "engine/ui/UILabel.h"
#include "platform/Attribution.h"
#include "platform/CrashReport.h"
#include "platform/Push.h"
#include "screens/parts/startup/LoginSteps.h"
#include "screens/startup/LoginBalanceData.h"
#include "screens/startup/LoginViewCdnUtil.h"
#include "screens/startup/LoginViewFontUtil.h"
#include "screens/startup/LoginViewUtil.h"
#include "screens/startup/UIAccessTermsPopup.h"
#include "screens/startup/UIAppPermissionPopup.h"
#include "screens/startup/UIAuthList.h"
#include "screens/startup/UIAuthLoginPopup.h"
#include "screens/startup/UICdnExceptionPopup.h"
#include "screens/startup/UIIdLoginPopup.h"
#include "screens/startup/UILoginOpeningEffect.h"
#include "screens/startup/UIMaintenancePopup.h"
#include "screens/startup/UISelectLanguagePopup.h"
#include "screens/startup/UISelectServerPopup.h"
#include "screens/startup/UserProgress.h"
#include "server/AskServer.h"
#include "server/ClientInfo.h"
#include "server/GameClient.h"
#include "server/ServerSettings.h"
#include "sound/SoundLoader.h"
#include "text/Localizer.h"
#include "text/StringResourceManager.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIMessagePopup.h"
#include "ui/UINoticePopup.h"
#include "ui/ViewLoader.h"
#include "ui/ViewSceneSelector.h"

namespace game {

MEMBERS(LoginView, stateSDK, rootSettings, btnDeveloperLogin, btnChooseAccount, labelVersion, labelState, curServerInfo, curAuthInfo,
        loginOpeningEffect, embeddedUiFont, embeddedDynamicFont)
METHODS(LoginView, StartGame, ChooseAccount, DeveloperLogin, DoSelectServer)

namespace {

/// That of the season whose title is shown. In Korean it is sung.
ScreenMusic Music(const ScreenState&) {
    ScreenMusic music = SoundCategory::LoginView;
    // The first scene name with a season in it decides. Without one the music stays that of
    // LoginView, and a name that held both would count as Season2.
    for (const String& scene : ViewSceneSelector::LoadedSceneNames()) {
        const bool isSecond = scene.find("Season2") != String::npos;
        if (!isSecond && scene.find("Season3") == String::npos) continue;
        music.category = isSecond ? SoundCategory::LoginViewSeason2 : SoundCategory::LoginViewSeason3;
        break;
    }
    if (StringResourceManager::Language() == SystemLanguageId::Korean) music.subType = int32_t(SystemLanguageId::Korean);
    music.playsToEnd = true;
    return music;
}

const Screen<LoginView> screen({
    .music = Music,
    .scene = "Login_Season3",
    .loadsSceneAnew = true,
    .cover = Cover::Nowhere,
    .ground = ScreenGround::World,
    .isBeforeGame = true,
    .beneath = {},
});

#ifdef DEVELOPER_LOGIN
// A constant instead of an #ifdef at each use keeps the developer branches compiled in every
// build; they are merely not taken.
constexpr bool HasDeveloperLogin = true;
#else
constexpr bool HasDeveloperLogin = false;
#endif

// Kept outside LoginView so that a later login screen still finds them set: Reset sets the first,
// DoSdkInit the second.
PerWorld<bool> openingWasPlayed, platformIsReady;

String Text(const char* key) { return Localizer::LT(key); }

/// Waits until the player has read it.
Routine Tell(String message) {
    const Reply<UIPopupResult> closed;
    UINoticePopup::Show(message, closed);
    co_await closed;
}

Routine Tell(Exception failure) {
    const Done closed;
    UICdnExceptionPopup::Show(failure, closed);
    co_await closed;
}

/// Once until the next login, which asks by itself.
void TellNotSaved(std::exception_ptr failure) {
    static PerWorld<bool> isTold;
    // Before the content a failure shows nothing and only clears the flag. Later the first one
    // shows the popup, whose closing tries the writing again; if that fails as well, the flag
    // keeps it quiet.
    if (ViewLoader::IsBeforeContent()) *isTold = false;
    else if (!std::exchange(*isTold, true))
        UICdnExceptionPopup::Show(Exception::Of(std::move(failure)), [] { KeyValueStore::Instance().Flush(); });
}

String BuildVersionDesc() {
    // With client version 1.2.3 and app version 45 the label reads "C1.2.3" and, on the next line,
    // "B45(Stable)".
    return Format("C{0}\nB{1}({2})", GameClient::VersionString(), GameRequestAppInfo::Info()->appVersion, "Stable");
}

/// For a step that leads nowhere but to another screen, whose opening ends this routine.
RoutineWait ScreenIsOver() {
    return Until([] { return false; });
}

/// Only one request for another screen is heard at a time: waits for its turn.
Routine OpenWhenPossible() {
    ViewLoader& loader = ViewLoader::Instance();
    co_await Until([&loader] { return !loader.IsLoading(); });
    if (loader.CurrentViewType() != ViewType::LoginView) {
        loader.BackTo(ViewType::LoginView, Unasked());
        co_return;
    }
    // The login screen is already the current one, so it is replaced by a new one with the same
    // viewParam. A login kept in there survives the change.
    loader.ChangeCurrent(ViewType::LoginView, loader.ViewStack().back()->viewParam, Unasked());
}

}  // namespace

void LoginView::Open() {
    static PerWorld<RoutineHandle> opening;
    // A failing step and the lost connection may both ask for a fresh screen. While the first
    // request waits for its turn, further ones are dropped. The routine belongs to the ViewLoader,
    // because the view that asks may be gone before the turn comes.
    if (opening->IsRunning()) return;
    ViewLoader& loader = ViewLoader::Instance();
    *opening = loader.GetWorld().Start(loader, OpenWhenPossible());
}

void LoginView::OnCreate() {
    RoutineFailed().Add(this, [](Living& owner, const std::exception_ptr& failure) {
        // Failures are shown here only while this view is the current one and no content is open
        // yet. Closing the popup starts over with a fresh screen, since the routine that failed
        // cannot be continued.
        if (!ViewLoader::IsBeforeContent() || ViewLoader::Instance().CurrentView() != &owner) return;
        UICdnExceptionPopup::Show(Exception::Of(failure), Open);
    });
}
void LoginView::OnStartup() { GetWorld().Start(*this, Prepare()); }
// HideButtons moves the blocker to the bottom. If the screen goes before ShowButtons has put it
// back, the next screen would inherit that place.
void LoginView::OnCleanup() { UIBlockerManager::SetLocation(UIBlocker::LocationType::Center); }

void LoginView::UpdateState(const char* textKey) {
    // The key is dereferenced to see whether it is empty, so it must not be null; pass "" to clear
    // the label.
    if (labelState) labelState->SetText(*textKey ? Text(textKey) : String(Empty));
}

// ---- to the buttons ----

Routine LoginView::Prepare() {
    Reset();
    co_await KeepSettings();
    static PerWorld<bool> isTold;
    // The exchange comes first, so the question is asked on the first pass alone, even if nothing
    // was lost then. Any one of the three losses is enough for the notice.
    if (!std::exchange(*isTold, true) &&
        (InstallSecret::IsLost() || KeyValueStore::Instance().IsLost() || GlobalSaveData::Instance().HasLostSecret()))
        co_await Tell(Text("ui.loginview.lost"));
    const Done permitted;
    UIAppPermissionPopup::Show(permitted);
    co_await permitted;

    const Reply<bool> content;
    LoginViewCdnUtil::DoCdnSequence(*this, content);
    // By the time false arrives, the sequence has already shown the player the reason, so the
    // screen simply starts over.
    if (!co_await content) {
        Open();
        co_return;
    }
    // The language comes before the server, as the popups that follow are read in it. The server
    // comes before ConnectToEntryServer, because FindServer takes its hosts from the selected
    // region.
    co_await SelectLanguageFirstTime();
    const Done server;
    LoginViewCdnUtil::SelectServerFirstTime(server);
    co_await server;

    UpdateState("code.loginview.13");
    co_await ConnectToEntryServer();
    // Moves on from CdnDone alone; a player whose stored progress is anything else keeps it.
    if (GlobalSaveData::Instance().UserProgress() == int32_t(UserProgressType::CdnDone)) RaiseUserProgress(UserProgressType::BackToLogin);

    UpdateState("code.loginview.15");
    const Done agreed;
    UIAccessTermsPopup::Show(false, agreed);
    // DoSdkInit relies on this wait: it allows attribution, which must not happen before the terms
    // are accepted.
    co_await agreed;
    UpdateState("code.loginview.16");
    DoSdkInit();

    UpdateState("");
    // Has to follow the UpdateState("") above, because it may write the player's ID into the same
    // label.
    ShowButtons();
    LoginViewParam* param = Param();
    if (!param || param->startupLoginMode.empty()) co_return;
    // Copied before ClearLoginState empties the param. Clearing comes before the login, so that an
    // attempt that fails is not taken up once more by the next screen.
    const LoginViewParam kept = *param;  // a login that left for new content
    param->ClearLoginState();
    co_await Login(kept.startupLoginMode, kept.startupLoginTeamSchema, kept.startupLoginContext);
}

void LoginView::ApplyFonts() { LoginViewFontUtil::ApplyReplacementFont(embeddedUiFont.Get(), embeddedDynamicFont.Get()); }

void LoginView::Reset() {
    ApplyFonts();
    GlobalSaveData& save = GlobalSaveData::Instance();
    // Somebody who chose a language earlier but has no voice language stored gets the Korean one.
    // New players are skipped here, as SelectLanguageFirstTime stores both.
    if (save.IsSelectedLanguageBefore() && save.VoiceLanguageCode().empty())
        save.SetVoiceLanguageCode(SystemLanguageUtil::GetVoiceLanguageCodeBySystemLanguage(SystemLanguageId::Korean));
    StringResourceManager::Reload();
    Write(labelVersion, BuildVersionDesc());
    LoginReset::RunAll();
    // While the connection holds, the offset that belongs to it is kept.
    if (!GameClient::Instance().IsConnected()) TimeUtil::ClearServerTimeZoneOffset();

    isLoggingIn = false;
    HideButtons();
    UpdateState("");
    // The exchange passes false on the first run and true on later ones, so the effect can tell
    // whether it has been played before.
    if (loginOpeningEffect) loginOpeningEffect->Run(std::exchange(*openingWasPlayed, true), nullptr);
}

/// A guest's company can only be found by what is kept here: without a place for that nobody may begin. Whoever has been here before finds
/// his, and plays on.
Routine LoginView::KeepSettings() {
    // Set on every pass, because the branch for returning players below takes it away again.
    WhenSettingsAreNotSaved() = TellNotSaved;
    for (;;) {
        Exception failure;
        try {
            InstallSecret::Save();
            SaveSettings();
        } catch (const std::system_error&) {
            // A coroutine cannot co_await inside a catch handler, so the failure is carried out of
            // it and shown further down. Exceptions other than std::system_error are not caught
            // here and end the routine.
            failure = Exception::Current();
        }
        if (!failure) co_return;
        if (GlobalSaveData::Instance().IsSelectedLanguageBefore()) {
            WhenSettingsAreNotSaved() = nullptr;  // he hears it here, and not once more in the camp
            co_return co_await Tell(Text("ui.login.notkept"));
        }
        // A new player comes back to the top of the loop after each popup and gets no further
        // until both saves succeed.
        co_await Tell(failure);
    }
}

Routine LoginView::SelectLanguageFirstTime() {
    GlobalSaveData& save = GlobalSaveData::Instance();
    if (save.IsSelectedLanguageBefore()) co_return;
    SystemLanguageId language = Localizer::CurLanguage();
    // Japanese and Korean are taken over without asking, provided that their texts are there. With
    // English as the current language the popup appears even if English texts exist.
    const bool isMeant = language == SystemLanguageId::Japanese || language == SystemLanguageId::Korean;
    if (!isMeant || !StringResourceManager::Languages().Contains(language)) {
        const Reply<SystemLanguageId> chosen;
        UISelectLanguagePopup::Choose(language, chosen);
        language = co_await chosen;
        StringResourceManager::SetLanguage(language);
        CdnSetting::languageCode = SystemLanguageUtil::GetLanguageCodeBySystemLanguage(language);  // the terms come next
    }
    // Stored after the choice has been made: whoever quits while the popup is open is asked again
    // next time.
    save.SetIsSelectedLanguageBefore(true);
    save.SetVoiceLanguageCode(SystemLanguageUtil::GetVoiceLanguageCodeBySystemLanguage(language));
    StringResourceManager::Reload();
    ApplyFonts();
    // Labels that are already on the screen still show the old language. They are refreshed last,
    // when the new texts and fonts are in place.
    Localizer::RefreshAllLabels();
}

Routine LoginView::ConnectToEntryServer() {
    GameClient& client = GameClient::Instance();
    // A connection that is still up skips SetupUser at the end as well.
    if (client.IsConnected()) co_return;
    // Each round looks for the server anew, so a retry may connect to another of the region's
    // addresses than the one that failed.
    for (bool connected = false; !connected;) {
        const Reply<bool> reached;
        LoginViewCdnUtil::FindServer(LoginViewCdnUtil::ServerKind::Entry, reached);
        if (!co_await reached) {
            co_await Tell(Text("code.loginview.25"));
            Open();
            // Open only asks for the new screen. Without this endless wait the routine would run
            // on and try to connect to a server that was not found.
            co_await ScreenIsOver();
        }
        const Reply<bool> connection;
        const Func<void(bool)> answer = connection;
        client.SetOnConnectionSuccess([answer] { answer(true); })
            .SetOnConnectionFail([answer] { answer(false); })
            .SetOnDisconnected([] {
            // This handler stays with the client long after the routine is done, so it captures
            // nothing and looks the param up when it is needed. The kept login is cleared first,
            // or the fresh screen would resume it; Open comes last, after the bundle resources are
            // unloaded.
            if (auto* param = ViewLoader::Instance().GetViewParam<LoginViewParam>(ViewType::LoginView)) param->ClearLoginState();
            LoginViewFontUtil::UnloadBundleResources();
            ConnectionLost::RunAll();
            Open();
        }).Connect();
        connected = co_await connection;
        if (connected) break;

        const Reply<UIPopupResult> again;
        UIMessagePopup::Show(Empty, Text("code.loginview.4"), Empty, UIMessagePopup::OwnNo, again);
        // Yes goes back to the search for a server. Any other answer leads to the notice and the
        // end of the program.
        if (co_await again == UIPopupResult::Yes) continue;
        co_await Tell(Text("code.loginview.3"));
        Application::Instance()->Quit();
        co_await ScreenIsOver();
    }

    const Done known;
    const Func<void()> goOn = known;
    const String language = SystemLanguageUtil::GetLanguageCodeBySystemLanguage(Localizer::CurLanguage());
    AskServer<GameRequest::SetupUser>({DeviceInfo::UniqueIdentifier(), language}, goOn, LoginViewUtil::Refused);
    // The content of the answer is not used, but its arrival is awaited so that no later request
    // overtakes the setup of the user.
    co_await known;
}

void LoginView::DoSdkInit() {
    // Later login screens leave here, so the SDKs are initialised once.
    if (std::exchange(*platformIsReady, true)) return;
    SDK::Attribution::Allow();  // the player has agreed by now
    SDK::CrashReport::Init();
    SDK::Auth::Init();
    SDK::Push::Init();

    constexpr int32_t PushRevision = 3;
    GlobalSaveData& save = GlobalSaveData::Instance();
    // Switches push off and on again once for this revision. With 2 stored, somebody who has push
    // enabled gets the switch and 3 is stored; the next start finds 3 and skips it. Somebody with
    // push disabled keeps it disabled, but the number is stored all the same.
    if (save.GetPushRevId(PushRevision) != PushRevision) {
        if (SDK::Push::PushNotificationEnabled()) {
            SDK::Push::SetPushNotificationEnabled(false);
            SDK::Push::SetPushNotificationEnabled(true);
        }
        save.SetPushRevId(PushRevision);
    }
    SDK::Push::FollowPermission();
}

void LoginView::ShowButtons() {
    UIBlockerManager::SetLocation(UIBlocker::LocationType::Center);
    const auto authType = SDK::Auth::AuthType(GlobalSaveData::Instance().AuthType());
    Show(stateSDK, true);
    Show(rootSettings, true);
    Show(btnDeveloperLogin, HasDeveloperLogin);
    if (btnChooseAccount) {  // nothing to choose for somebody who can only be the guest that he is, or is about to become
        // Without an account one offer hides the button and two show it. With an account a single
        // offer is enough, as that is already a change.
        const size_t alike = authType == SDK::Auth::AuthType::None ? 1 : 0;
        btnChooseAccount->SetActive(UIAuthList::Offered(authType).size() > alike);
    }
    const bool hasId = authType == SDK::Auth::AuthType::Dev;  // which says more than the kind of his account
    if (hasId && labelState) labelState->SetText(Format(Text("ui.loginview.id"), GlobalSaveData::Instance().DevAuthId()));
    if (curAuthInfo) {
        // Either the ID in the label or the kind of account is shown, never both; without an
        // account neither is.
        curAuthInfo->Object().SetActive(authType != SDK::Auth::AuthType::None && !hasId);
        curAuthInfo->SetSource(authType);
    }
    if (curServerInfo) {
        const CdnRegionConfig* region = LoginViewCdnUtil::ShownRegion();
        curServerInfo->Object().SetActive(region != nullptr);
        curServerInfo->SetSource(region);
    }
}

void LoginView::HideButtons() {
    UIBlockerManager::SetLocation(UIBlocker::LocationType::Bottom);
    Show(stateSDK, false);
    Show(rootSettings, false);
}

// ---- into the game ----

void LoginView::StartGame() { DoLogin("sdk_auto"); }
void LoginView::ChooseAccount() { DoLogin("sdk_manual"); }
void LoginView::DeveloperLogin() { DoLogin("online"); }
void LoginView::DoSelectServer() { LoginViewCdnUtil::ChangeServer(); }

void LoginView::DoLogin(const String& mode) {
    if (isLoggingIn) return;  // a second tap
    GetWorld().Start(*this, Login(mode, nullptr, nullptr));
}

Routine LoginView::Login(String mode, Ptr<TeamSchema> team, Ptr<LoginContext> context) {
    // Nothing in this routine clears it again; the next Reset does. The ways out that do not lead
    // into the game or to a patch open a fresh screen or drop the connection.
    isLoggingIn = true;
    if (!GameClient::Instance().IsConnected()) {
        co_await Tell(Text("code.loginview.11"));
        Open();
        co_return;
    }
    const Done isOpen;
    CheckMaintenance(isOpen);
    // During maintenance isOpen is never answered. The routine stays here until the player closes
    // that popup, which disconnects.
    co_await isOpen;
    const Reply<bool> reached;
    LoginViewCdnUtil::FindServer(LoginViewCdnUtil::ServerKind::Game, reached);
    if (!co_await reached) {
        co_await Tell(Text("code.loginview.24"));
        Open();
        co_return;
    }

    // A login resumed after a patch brings both along and skips signing in. If either is missing,
    // everything is asked anew with a fresh context. The checks above are made in both cases.
    if (!team || !context) {
        context = std::make_shared<LoginContext>();
        const Reply<Ptr<TeamSchema>> signedIn;
        co_await SignIn(mode, context, signedIn);
        team = co_await signedIn;
        if (!team) {
            GameClient::Instance().Disconnect();
            co_return;
        }
    }
    Session::Instance().IsOnlineMode = true;

    const Reply<LoginViewCdnUtil::DoPatchResult> patched;
    LoginViewCdnUtil::DoPatch(patched);
    switch (co_await patched) {
        case LoginViewCdnUtil::DoPatchResult::DontRequirePatch:
            LoginViewUtil::PrepareToPlayGame(team, *context);
            EnterGame();
            break;
        case LoginViewCdnUtil::DoPatchResult::WillMoveToPatchView:
            // The next login screen's Prepare finds these three and hands them to Login, which
            // then goes straight to the patch check. They need to be in the param before the
            // PatchView replaces this screen.
            Param()->startupLoginMode = mode;
            Param()->startupLoginTeamSchema = team;
            Param()->startupLoginContext = context;
            break;
        case LoginViewCdnUtil::DoPatchResult::HasError:
            GameClient::Instance().Disconnect();
            break;
    }
}

void LoginView::CheckMaintenance(Func<void()> open) {
    // The callback is captured by value, since the answer arrives after this method has returned.
    AskServer<GameRequest::CheckMaintenance>({DeviceInfo::UniqueIdentifier()}, [open](const auto& answer) {
        const String code = SystemLanguageUtil::GetLanguageCodeBySystemLanguage(Localizer::CurLanguage());
        const String message = GameRequest::CheckMaintenance::GetMsg(answer, code);
        if (message.empty()) open();
        else UIMaintenancePopup::Show(message, answer.endTime, [](UIPopupResult) { GameClient::Instance().Disconnect(); });
    }, LoginViewUtil::Refused);
}

Routine LoginView::SignIn(String mode, Ptr<LoginContext> context, Func<void(Ptr<TeamSchema>)> signedIn) {
    HideButtons();
    RaiseUserProgress(UserProgressType::DownloadingBalanceData);
    const Reply<LoadServerBalanceDataResult> loaded;
    // The data has to be loaded before anybody signs in, because its core part travels in the
    // context that the login popups receive.
    LoginBalanceData::RequestGetBalanceData(*this, loaded);
    const LoadServerBalanceDataResult data = co_await loaded;
    if (!data.success) {
        // A failure to write has an exception to show. Otherwise errorMsg, such as the name of a
        // damaged file, goes into a text chosen by mode.
        if (data.failure) {
            co_await Tell(data.failure);
            signedIn(nullptr);
            co_return;
        }
        const char* key = mode == "online" ? "code.loginview_onlineloginsequence.1" : "code.loginview_sdkloginsequence.1";
        co_await Tell(Format(Text(key), data.errorMsg));
        signedIn(nullptr);
        co_return;
    }
    RaiseUserProgress(UserProgressType::SelectingAuth);
    context->adventureCoreData = data.adventureCoreData;

    const GlobalSaveData& save = GlobalSaveData::Instance();
    const bool isMail = SDK::Auth::AuthType(save.AuthType()) == SDK::Auth::AuthType::Dev;
    // Developer builds with "sdk_auto", a Dev account and a stored password sign in without a
    // form. The other sdk modes open the account popup, and "online" the ID form. Where there is
    // no developer login, "online" answers null, which ends the login. The popups keep signedIn
    // and may call it after this routine has returned, so Login awaits the routine and then the
    // reply.
    if (HasDeveloperLogin && mode == "sdk_auto" && isMail && !save.DevAuthPw().empty()) DoOnlineLoginAuto(context, signedIn);
    else if (mode != "online") UIAuthLoginPopup::Show(*this, context, mode == "sdk_auto", signedIn);
    else if (HasDeveloperLogin) UIIdLoginPopup::Show(context, signedIn);
    else signedIn(nullptr);
}

/// With the ID of the last time. What the server no longer accepts can be mended in the form.
void LoginView::DoOnlineLoginAuto(const Ptr<LoginContext>& context, Func<void(Ptr<TeamSchema>)> signedIn) {
    const GlobalSaveData& save = GlobalSaveData::Instance();
    LoginViewUtil::RequestLoginTeam(context, SDK::Auth::AuthType::Dev, save.DevAuthId(), save.DevAuthPw(), Empty, Empty,
                                    [context, signedIn](const Ptr<TeamSchema>& team, bool) {
        if (team) signedIn(team);
        else UIIdLoginPopup::Show(context, signedIn);
    });
}

void LoginView::EnterGame() {
    ApplyFonts();  // downloaded ones can be reached by now
    RaiseUserProgress(UserProgressType::EnteringGame);
    // The camp goes in first, so a new player's adventure lies on top of it and the way back leads
    // to the camp.
    List<ViewStackUpdater> views = {ViewStackUpdaterCreator::Push(ViewType::CampView)};
    const Ptr<AdventureSchema>& adventure = Team().adventure;
    // No adventure at all and an adventure without quest groups both count as new.
    const bool isNew = !adventure || adventure->questGroups.empty();
    if (isNew && ViewLoader::Instance().CanShow(ViewType::AdventureView))
        views.push_back(ViewStackUpdaterCreator::Push(ViewType::AdventureView));
    ViewLoader::Instance().ProcessQueue(views);
}

}  // namespace game

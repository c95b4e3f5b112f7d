#pragma once

#include "engine/object/Asset.h"
#include "engine/object/Routine.h"
#include "screens/startup/LoginViewParam.h"
#include "ui/ViewBase.h"

namespace engine {
struct DynamicFont;
struct UIFont;
class UILabel;
}  // namespace engine

namespace game {

class UIAuthListElem;
class UILoginOpeningEffect;
class UIServerListElem;

/// The first screen: from an opened program to the camp.
///
/// Prepare is the way to the buttons and Login the way from a button into the game; each step waits for a popup, a download or a server.
/// Whatever fails ends in a fresh login screen, and so does every loss of the connection, wherever the player is.
class LoginView : public ViewBaseEx<LoginViewParam> {
    COMPONENT(LoginView, ViewBaseEx<LoginViewParam>)
public:
    // ---- the buttons ----
    void StartGame();       // with the account that this device knows, else the player chooses
    void ChooseAccount();   // the player chooses
    void DeveloperLogin();  // by id and password; builds for players have no such login
    void DoSelectServer();  // another region
    /// "online", "sdk_auto" or "sdk_manual": what the first three do.
    void DoLogin(const String& mode);

    /// What the way has come to, below the picture. An empty key: nothing.
    void UpdateState(const char* textKey);

    /// Opens a fresh login screen in place of whatever is shown, as soon as nothing loads any more.
    static void Open();

protected:
    void OnCreate() override;
    void OnStartup() override;
    void OnCleanup() override;

private:
    // ---- to the buttons ----
    Routine Prepare();
    void Reset();
    Routine KeepSettings();
    Routine SelectLanguageFirstTime();
    Routine ConnectToEntryServer();
    static void DoSdkInit();
    void ShowButtons();
    void HideButtons();

    // ---- into the game ----
    Routine Login(String mode, Ptr<TeamSchema> team, Ptr<LoginContext> context);
    void CheckMaintenance(Func<void()> open);
    Routine SignIn(String mode, Ptr<LoginContext> context, Func<void(Ptr<TeamSchema>)> signedIn);
    void DoOnlineLoginAuto(const Ptr<LoginContext>& context, Func<void(Ptr<TeamSchema>)> signedIn);
    void EnterGame();
    void ApplyFonts();

    Ref<GameObject> stateSDK;      // the buttons
    Ref<GameObject> rootSettings;  // what can be set before signing in
    Ref<GameObject> btnDeveloperLogin, btnChooseAccount;
    Ref<UILabel> labelVersion, labelState;
    Ref<UIServerListElem> curServerInfo;
    Ref<UIAuthListElem> curAuthInfo;
    Ref<UILoginOpeningEffect> loginOpeningEffect;
    AssetRef<const UIFont> embeddedUiFont;
    AssetRef<const DynamicFont> embeddedDynamicFont;  // none: the faces of this machine

    bool isLoggingIn = false;
};

}  // namespace game

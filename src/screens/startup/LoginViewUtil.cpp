/*
 * Signs a team in, fills it from the server's answer and decides how a failed request ends.
 * RequestLoginTeam hands its failures to LoginGameRequestErrorHandler, mostly through TellError,
 * and that handler either disconnects after a notice or lets the caller go on. PrepareToPlayGame
 * then makes a signed-in team the session's own. `hasSignedIn` links the two halves: a successful
 * login sets it, and the handler reads it to word an invalidated session.
 */
#include "screens/startup/LoginViewUtil.h"

#include "account/team/ServerBulkDatas.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/SaveSettings.h"
#include "data/AdventureRecords.h"
#include "data/GuildRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/PerWorld.h"
#include "platform/Attribution.h"
#include "platform/CrashReport.h"
#include "screens/parts/startup/LoginSteps.h"
#include "screens/startup/LoginViewParam.h"
#include "screens/startup/UIBlockInfoPopup.h"
#include "screens/startup/UICdnExceptionPopup.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/TeamRequests.h"
#include "text/Localizer.h"
#include "ui/UINoticePopup.h"

namespace game {
namespace {

PerWorld<bool> hasSignedIn;  // since the login screen has opened
const LoginReset reset(LoginReset::SignIn, [] { *hasSignedIn = false; });

void Disconnect() { GameClient::Instance().Disconnect(); }

void NoticeThenDisconnect(const String& message) {
    UINoticePopup::Show(message, [](UIPopupResult) { Disconnect(); });
}

}  // namespace

// The event is built on first use, so static initialisers elsewhere can subscribe in whatever
// order they run.
Event<TeamSchema&, int64_t>& LoginViewUtil::onTeamCreated() {
    static Event<TeamSchema&, int64_t> event;
    return event;
}

void LoginViewUtil::RequestLoginTeam(const Ptr<LoginContext>& context, AuthType authType, const String& authId, const String& authToken,
                                     const String& authTeamId, const String& name, TeamCallback callback) {
    // For a guest without a team id the settings must be on disk before the request goes out. If
    // writing fails, nothing is sent and the callback gets null once the popup is closed.
    if (authType == AuthType::Guest && authTeamId.empty()) try {  // what is kept here is the only way back to a new company
            SaveSettings();
        } catch (const std::system_error&) {
            return UICdnExceptionPopup::Show(Exception::Current(), [callback] { callback(nullptr, false); });
        }
    AskServer<GameRequest::LoginTeam>({int32_t(authType), authId, authToken, authTeamId, name}, [context, callback](const auto& answer) {
        if (!answer.team)  // signed in as nobody: a fresh start is the only way on
            return NoticeThenDisconnect(GameClient::BuildResponseErrorMessage(GameResponseType::UnknownError, Empty));
        const int64_t now = GameClient::Instance().LastTimestamp();
        *hasSignedIn = true;
        const Ptr<TeamSchema> team = answer.team;
        SDK::Attribution::TrackLogin();
        SDK::CrashReport::SetUserInfo(team->_id, team->name);
        // The team is filled completely before the event and the callback run, so both see its
        // bulk data, adventure and guild.
        team->SetupServerBulkDatas(TeamSchema::ServerBulkDatas::Of(answer));
        SetupServerWorldDatas(*team, *context, answer.adventure);
        if (answer.guild) team->SetupGuild(answer.guild);
        team->isCashShopBlocked = answer.isCashShopBlocked;
        if (answer.isCreated) onTeamCreated()(*team, now);
        callback(team, answer.isCreated);
    }, [callback, authType](GameResponseType type) {
        const auto tryAgain = [callback] { callback(nullptr, false); };
        // A Dev login that isn't authorized is caught here, because TellError would end the
        // connection for it as for every type but SpecifiedError.
        if (type != GameResponseType::NotAuthorized || authType != AuthType::Dev) return TellError(type, tryAgain);
        UINoticePopup::Show(Localizer::LT("ui.idlogin.wrong"),
                            [tryAgain](UIPopupResult) { tryAgain(); });  // a slip of the finger ends nothing
        return true;
    });
}

void LoginViewUtil::SetupServerWorldDatas(TeamSchema& team, const LoginContext& context, const Ptr<AdventureSchema>& adventure) {
    // Cleared first, so an answer without an adventure leaves the team with none.
    team.adventure = nullptr;
    if (adventure) team.SetupAdventure(adventure, worldPoints ? worldPoints(context) : List<Ptr<WorldPointData>>());
}

bool LoginViewUtil::LoginGameRequestErrorHandler(GameResponseType type, const String& error, bool disconnectAlways, Func<void()> callback) {
    // Before a company has signed in, it can't have done so elsewhere: the servers have started anew.
    const bool hasBegunAnew = type == GameResponseType::SpecifiedError && error == "InvalidatedSession" && !*hasSignedIn;
    const String message = hasBegunAnew ? Localizer::LT("code.loginview.11") : GameClient::BuildResponseErrorMessage(type, error);
    // The error text counts only for SpecifiedError; other types disconnect whatever it says.
    // `callback` isn't run on this path.
    if (type != GameResponseType::SpecifiedError || error == "InvalidVersion" || error == "InvalidBalanceVersion" ||
        error == "UnderMaintenance" || error == "InvalidatedSession") {
        NoticeThenDisconnect(message);
        return true;
    }
    // Returns at once; the popup follows when the block's details have been answered.
    if (error == "DeviceBlocked" || error == "BlockedId") {
        LoginGameRequestErrorHandler_Block(
            message, error == "DeviceBlocked" ? GameRequest::BlockType::UserBlock : GameRequest::BlockType::TeamBlock);
        return true;
    }
    if (error == "RevokeSignInToken") {
        // Signing out comes before the disconnect, so the next login doesn't start from the
        // revoked sign-in.
        SDK::Auth::SignOutOfProviders();
        NoticeThenDisconnect(message);
        return true;
    }
    UINoticePopup::Show(message, [disconnectAlways, callback](UIPopupResult) {
        // `disconnectAlways` wins over `callback`; with neither, the notice simply closes.
        if (disconnectAlways) Disconnect();
        else if (callback) callback();
    });
    return true;  // told already: the client's own message would be the second
}
// Reads the client's last error, so it has to be called before another request can replace that
// text.
bool LoginViewUtil::TellError(GameResponseType type, Func<void()> read) {
    return LoginGameRequestErrorHandler(type, GameClient::Instance().LastErrMsg(), false, std::move(read));
}
bool LoginViewUtil::Refused(GameResponseType type) { return LoginGameRequestErrorHandler(type, GameClient::Instance().LastErrMsg(), true); }

void LoginViewUtil::LoginGameRequestErrorHandler_Block(const String& localizedMsg, GameRequest::BlockType blockType) {
    AskServer<GameRequest::GetBlockInfo>({int32_t(blockType)}, [localizedMsg](const auto& answer) {
        UIBlockInfoPopup::Show(answer.blockName, answer.blockStartTime, answer.blockEndTime,
                               answer.blockReason.empty() ? localizedMsg : answer.blockReason, [](UIPopupResult) { Disconnect(); });
    }, [localizedMsg] {
        // Without the details the original message is shown instead, and the connection ends just
        // the same.
        NoticeThenDisconnect(localizedMsg);
        return true;
    });
}

void LoginViewUtil::PrepareToPlayGame(const Ptr<TeamSchema>& team, const LoginContext& context) {
    Session& session = Session::Instance();
    session.Init(team);
    // Whoever asked for the session while the screen opened has begun a new one, which hasn't signed in.
    session.IsOnlineMode = true;
    // The save data is reached through the session, so Init comes first, and it is repaired before
    // the features in RunAll can read it.
    session.TeamSaveData()->Repair();
    PlayService::RunAll(team, context);
}

}  // namespace game

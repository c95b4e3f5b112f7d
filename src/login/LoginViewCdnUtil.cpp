/*
 * Answers the login's steps without any content download or choice of server. The callbacks run
 * before their methods return, so a caller must be ready to go on inside its own call.
 */
#include "login/LoginViewCdnUtil.h"

#include "server/GameClient.h"
#include "server/ServerSettings.h"
#include "ui/UINoticePopup.h"

namespace game {

void LoginViewCdnUtil::DoCdnSequence(LoginView&, Func<void(bool)> callback) { callback(true); }
void LoginViewCdnUtil::SelectServerFirstTime(Func<void()> callback) { callback(); }

void LoginViewCdnUtil::FindServer(ServerKind kind, Func<void(bool)> callback) {
    const ServerSettings& servers = ServerSettings::Instance();
    // The entry server sets up the client; any other kind only changes the game server's address.
    if (kind == ServerKind::Entry) GameClient::Instance().Init(servers.entryHost, servers.entryPort);
    else GameClient::Instance().SetGameServerHost(servers.gameHost, servers.gamePort);
    // Says that the address was passed on; no result is checked.
    callback(true);
}

void LoginViewCdnUtil::DoPatch(Func<void(DoPatchResult)> callback) { callback(DoPatchResult::DontRequirePatch); }

void LoginViewCdnUtil::ShowServer(LoginView&) {}
void LoginViewCdnUtil::ChangeServer() { UINoticePopup::Show("[개발용] CDN 사용시에만 서버 선택이 가능합니다."); }
String LoginViewCdnUtil::TermsRegion() { return "kr"; }

}  // namespace game

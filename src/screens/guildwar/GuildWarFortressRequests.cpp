/*
 * Fetches tomorrow's fortress of one team and packs it into the parameter that the fortress view
 * opens with. ShowTomorrowsFortress is the same request with a callback that pushes the view.
 */
#include "screens/guildwar/GuildWarFortressRequests.h"

#include "account/team/ServerBulkDatas.h"
#include "account/team/Session.h"
#include "server/AskServer.h"
#include "server/requests/GuildWarRequests.h"
#include "ui/ViewLoader.h"

namespace game {

// Without a fortress it is read-only too. That test comes first, as the last one reads through the
// pointer.
bool GuildWarFortressViewParam::IsReadOnlyMode() const { return !_fortress || _readOnly || _fortress->teamId != Team()._id; }

void AskForTomorrowsFortress(const String& teamId, Func<void(const Ptr<GuildWarFortressViewParam>&)> callback) {
    AskServer<GameRequest::GetTomorrowGuildWarFortress>({teamId}, [callback = std::move(callback)](const auto& answer) {
        // The callback is not called in this case, so callers must not wait for it.
        if (!answer.fortress) return;
        if (answer.team) answer.team->SetupServerBulkDatas(TeamSchema::ServerBulkDatas::Of(answer));
        answer.fortress->team = answer.team;
        const auto param = std::make_shared<GuildWarFortressViewParam>();
        param->_fortress = answer.fortress;
        param->_refuseAssign = answer.refuseAssign;
        callback(param);
    });
}
void ShowTomorrowsFortress(const String& teamId) {
    AskForTomorrowsFortress(teamId, [](const auto& param) { ViewLoader::Instance().Push(ViewType::GuildWarFortressView, param); });
}

}  // namespace game

#include "screens/startup/AuthAccount.h"

#include "account/team/ServerBulkDatas.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "screens/startup/UIAuthCancelPopup.h"
#include "server/requests/TeamRequests.h"

namespace game {

using SDK::Auth;

void AuthAccount::SignIn(AuthType type, Func<void(Auth::SignInResult)> callback) {
    if (type == AuthType::Guest) return Auth::SignIn(type, std::move(callback));
    const Ref<UIAuthCancelPopup> waiting = UIAuthCancelPopup::Show([type](UIPopupResult result) {
        if (result == UIPopupResult::Cancel) Auth::Cancel(type);
    });
    Auth::SignIn(type, [waiting, callback = std::move(callback)](Auth::SignInResult result) {
        if (waiting) waiting->Close();
        callback(result);
    });
}

void AuthAccount::RequestTeams(TellError tell, Func<void(List<Ptr<TeamSchema>>)> callback) const {
    using Answer = GameRequest::GetTeamsByAuthId::ResponseData;
    GameRequest::GetTeamsByAuthId::Request({int32_t(type), id}, [tell, callback](GameResponseType type, const Ptr<Answer>& answer) {
        if (type != GameResponseType::OK) return tell(type, [callback] { callback(nullptr); });
        List<Ptr<TeamSchema>> teams = Empty;
        for (const Ptr<TeamSchema>& team : answer ? answer->teams : List<Ptr<TeamSchema>>()) {
            TeamSchema::ServerBulkDatas known;
            known.actors = answer->actors;
            team->SetupServerBulkDatas(known);
            teams.push_back(team);
        }
        callback(teams);
        return true;
    });
}

void AuthAccount::BindTeam(const String& teamId, const AuthAccount& to, TellError tell, Func<void(bool)> callback) const {
    GameRequest::BindTeam::Request({int32_t(type), id, token, teamId, int32_t(to.type), to.id, to.token},
                                   [tell, callback](GameResponseType type, const auto&) {
                                       callback(type == GameResponseType::OK);
                                       return type == GameResponseType::OK || tell(type, nullptr);
                                   });
}

}  // namespace game

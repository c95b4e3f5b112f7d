/*
 * Signs in to an account, asks the game server for its teams, and moves, releases or restores one
 * of them. Requests answer through callbacks, and a refusal goes to `tell` as well, which informs
 * the player. Recover is a routine that joins popup and request into one flow by waiting on a
 * Reply for each.
 */
#include "screens/startup/AuthAccount.h"

#include "account/team/ServerBulkDatas.h"
#include "core/Reply.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "screens/startup/UIAuthCancelPopup.h"
#include "screens/startup/UISelectTeamPopup.h"
#include "server/AskServer.h"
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
    AskServer<GameRequest::GetTeamsByAuthId>({int32_t(type), id}, [callback](const auto& answer) {
        List<Ptr<TeamSchema>> teams = Empty;  // who has none has been heard all the same
        for (const Ptr<TeamSchema>& team : answer.teams) {
            TeamSchema::ServerBulkDatas known;
            known.actors = answer.actors;
            team->SetupServerBulkDatas(known);
            teams.push_back(team);
        }
        // After a refusal the caller hears null only when `tell` reports that the player has read
        // the message.
        callback(teams);
    }, [tell, callback](GameResponseType result) { return tell(result, [callback] { callback(nullptr); }); });
}

void AuthAccount::BindTeam(const String& teamId, const AuthAccount& to, TellError tell, Func<void(bool)> callback) const {
    AskServer<GameRequest::BindTeam>({int32_t(type), id, token, teamId, int32_t(to.type), to.id, to.token}, [callback] { callback(true); },
                                     [tell, callback](GameResponseType result) {
        // Here the caller hears of the refusal at once, before the message, so `tell` gets nothing
        // to call afterwards.
        callback(false);
        return tell(result, nullptr);
    });
}

// The parameters are values because the routine sleeps while it waits for player and server;
// references to the caller's objects could be gone by then.
Routine AuthAccount::Recover(AuthAccount account, Ptr<TeamSchema> team, TellError tell, Func<void(String)> callback) {
    if (team->deletedAt <= 0) {
        callback(team->_id);
        co_return;
    }
    const Reply<UIPopupResult> answered;
    UIRecoverTeamPopup::Show(*team, answered);
    const UIPopupResult answer = co_await answered;
    if (answer != UIPopupResult::No) {
        callback(answer == UIPopupResult::Yes ? team->_id : String());
        co_return;
    }
    const Reply<bool> released;
    // An account left at its defaults, type None with empty id and token, stands for no account
    // and so releases the team.
    account.BindTeam(team->_id, {}, tell, released);
    const bool isFree = co_await released;
    if (!isFree) Auth::SignOut(account.type);
    // After a refused release the team is still bound, so the answer is null and not the empty id
    // that begins anew.
    callback(isFree ? String(Empty) : String());
}

}  // namespace game

#include "screens/friend/FriendUtil.h"

#include "account/team/ServerBulkDatas.h"
#include "account/team/Session.h"
#include "data/Global.h"
#include "screens/friend/FriendView.h"
#include "screens/friend/UIFriendTeamInfoPopup.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/FriendRequests.h"
#include "ui/ViewLoader.h"

namespace game {

void FriendUtil::RequestGetFriends(Func<void()> successCallback, Func<void()> failCallback) {
    AskServer<GameRequest::GetFriends>({}, [successCallback, failCallback](const auto& answer) {
        Session::Instance().Team().friends = answer.friends;
        ForgetThoseWhoAreFriends();
        Keep(Session::Instance().TeamCache()->FriendTeamsCache, answer, GameClient::Instance().LastTimestamp());
        if (successCallback) successCallback();
    }, [failCallback] {
        if (failCallback) failCallback();
    });
}

void FriendUtil::ForgetThoseWhoAreFriends() {
    Session::Instance().Team().RemoveAllInvalidInviters();
    Session::Instance().TeamCache()->RemoveAllInvalidCachedInviterTeamSchemas();
    Session::Instance().TeamCache()->RemoveAllInvalidCachedRecommendedFriendTeamSchemas();
}

void FriendUtil::Assemble(const List<Ptr<TeamSchema>>& teams, const List<Ptr<ActorSchema>>& actors, const List<Ptr<GuildSchema>>& guilds) {
    Dict<String, List<Ptr<ActorSchema>>> heroes;  // by their team: a hundred companies bring thousands
    for (const auto& hero : actors)
        if (hero) heroes[hero->teamId].push_back(hero);
    for (const auto& team : teams) {
        if (!team) continue;
        TeamSchema::ServerBulkDatas own;
        own.actors = Empty;
        if (const auto* its = heroes.Find(team->_id)) own.actors = *its;
        team->SetupServerBulkDatas(own);
        if (team->guildId.empty() || team->guildId == Global::NullObjectId) continue;
        for (const auto& guild : guilds)
            if (guild && guild->_id == team->guildId) {
                team->SetupGuild(guild);
                break;
            }
    }
}

void FriendUtil::ShowTeam(const String& teamId) {
    RequestGetFriendTeamInfoUtil::Request(teamId, [](bool success, const auto& answer) {
        if (success) UIFriendTeamInfoPopup::Show(answer->team, answer->actorIds, answer->raceTypes, answer->repActorRaceType, nullptr);
    });
}

void FriendUtil::ShowCommonReward() {
    const auto param = std::make_shared<FriendViewParam>();
    param->startupMode = "CommonReward";
    ViewLoader::Instance().Push(ViewType::FriendView, param);
}

}  // namespace game

/*
 * Times two screens about friends, starting from a made-up server answer. The answer and the
 * player's own friend records are filled together, with the same ids, before the player goes home;
 * then the friend list and the popup of one company are opened through Visits.
 */
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "bench/startup/Visits.h"
#include "bench/team/BigAccount.h"
#include "core/TimeUtil.h"
#include "screens/friend/FriendUtil.h"
#include "screens/friend/UIFriendTeamInfoPopup.h"
#include "server/requests/FriendRequests.h"

using namespace game;

namespace {

/// 100 friends with 50 heroes each, from the answer to the picture, and another company with 300 heroes.
void LookAtFriends(benchmark::State& state) {
    constexpr int Friends = 100, Heroes = 50;
    for (auto _ : state) {
        Visits player(state);
        TeamSchema& own = Team();
        GameRequest::GetFriends::ResponseData answer;
        answer.actors = MakeAnswer(Friends, Heroes, 0).actors;
        // Starts from an empty list, so that the records match the 100 teams of the answer.
        own.friends = Empty;
        for (int i = 0; i < Friends; ++i) {
            const auto team = std::make_shared<TeamSchema>();
            team->_id = Id(int64_t(i) * 100000);
            team->name = "Somebody";
            team->level = 1 + i;
            // Counts on heroes lying in blocks of 50, one block a friend: friend 3 is shown by
            // actor 150.
            team->repActorId = answer.actors[size_t(i * Heroes)]->_id;
            answer.teams.push_back(team);
            const auto record = std::make_shared<FriendSchema>();
            record->id = team->_id;
            own.friends.push_back(record);
        }
        player.GoHome();
        // Taking the answer into the cache is part of what is timed, along with the opening of the
        // view.
        player.See("100 friends", [&] {
            FriendUtil::Keep(Session::Instance().TeamCache()->FriendTeamsCache, answer, Now());
            ViewLoader::Instance().Push(ViewType::FriendView);
        });

        List<String> ids = Empty;
        List<int32_t> races = Empty;
        // Takes the first six blocks of 50 as if they were one company.
        for (int i = 0; i < 300; ++i) {
            ids.push_back(answer.actors[size_t(i)]->_id);
            races.push_back(answer.actors[size_t(i)]->race);
        }
        player.See("their 300 heroes", [&] { UIFriendTeamInfoPopup::Show(answer.teams[0], ids, races, races[0], nullptr); });
    }
}
BENCHMARK(LookAtFriends)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace

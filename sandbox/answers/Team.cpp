// The team's own page, its progress, and what the main screens ask for on arrival.

#include "core/TimeUtil.h"
#include "data/MessageRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "sandbox/Progress.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/ArenaRequests.h"
#include "server/requests/FriendRequests.h"
#include "startup/EnterMainViewsUtil.h"

namespace game {
namespace {

// Nobody else lives here: no mails, no friends, no arena.
const Answers<GameRequest::EnterMainViews> enterMainViews([](Caller& caller, const auto&, auto& answer) {
    const int64_t now = TimeUtil::GetCurrentServerTick();
    const BegunEvents begun(caller.State(), 0, now);
    answer.newSpDailyRewards = begun.attendance;
    answer.newSpGrowRewards = begun.growth;
    answer.newDailyAchievementEvents = begun.achievements;
    Count(caller, AchievementEvents::OfArrival(EnterMainViewsUtil::BeginDay(caller.Team(), now), answer.friendNum));
});
const Answers<GameRequest::GetArenaInvitationList> getArenaInvitationList([](Caller&, const auto&, auto&) {});
const Answers<GameRequest::GetArenaToken> getArenaToken([](Caller&, const auto&, auto& answer) { answer.token = Empty; });
const Answers<GameRequest::EndArenaBattle> endArenaBattle([](Caller&, const auto&, auto&) { throw Refusal("Arena_NoResult"); });
const Answers<GameRequest::GetGameNotices> getGameNotices([](Caller&, const auto&, auto&) {});

const Answers<GameRequest::SetTeamProgress> setTeamProgress([](Caller& caller, const auto& sent, auto&) {
    if (sent.progress <= caller.Team().progress) return;
    caller.Team().progress = sent.progress;
    caller.Changed();
});
const Answers<GameRequest::CompleteTutorial> completeTutorial([](Caller& caller, const auto& sent, auto&) {
    List<int32_t>& done = caller.Team().tutorials;
    for (const int32_t id : done)
        if (id == sent.tid) return;
    done.push_back(sent.tid);
    caller.Changed();
});

const Answers<GameRequest::VerifyTeamName> verifyTeamName([](Caller& caller, const auto& sent, auto& answer) {
    answer.result = sent.name.empty() ? "invalid" : caller.GetAccounts().TeamNamed(sent.name).empty() ? "ok" : "used";
});
const Answers<GameRequest::ChangeTeamDesc> changeTeamDesc([](Caller& caller, const auto& sent, auto&) {
    caller.Team().desc = sent.desc;
    caller.Changed();
});
const Answers<GameRequest::ChangeTeamCountry> changeTeamCountry([](Caller& caller, const auto& sent, auto&) {
    caller.Team().country = sent.country;
    caller.Changed();
});
const Answers<GameRequest::ChangeTeamRepActor> changeTeamRepActor([](Caller& caller, const auto& sent, auto&) {
    for (const auto& actor : caller.State().actors)
        if (actor->_id == sent.actorId) {
            caller.Team().repActorId = sent.actorId;
            caller.Changed();
            return;
        }
    throw Refusal("Actor_NotFoundHere");
});

}  // namespace
}  // namespace game

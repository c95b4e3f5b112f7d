// Keys and addresses of the live server, and what it has to know of the accounts.

#include "arena/server/ActorInfo.h"
#include "core/Global.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/PvpRecords.h"
#include "engine/record/RecordJson.h"
#include "sandbox/Payment.h"
#include "sandbox/live/Places.h"
#include "server/requests/ArenaRequests.h"

namespace game {
namespace {

using Arena::Virtual::ActorInfo;

template <class Answer>
void TellWay(Caller& caller, Answer& answer) {
    answer.ip = "127.0.0.1";
    answer.port = caller.Live().Port();
    answer.authKey = caller.Live().NewKey(caller.Team()._id);
}
/// The live thread has it before anything that the client says next.
void Choose(Caller& caller, Ptr<ActorInfo> hero, bool isHired) {
    caller.Live().Post([&live = caller.Live(), teamId = caller.Team()._id, hero = std::move(hero), isHired] {
        ChosenHeroes& chosen = live.Part<ChosenHeroes>();
        (isHired ? chosen.hired : chosen.heroes)[teamId] = hero;
    });
}

const Answers<GameRequest::GetArenaAuthKey> getKey([](Caller& caller, const auto&, auto& answer) {
    answer.authKey = caller.Live().NewKey(caller.Team()._id);
});
const Answers<GameRequest::GetLobbyServerInfo> getLobby([](Caller& caller, const auto&, auto& answer) { TellWay(caller, answer); });
const Answers<GameRequest::GetGuildServerInfo> getGuild([](Caller& caller, const auto&, auto& answer) { TellWay(caller, answer); });

const Answers<GameRequest::GetArenaToken> getToken([](Caller& caller, const auto&, auto& answer) {
    if (const auto token = caller.Live().desk.Token(caller.Team()._id)) answer.token = ToJson(*token);
});

const Answers<GameRequest::SetActorInfo> setHero([](Caller& caller, const auto& sent, auto&) {
    const Ptr<ActorSchema> hero = caller.Team().FindActor(sent.actorId);
    if (!hero) throw Refusal("Actor_NotFoundHere");
    Choose(caller, ActorInfo::Create(*hero, sent.equipPresetIdx), false);
});

/// One whom the game lends to everybody for the week.
const Answers<GameRequest::SetRotationActorInfo> setLentHero([](Caller& caller, const auto& sent, auto&) {
    const ArenaBalanceData& arena = *BalanceManager::GetArenaBalanceData();
    if (!arena.IsRotationHero(sent.gameType, sent.race, caller.Now())) throw Refusal("Actor_NotPossible");
    for (const auto& hero : arena.GetAllRotationHeroActorSchema(sent.gameType)) {
        if (hero->race != sent.race) continue;
        hero->_id = Global::CreateObjectId();
        hero->teamId = caller.Team()._id;
        const Ptr<ActorSchema> own = caller.Team().FindActorByRaceType(sent.race);
        hero->costume = own && own->costume == sent.costume ? sent.costume : 0;
        return Choose(caller, ActorInfo::Create(hero), false);
    }
});

const Answers<GameRequest::CreateArenaReviveTicket> createTicket([](Caller& caller, const auto& sent, auto& answer) {
    const ArenaBalanceData& arena = *BalanceManager::GetArenaBalanceData();
    const int32_t before = sent.deathCount - 1, most = arena.GetMaxReviveCount(sent.gameType);
    if (before < 0 || (most >= 0 && before >= most)) throw Refusal("Actor_NotPossible");
    const bool isSolo = sent.gameId == "solo";  // whose server is the client's own
    LiveDesk& desk = caller.Live().desk;
    if (!isSolo && desk.HasTicket(caller.Team()._id, sent.gameId, sent.deathCount)) return;  // paid, and not used yet
    if (before >= arena.GetFreeReviveCount(sent.gameType)) {
        answer.useCost = true;
        if (const auto cost = arena.CreateReviveCost(sent.gameType))
            Agree(caller, answer, {AnalyticsActionType::CreateArenaReviveTicket, {cost}});
    }
    if (!isSolo) desk.AddTicket(caller.Team()._id, sent.gameId, sent.deathCount);
});

}  // namespace
}  // namespace game

// Keys and addresses of the live server, and what it has to know of the accounts.

#include "account/modes/ArenaDeals.h"
#include "account/modes/ArenaRule.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/server/ActorInfo.h"
#include "core/Global.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/PvpRecords.h"
#include "engine/record/RecordJson.h"
#include "sandbox/Neighbours.h"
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
        hero->_id = ActorInfo::LentId(Global::CreateObjectId());
        hero->teamId = caller.Team()._id;
        const Ptr<ActorSchema> own = caller.Team().FindActorByRaceType(sent.race);
        hero->costume = own && own->costume == sent.costume ? sent.costume : 0;
        return Choose(caller, ActorInfo::Create(hero), false);
    }
});

/// Another company's hero, or one more of one's own under a name made up for him: a mind leads him.
const Answers<GameRequest::SetUserBotActorInfo> hire([](Caller& caller, const auto& sent, auto&) {
    const Ptr<TeamSchema> lender = sent.isMyHero ? nullptr : Neighbours::Find(caller, sent.teamId);
    if (sent.isMyHero ? !Global::IsMyHeroBotTeamId(sent.teamId) : !lender || lender->_id == caller.Team()._id)
        throw Refusal("Actor_NotPossible");
    const Ptr<ActorSchema> hero = (lender ? *lender : caller.Team()).FindActor(sent.actorId);
    if (!hero) throw Refusal("Actor_NotFoundHere");
    const Ptr<ActorInfo> hired = ActorInfo::Create(*hero, sent.presetIdx);
    hired->schema->teamId = sent.teamId;
    if (lender) hired->teamName = lender->name;
    hired->guildMark = -1;
    Choose(caller, hired, true);
});

const Answers<GameRequest::CreateArenaReviveTicket> createTicket([](Caller& caller, const auto& sent, auto& answer) {
    const ArenaBalanceData& arena = *BalanceManager::GetArenaBalanceData();
    if (sent.deathCount < 1) throw Refusal("Actor_NotPossible");
    const int32_t before = sent.deathCount - 1, most = arena.GetMaxReviveCount(sent.gameType);
    if (most >= 0 && before >= most) throw Refusal("Actor_NotPossible");
    const bool isSolo = sent.gameId == "solo";  // whose server is the client's own
    LiveDesk& desk = caller.Live().desk;
    if (!isSolo && desk.HasTicket(caller.Team()._id, sent.gameId, sent.deathCount)) return;  // paid, and not used yet
    answer.useCost = before >= arena.GetFreeReviveCount(sent.gameType);
    if (answer.useCost) Agree(caller, answer, ArenaDeals::Revive(sent.gameType));
    if (!isSolo) desk.AddTicket(caller.Team()._id, sent.gameId, sent.deathCount);
});

// ---- from the start to the end ----

const Answers<GameRequest::StartArenaBattle> start([](Caller& caller, const auto& sent, auto& answer) {
    const auto rule = BalanceManager::GetArenaBalanceData()->GetRule(sent.type, -1, -1);
    if (!rule || rule->levelName.empty()) throw Refusal("Arena_NotPossible");
    List<ArenaDeals::Hired> hired;
    for (const auto& hero : sent.userBots)
        hired.push_back({hero->teamId, hero->grade, hero->awkLevel, caller.Team().FindFriend(hero->teamId) != nullptr});
    Agree(caller, answer, ArenaDeals::Start(sent.type, sent.isHelper, hired));
    caller.Live().desk.SetStart(caller.Team()._id, {sent.type, sent.isSolo, sent.isHelper, caller.Now()});
});

/// The most that a clear can be worth.
int32_t BestScore(const ArenaRule& rule) {
    int32_t bonus = 0;
    for (const auto& one : rule.bonusScores) bonus += one ? one->score : 0;
    return exact::ToInt(rule.remainTimeBonusScoreFactor * float(rule.gameDuration) / 1000) + rule.clearScore + bonus;
}

/// Who has played with others is told what the live server has seen; of a game played alone the client is believed, within reason.
const Answers<GameRequest::EndArenaBattle> end([](Caller& caller, const auto& sent, auto& answer) {
    LiveDesk& desk = caller.Live().desk;
    const String& teamId = caller.Team()._id;
    if (const std::optional<LiveResult> result = desk.TakeResult(teamId)) {
        const Arena_GameEntryInfo* entry = ArenaExtensions::FindEntry(result->room.get(), teamId);
        answer.gameType = result->room->type;
        answer.sourceId = result->room->sourceId;
        answer.result = result->state;
        answer.score = result->score;
        answer.playTime = int32_t(result->playTime);
        answer.isHelper = entry && entry->isHelper;
        answer.actors = Empty;
        for (const LiveResult::Hero& hero : result->heroes) {
            const Ptr<ActorSchema> own = caller.Team().FindActor(hero.id);
            answer.actors.push_back(std::make_shared<GameRequest::EndArenaBattle::ActorData>(GameRequest::EndArenaBattle::ActorData{
                hero.id, hero.race, hero.kill, hero.death, hero.assist, own ? own->proficiency : 0}));
        }
        return;
    }
    const std::optional<LiveStart> start = sent.checkLostAndFound ? std::nullopt : desk.TakeStart(teamId);
    if (!start || !start->isSolo) throw Refusal("Arena_NoResult");
    const auto rule = BalanceManager::GetArenaBalanceData()->GetRule(start->gameType, -1, -1);
    answer.gameType = start->gameType;
    answer.result = sent.resultState == 1;
    answer.isHelper = start->isHelper;
    answer.score = answer.result && sent.extraData && rule ? std::clamp(sent.extraData->gameScore, 0, BestScore(*rule)) : 0;
    answer.playTime = int32_t(std::clamp<int64_t>(caller.Now() - start->time, 0, rule ? rule->gameDuration : 0));
});

}  // namespace
}  // namespace game

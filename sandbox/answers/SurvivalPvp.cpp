// The House of Shut Doors: who has got how far, who waits behind which door, and runs that are still going on.

#include <algorithm>

#include "account/hero/ActorPower.h"
#include "account/modes/SurvivalPvpDeals.h"
#include "account/modes/SurvivalPvpEntrySchemaUtil.h"
#include "account/modes/SurvivalPvpOpponents.h"
#include "core/MersenneTwister.h"
#include "core/PlanSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/MissionRecords.h"
#include "data/RankRecords.h"
#include "data/RecordLists.h"
#include "engine/record/Copy.h"
#include "engine/record/Record.h"
#include "engine/record/RecordJson.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "sandbox/Sandbox.h"
#include "server/requests/SurvivalPvpRequests.h"

namespace game {
namespace {

using namespace GameRequest;
using Entry = SurvivalPvpEntrySchema;
constexpr const char *Runs = "run behind doors", *Standings = "standing behind doors";

/// What the entry has no room for.
struct OpenDoor {
    int32_t cycle = 1, seed = 0;
    String opponentId = Empty;
    bool isFighting = false;  // the middle of a door
    static const RecordType Type;
};
RECORD(OpenDoor, cycle, seed, opponentId, isFighting)

const StageBalanceData& Stages() { return *BalanceManager::GetStageBalanceData(); }

OpenDoor DoorOf(const Caller& caller) {
    const String word = caller.GetAccounts().Posted(Runs).ValueOf(caller.Team()._id);
    return word.empty() ? OpenDoor() : *FromJson<OpenDoor>(word);
}
void Keep(const Caller& caller, const OpenDoor& door) { caller.GetAccounts().Post(Runs, caller.Team()._id, ToJson(door)); }

// ---- who has got how far ----

/// Neighbour by neighbour the companies get further: three at each door, a door more or less from day to day.
int32_t ScoreOf(size_t neighbour, int64_t now) {
    constexpr int32_t Guests = 9;
    constexpr float Fast = 45;
    TeamSchema& team = *Neighbours::All()[neighbour];
    int32_t best = 0;
    for (const auto& hero : team.actors) best = std::max(best, ActorPower::current->CalcActorBattlePower(*hero, {}));
    const int32_t doors =
        std::max(1, 1 + int32_t(neighbour) / 3 + int32_t((now / PlanSchemaUtil::OneDay + int64_t(neighbour) * 7) % 3) - 1);
    int32_t score = Stages().CalcSurvivalPvpDefaultScore(best);
    for (int32_t door = 1; door <= doors; ++door)
        score += Guests * std::max(0, Stages().GetSurvivalPvpOppHeroScore(door)) +
                 int32_t(std::max(0.0f, Stages().GetSurvivalPvpTimeLimit(door) - Fast)) * SurvivalPvpDeals::Rules().timeScorePerSec;
    return score;
}
List<Ptr<RankDataSchema>> Ranking(const Caller& caller) {
    List<Ptr<RankDataSchema>> ranking = Empty;
    const auto add = [&ranking](const String& team, int32_t score) {
        ranking.push_back(std::make_shared<RankDataSchema>());
        ranking.back()->m = team;
        ranking.back()->s = score;
    };
    for (size_t i = 0; i < Neighbours::All().size(); ++i) add(Neighbours::All()[i]->_id, ScoreOf(i, caller.Now()));
    for (const auto& [team, word] : caller.GetAccounts().Posted(Standings)) {
        const Ptr<Entry> entry = FromJson<Entry>(word);
        if (entry && SurvivalPvpEntrySchemaUtil::IsActivelyAssignedTier(*entry, caller.Now())) add(team, entry->bestScore);
    }
    std::ranges::sort(ranking, [](const auto& a, const auto& b) { return a->s != b->s ? a->s > b->s : a->m.View() < b->m.View(); });
    for (size_t i = 0; i < ranking.size(); ++i) ranking[i]->cachedRank = int32_t(i) + 1;
    return ranking;
}
/// Tells everybody how far it has come. Of how many it is the rank.
int32_t Post(const Caller& caller, Entry& entry) {
    Entry known = entry;
    known.actorStates = Empty;
    caller.GetAccounts().Post(Standings, caller.Team()._id, ToJson(known));
    const auto ranking = Ranking(caller);
    const Ptr<RankDataSchema> own = FindRecord(ranking, &RankDataSchema::m, caller.Team()._id);
    entry.rank = own ? own->cachedRank : 0;
    return int32_t(ranking.size());
}

// ---- the caller's own entry ----

Ptr<Entry> OwnEntry(const Caller& caller) {
    if (SurvivalPvpDeals::IsPreparing(caller.Now())) throw Refusal("SurvivalPvp_Preparing");
    Ptr<Entry>& entry = caller.Team().survivalPvpEntry;
    if (!entry) entry = std::make_shared<Entry>();
    entry->teamId = caller.Team()._id;
    return entry;
}
Ptr<Entry> RunningEntry(const Caller& caller) {
    const Ptr<Entry> entry = OwnEntry(caller);
    if (!SurvivalPvpDeals::IsInRun(*entry, caller.Now())) throw Refusal("SurvivalPvp_BattleExpired");
    return entry;
}
/// The first request after midnight reckons what yesterday's place was worth.
void BeginDay(const Caller& caller, Entry& entry) {
    const int64_t today = PlanSchemaUtil::GetPeriodStart(SurvivalPvpDeals::Rules().rewardResetPlan, caller.Now());
    if (entry.rewardResetTime >= today) return;
    const bool stoodThere = entry.tierAssignedTime > 0 && entry.tierAssignedTime < today && entry.rank > 0;
    entry.rewardResetTime = today;
    entry.rewardRank = stoodThere ? entry.rank : 0;
    entry.rewardTotalRank = stoodThere ? int32_t(Ranking(caller).size()) : 0;
}
/// Who leaves in the middle of a door pays a share of his score. The door begins anew.
template <class Answer>
void LeaveDoor(const Caller& caller, Entry& entry, Answer& answer) {
    OpenDoor door = DoorOf(caller);
    answer.prevScore = answer.newScore = entry.score;
    if (!door.isFighting) return;
    answer.hasPenalty = true;
    entry.score = answer.newScore = Stages().CalcScoreWithPenalty(entry.score, ++entry.penaltyCnt);
    door.isFighting = false;
    Keep(caller, door);
}

const Answers<EnterSurvivalPvp> enter([](Caller& caller, const auto&, auto& answer) {
    const Ptr<Entry> entry = OwnEntry(caller);
    BeginDay(caller, *entry);
    if (!SurvivalPvpDeals::IsInRun(*entry, caller.Now())) entry->isBattleStarted = false;
    else LeaveDoor(caller, *entry, answer);
    answer.prevRank = entry->rank;
    answer.totalRank = Post(caller, *entry);
    answer.deadActorNum = int32_t(std::ranges::count_if(entry->actorStates, [](const auto& state) { return state && state->hpRate <= 0; }));
    answer.entry = entry;
});

const Answers<AssignSurvivalPvpTier> assignTier([](Caller& caller, const auto&, auto& answer) {
    const Ptr<Entry> entry = OwnEntry(caller);
    const TeamSchema& team = caller.Team();
    if (!SurvivalPvpDeals::HasSquads(team) || SurvivalPvpEntrySchemaUtil::IsActivelyAssignedTier(*entry, caller.Now()))
        throw Refusal("SurvivalPvp_BattleExpired");
    List<Ptr<ActorSchema>> guards = Empty;
    List<String> ids = Empty;
    for (const auto& slot : team.GetSquad(SquadSchema::SurvivalPvpDefSquadIdx)->slots)
        if (const Ptr<ActorSchema> hero = slot ? team.FindActor(slot->actorId) : nullptr) {
            guards.push_back(hero);
            ids.push_back(hero->_id);
        }
    *entry = {.teamId = team._id,
              .rewardRank = entry->rewardRank,
              .rewardTotalRank = entry->rewardTotalRank,
              .rewardResetTime = entry->rewardResetTime};
    entry->tier = std::max(1, Stages().AssignSurvivalPvpTier(team.CalcBattlePowerByActorIds(ids, int32_t(EquipPresetIdx::Pvp))));
    entry->tierAssignedTime = caller.Now();
    entry->defaultScore = entry->score = entry->bestScore = Stages().CalcSurvivalPvpDefaultScore(guards);
    answer.totalRank = Post(caller, *entry);
    answer.tier = entry->tier;
    answer.tierAssignedTime = entry->tierAssignedTime;
    answer.rank = entry->rank;
    answer.defaultScore = entry->defaultScore;
});

// ---- runs ----

/// One company, not far from the caller's place: the further the door, the better those who wait there.
OpenDoor Open(const Caller& caller, int32_t cycle) {
    OpenDoor door{.cycle = cycle, .seed = NewSeed()};
    const auto ranking = Ranking(caller);
    const SurvivalPvpSearchData* search = Stages().GetSurvivalPvpOpponentSearchData(cycle);
    const auto own = std::ranges::find(ranking, caller.Team()._id, [](const auto& row) { return row->m; }) - ranking.begin();
    List<String> near = Empty;
    for (int64_t i = 0; i < int64_t(ranking.size()); ++i)
        if (i != own && search && i >= own - search->upperRange && i <= own + search->lowerRange) near.push_back(ranking[size_t(i)]->m);
    if (!near.empty()) door.opponentId = near[size_t(MersenneTwister(door.seed).Next(int32_t(near.size()) - 1))];
    return door;
}

/// As it guards its door; null when it has nobody there.
Ptr<TeamSchema> GuardsOf(const Caller& caller, const String& id) {
    const Ptr<TeamSchema> found = id.empty() ? nullptr : Neighbours::Find(caller, id);
    if (!found) return nullptr;
    const auto team = std::make_shared<TeamSchema>(*found);
    if (team->isAI) {
        SurvivalPvpOpponents::SetDefence(*team);
        for (const auto& slot : team->GetSquad(SquadSchema::SurvivalPvpDefSquadIdx)->slots)
            Neighbours::With(team->FindActor(slot->actorId)->race);
    }
    const Ptr<SquadSchema> squad = team->GetSquad(SquadSchema::SurvivalPvpDefSquadIdx);
    return squad && std::ranges::any_of(squad->slots, [&](const auto& slot) { return slot && team->FindActor(slot->actorId); }) ? team
                                                                                                                                : nullptr;
}

template <class Answer>
void Tell(const Caller& caller, const OpenDoor& door, Answer& answer) {
    answer.cycle = door.cycle;
    answer.cycleSeed = door.seed;
    Ptr<TeamSchema> team = GuardsOf(caller, door.opponentId);
    if (!team) team = SurvivalPvpOpponents::Make(door.cycle, door.seed);
    if (!team) return;
    answer.opponentTeams.push_back(Neighbours::Card(*team));
    answer.opponentSquads.push_back(Clone(*team->GetSquad(SquadSchema::SurvivalPvpDefSquadIdx)));
    answer.opponentSquads.back()->teamId = team->_id;
    for (const auto& slot : answer.opponentSquads.back()->slots) {
        const Ptr<ActorSchema> hero = slot ? team->FindActor(slot->actorId) : nullptr;
        if (!hero) continue;
        answer.opponentActors.push_back(hero);
        for (size_t preset = 0; preset < hero->presetEquips.size(); ++preset)
            for (const Ptr<ItemSchema>& worn : hero->presetEquips[preset])
                if (hero->GetItemEquippedPresetIdx(worn->_id) == int32_t(preset)) answer.opponentItems.push_back(worn);
    }
}

const Answers<StartSurvivalPvpBattle> start([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<Entry> entry = OwnEntry(caller);
    const int64_t now = caller.Now();
    if (!SurvivalPvpDeals::HasSquads(caller.Team()) || !SurvivalPvpEntrySchemaUtil::IsActivelyAssignedTier(*entry, now))
        throw Refusal("SurvivalPvp_BattleExpired");
    if (sent.restart || !SurvivalPvpDeals::IsInRun(*entry, now)) {
        const bool isOpen = sent.cycle >= 1 && sent.cycle <= Stages().GetMaxSkipableCycle(entry->bestScore);
        if (!isOpen || SurvivalPvpEntrySchemaUtil::GetRemainedBattleCnt(entry.get(), now) < 1) throw Refusal("SurvivalPvp_BattleExpired");
        SurvivalPvpDeals::BeginRun(caller.Team(), *entry, sent.cycle, now);
        Keep(caller, Open(caller, sent.cycle));
    }
    answer.attrTag = entry->attrTag = Stages().GetSurvivalPvpAttrTagByTime(now);
});

const Answers<GetCurSurvivalPvpCycle> current([](Caller& caller, const auto&, auto& answer) {
    const Ptr<Entry> entry = RunningEntry(caller);
    Tell(caller, DoorOf(caller), answer);
    answer.actorStates = entry->actorStates;
    answer.extraBuffOps = entry->extraBuffOps;
    answer.score = entry->score;
    answer.timeScore = entry->timeScore;
});

const Answers<StartSurvivalPvpCycle> startCycle([](Caller& caller, const auto&, auto&) {
    RunningEntry(caller);
    OpenDoor door = DoorOf(caller);
    door.isFighting = true;
    Keep(caller, door);
});

/// No more than all who can wait behind a door are worth, each as their leader, and the whole time.
int32_t MostOf(int32_t cycle) {
    constexpr int32_t Guests = 16;
    const SurvivalPvpData& rules = SurvivalPvpDeals::Rules();
    const int32_t each = std::max({0, Stages().GetSurvivalPvpOppHeroScore(cycle), Stages().GetSurvivalPvpOppMonsterScore(cycle)});
    return int32_t(float(Guests * each) * (1 + rules.killPlusScoreRate)) +
           int32_t(std::max(0.0f, Stages().GetSurvivalPvpTimeLimit(cycle)) * float(rules.timeScorePerSec));
}
int32_t Judged(const Entry& entry, const OpenDoor& door, int32_t score) {
    return std::clamp(score, entry.score, entry.score + MostOf(door.cycle));
}

const Answers<GoToNextSurvivalPvpCycle> next([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<Entry> entry = RunningEntry(caller);
    const OpenDoor door = DoorOf(caller);
    if (!door.isFighting) throw Refusal("SurvivalPvp_BattleExpired");
    entry->score = Judged(*entry, door, sent.score);
    entry->timeScore += std::clamp(sent.timeScore, 0, MostOf(door.cycle));
    SurvivalPvpDeals::KeepStates(caller.Team(), *entry, sent.changedActorStates);
    entry->bestCycle = std::max(entry->bestCycle, door.cycle);
    const OpenDoor following = Open(caller, door.cycle + 1);
    Keep(caller, following);
    Tell(caller, following, answer);
});

const Answers<ExitSurvivalPvpCycle> exitCycle([](Caller& caller, const auto&, auto& answer) {
    const Ptr<Entry> entry = RunningEntry(caller);
    if (entry->exitCnt >= SurvivalPvpDeals::Rules().maxBattleExitCnt) throw Refusal("SurvivalPvp_BattleExpired");
    ++entry->exitCnt;
    LeaveDoor(caller, *entry, answer);
});

const Answers<EndSurvivalPvpBattle> end([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<Entry> entry = RunningEntry(caller);
    SurvivalPvpDeals::EndRun(*entry, Judged(*entry, DoorOf(caller), sent.score));
    Post(caller, *entry);
    answer.defaultScore = entry->defaultScore;
    answer.curRank = entry->rank;
    Agree(caller, answer, {});
});

const Answers<GetSurvivalPvpReward> getReward([](Caller& caller, const auto&, auto& answer) {
    const Ptr<Entry> entry = OwnEntry(caller);
    if (entry->rewardRank < 1) throw Refusal("SurvivalPvp_BattleExpired");
    answer.rewards = Stages().MakeSurvivalPvpRewards(0, entry->rewardRank, entry->rewardTotalRank);
    Agree(caller, answer, SurvivalPvpDeals::TakeReward(*entry));
});

const Answers<GetSurvivalPvpTopRanking> topRanking([](Caller& caller, const auto& sent, auto& answer) {
    constexpr int32_t Most = 30;
    const auto ranking = Ranking(caller);
    const int32_t first = std::max(1, sent.startRank) - 1;
    for (int32_t i = first; i < int32_t(ranking.size()) && i - first < std::min(sent.num, Most); ++i) {
        const Ptr<TeamSchema> team = Neighbours::Find(caller, ranking[size_t(i)]->m);
        if (!team) continue;
        answer.ranks.push_back(ranking[size_t(i)]);
        answer.teams.push_back(Neighbours::Card(*team));
        if (const Ptr<ActorSchema> hero = Neighbours::Representative(*team)) answer.actors.push_back(hero);
    }
});

}  // namespace
}  // namespace game

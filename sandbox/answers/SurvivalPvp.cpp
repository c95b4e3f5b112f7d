// The House of Shut Doors: who has got how far, who waits behind which door, and runs that are still going on.

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/RewardGenDataUtil.h"
#include "account/modes/SurvivalPvpDeals.h"
#include "account/modes/SurvivalPvpEntrySchemaUtil.h"
#include "account/modes/SurvivalPvpOpponents.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RankRecords.h"
#include "data/RecordLists.h"
#include "engine/record/Copy.h"
#include "engine/record/Record.h"
#include "engine/record/RecordJson.h"
#include "engine/text/Format.h"
#include "sandbox/Battles.h"
#include "sandbox/Letters.h"
#include "sandbox/Medals.h"
#include "sandbox/MidnightPlaces.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "sandbox/RankingPage.h"
#include "sandbox/Sandbox.h"
#include "sandbox/ScoreBoard.h"
#include "server/requests/SurvivalPvpRequests.h"

namespace game {
namespace {

using namespace GameRequest;
using Entry = SurvivalPvpEntrySchema;
// Names under which words are posted by team id: the first holds an OpenDoor as JSON, the second
// an Entry without its hero states.
constexpr const char *Runs = "run behind doors", *Standings = "standing behind doors";

/// What the entry has no room for.
struct OpenDoor {
    // The seed picks the opponent, and makes one up where nobody is found, so the same door shows
    // the same guests however often it is asked for.
    int32_t cycle = 1, seed = 0;
    String opponentId = Empty;
    bool isFighting = false;  // the middle of a door
    List<Ptr<SurvivalPvpBonusStateSchema>> bonusStates = Empty;
    int32_t bonusGold = 0;
    // A flat list of pairs, the bonus index and then its seed: four numbers are two chests. Both
    // must be added together, as the readers step by two.
    List<int32_t> bonusChestIdxs = Empty;
    static const RecordType Type;
};
RECORD(OpenDoor, cycle, seed, opponentId, isFighting, bonusStates, bonusGold, bonusChestIdxs)

OpenDoor DoorOf(const Caller& caller) {
    // A team with nothing posted gets a fresh door: cycle 1, seed 0, no gains. Keep with an empty
    // door brings it back to that state.
    const String word = caller.GetAccounts().Posted(Runs).ValueOf(caller.Team()._id);
    return word.empty() ? OpenDoor() : *FromJson<OpenDoor>(word);
}
void Keep(const Caller& caller, const OpenDoor& door) { caller.GetAccounts().Post(Runs, caller.Team()._id, ToJson(door)); }

// ---- who has got how far ----

/// Neighbour by neighbour the companies get further, as many at each door, and a door more or less from week to week.
Ptr<Entry> EntryOf(size_t neighbour, int64_t now) {
    constexpr int32_t Guests = 9;
    // Spreads the neighbours evenly over the doors: with 40 of them and a maxCycle of 20,
    // neighbour 10 gets 10 * 20 / 40 = 5.
    const auto door = int32_t(neighbour * size_t(SurvivalPvpDeals::Rules().maxCycle) / Neighbours::All().size());
    constexpr float Fast = 45;
    // Worked out once, at the first call, and read by position afterwards, so the order of
    // Neighbours::All() must not change while the program runs.
    static const std::vector<int32_t> begins = [] {  // as their strongest heroes would, but for their gear: they get that as they are met
        std::vector<int32_t> scores;
        for (const auto& team : Neighbours::All()) {
            List<Ptr<ActorSchema>> heroes = Empty;
            for (const auto& hero : team->actors) {
                // The gear is taken off a clone, so that the neighbour himself keeps his.
                heroes.push_back(hero->Clone());
                heroes.back()->presetEquips = Empty;
            }
            scores.push_back(StageRows().CalcSurvivalPvpDefaultScore(heroes));
        }
        return scores;
    }();
    const auto entry = std::make_shared<Entry>();
    entry->teamId = Neighbours::All()[neighbour]->_id;
    entry->tier = 1;
    const int64_t week = PlanSchemaUtil::GetPeriodStart(SurvivalPvpDeals::Rules().resetPlan, now);
    // The remainder adds 0, 1 or 2 doors. With day 20000 and neighbour 4, 20028 % 3 = 0 leaves the
    // door as it is; seven days later 20035 % 3 = 1 puts it one further. The outer max keeps the
    // first neighbours from standing at door 0.
    entry->bestCycle = std::max(1, 1 + door + int32_t((week / PlanSchemaUtil::OneDay + int64_t(neighbour) * 7) % 3) - 1);
    entry->defaultScore = entry->bestScore = begins[neighbour];
    // Sums up the doors passed, on top of the starting score. At 100 a hero, a limit of 120
    // seconds and 10 points a second, a door gives 9 * 100 + (120 - 45) * 10 = 1650. A limit below
    // 45 seconds gives no time score rather than a negative one.
    for (int32_t door = 1; door <= entry->bestCycle; ++door)
        entry->bestScore +=
            Guests * std::max(0, StageRows().GetSurvivalPvpOppHeroScore(door)) +
            int32_t(std::max(0.0f, StageRows().GetSurvivalPvpTimeLimit(door) - Fast)) * SurvivalPvpDeals::Rules().timeScorePerSec;
    return entry;
}
/// Everybody who had a tier at that moment, the best first.
List<Ptr<Entry>> Ranking(const Caller& caller, int64_t at) {
    // Built anew at each call from the neighbours and the posted standings. A company whose tier
    // had run out by the given moment is left out, so callers must expect not to find their own.
    List<Ptr<Entry>> ranking = Empty;
    for (size_t i = 0; i < Neighbours::All().size(); ++i) ranking.push_back(EntryOf(i, at));
    for (const auto& [team, word] : caller.GetAccounts().Posted(Standings)) {
        const Ptr<Entry> entry = FromJson<Entry>(word);
        if (entry && SurvivalPvpEntrySchemaUtil::IsActivelyAssignedTier(*entry, at)) ranking.push_back(entry);
    }
    std::ranges::sort(ranking, [](const auto& a, const auto& b) {
        // Equal scores are ordered by team id. That gives everybody a place of his own, and the
        // same one each time, whatever order the entries came in.
        return a->bestScore != b->bestScore ? a->bestScore > b->bestScore : a->teamId.View() < b->teamId.View();
    });
    // Overwrites whatever rank was posted with the entry, since that one was right only when it
    // was written.
    for (size_t i = 0; i < ranking.size(); ++i) ranking[i]->rank = int32_t(i) + 1;
    return ranking;
}
const Medals medals(MedalCategoryType::SurvivalPvp, [](const Caller& caller, int64_t at) {
    List<String> teams = Empty;
    for (const auto& entry : Ranking(caller, at)) teams.push_back(entry->teamId);
    return teams;
});

// Declared ahead because midnights needs it when it is made, while Settle goes through BeginDay,
// which in turn reads midnights.
void Settle(const Caller& caller);
const MidnightPlaces midnights("places behind doors", [] {
    return SurvivalPvpDeals::Rules().rewardResetPlan;
}, [](const Caller& caller, int64_t at) {
    Dict<String, MidnightPlaces::Place> places;
    const auto ranking = Ranking(caller, at);
    // A company that got its tier after the midnight in question has no place there. The total
    // still counts the whole ranking, the neighbours included, as the reward depends on rank and
    // total.
    for (const auto& entry : ranking)
        if (entry->tierAssignedTime > 0 && entry->tierAssignedTime <= at)  // the road's companies have no lamp
            places.Add(entry->teamId, {entry->tier, entry->rank, int32_t(ranking.size())});
    return places;
}, Settle);

/// Tells everybody how far it has come. Of how many it is the rank.
int32_t Post(const Caller& caller, Entry& entry) {
    // Must come before the new standing is posted: the places of a midnight are worked out from
    // the posted standings, and the old one is overwritten below.
    midnights.Write(caller);
    // The hero states are dropped from a copy. The caller's own entry keeps them, as the run still
    // needs them.
    Entry known = entry;
    known.actorStates = Empty;
    caller.GetAccounts().Post(Standings, caller.Team()._id, ToJson(known));
    const auto ranking = Ranking(caller, caller.Now());
    // Without an active tier the company isn't in the ranking, and its rank becomes 0. The ranking
    // is read after posting, so the rank already reflects the new score.
    const Ptr<Entry> own = FindRecord(ranking, &Entry::teamId, caller.Team()._id);
    entry.rank = own ? own->rank : 0;
    return int32_t(ranking.size());
}

// ---- the caller's own entry ----

Ptr<Entry> OwnEntry(const Caller& caller) {
    if (SurvivalPvpDeals::IsPreparing(caller.Now())) throw Refusal("SurvivalPvp_Preparing");
    // Taken by reference, so that an entry made here stays with the team and later calls find the
    // same one.
    Ptr<Entry>& entry = caller.Team().survivalPvpEntry;
    if (!entry) entry = std::make_shared<Entry>();
    entry->teamId = caller.Team()._id;
    return entry;
}
Ptr<Entry> RunningEntry(const Caller& caller) {
    const Ptr<Entry> entry = OwnEntry(caller);
    // Guards the requests that make sense only within a run. Some callers use it just for this
    // refusal and drop the result.
    if (!SurvivalPvpDeals::IsInRun(*entry, caller.Now())) throw Refusal("SurvivalPvp_BattleExpired");
    return entry;
}
/// Everything that comes from the House has the same words: somebody has dusted it.
void SendLetter(const Caller& caller, const List<Ptr<RewardGenData>>& rewards) {
    if (rewards.empty()) return;
    const auto letter = std::make_shared<MailSchema>();
    letter->_id = Global::CreateObjectId();
    letter->teamId = caller.Team()._id;
    letter->title = "$SurvivalPvpBattleReward";
    letter->rewardGens = rewards;
    caller.Team().mails.push_back(letter);
}

/// Each day at whose end the company stood there is paid. The last one's reward waits on the page; what nobody has taken by the next
/// midnight comes by letter.
void BeginDay(const Caller& caller, Entry& entry) {
    // Pays the days between the last visit and today. If the last was day 10 and today is day 13,
    // days 10, 11 and 12 are looked up: the reward still waiting from before goes into the letter,
    // then those of 10 and 11, and 12 stays on the page. At most seven days are walked, counted
    // from the last visit.
    constexpr int64_t Day = PlanSchemaUtil::OneDay, Week = 7 * Day;  // so long a place lasts
    const auto dayOf = [](int64_t time) { return PlanSchemaUtil::GetPeriodStart(SurvivalPvpDeals::Rules().rewardResetPlan, time); };
    const int64_t today = dayOf(caller.Now());
    // A second call on the same day ends here, which keeps a day from being paid twice.
    if (entry.rewardResetTime >= today) return;
    midnights.Write(caller);
    List<Ptr<RewardGenData>> left = Empty;
    // Moves the reward now waiting on the page into the letter. It has to be called before
    // rewardRank is overwritten, or that reward would be lost.
    const auto leave = [&] {
        if (entry.rewardRank < 1) return;
        for (const auto& reward : StageRows().MakeSurvivalPvpRewards(0, entry.rewardRank, entry.rewardTotalRank))
            AddGifts(left, {RewardGenDataUtil::CreatePoint(GameResourceType(reward->type), reward->point)});
    };
    leave();
    entry.rewardRank = entry.rewardTotalRank = 0;
    // Marks today as done and hands back the old time in one step. The old time is cut down to the
    // start of its day, so that the loop steps from midnight to midnight.
    const int64_t last = dayOf(std::exchange(entry.rewardResetTime, today));  // a company that was made with a past has begun in between
    for (int64_t day = last; day < std::min(today, last + Week); day += Day) {
        const auto place = midnights.Of(caller, caller.Team()._id, day);
        // A day without a place changes nothing: the reward of the last day that had one goes on
        // waiting.
        if (place.rank < 1) continue;
        leave();
        entry.rewardRank = place.rank;
        entry.rewardTotalRank = place.total;
    }
    SendLetter(caller, left);
}

// ---- what a run has won ----

const SurvivalPvpBonusData* BonusOf(const SurvivalPvpBonusStateSchema& state, SurvivalPvpBonusType type, int32_t door) {
    // A bonus lies behind a certain door and counts from that door on. The result is null while
    // the run hasn't reached it, and also when the bonus is of another type.
    const SurvivalPvpBonusData* bonus = state.cycle <= door ? StageRows().GetSurvivalPvpBonusData(state.idx) : nullptr;
    return bonus && bonus->bonusType == type ? bonus : nullptr;
}
/// What the player's game says, as far as the run's own gifts had it in them.
template <class Sent>
void KeepGains(OpenDoor& door, const Sent& sent) {
    // Gold is capped by what the gold bonuses reached so far hold. If they hold 300 and 100 is
    // kept already, a sent 500 becomes 300 and a sent 50 stays at 100.
    int32_t most = 0;
    for (const auto& state : door.bonusStates) {
        // Each bonus has a generator of its own, begun from its own seed. Sharing one would make
        // the outcome depend on the order of the bonuses.
        MersenneTwister random(state->seed);
        if (BonusOf(*state, SurvivalPvpBonusType::Gold, door.cycle))
            most += GameResourceDataUtil::GetTotalPointReward(StageRows().MakeSurvivalPvpBonusRewards(state->idx, random),
                                                              GameResourceType::Gold);
        if (!BonusOf(*state, SurvivalPvpBonusType::Item, door.cycle)) continue;
        const auto has = [&](const List<int32_t>& pairs) {
            for (size_t i = 0; i + 1 < pairs.size(); i += 2)
                if (pairs[i] == state->idx && pairs[i + 1] == state->seed) return true;
            return false;
        };
        // A chest is kept when the player's game names it and it isn't in the list yet. The pair
        // is then taken from the run's own bonus, so nothing else gets in.
        if (!has(sent.bonusChestIdxs) || has(door.bonusChestIdxs)) continue;
        door.bonusChestIdxs.push_back(state->idx);
        door.bonusChestIdxs.push_back(state->seed);
    }
    // The upper bound is never below the gold already kept, because std::clamp is undefined when
    // its bounds are crossed.
    door.bonusGold = std::clamp(sent.bonusGold, door.bonusGold, std::max(most, door.bonusGold));
}
void KeepBuffs(const OpenDoor& door, Entry& entry, const List<int32_t>& buffs) {
    for (const auto& state : door.bonusStates) {
        // The buff follows from seed and index, so what the game sends can merely pick among those
        // the run really had. 0 stands for none, and one already held isn't added again.
        const int32_t buff =
            BonusOf(*state, SurvivalPvpBonusType::Buff, door.cycle) ? StageRows().GetSurvivalPvpRandomBuff(state->seed, state->idx) : 0;
        if (buff > 0 && buffs.Contains(buff) && !entry.extraBuffOps.Contains(buff)) entry.extraBuffOps.push_back(buff);
    }
}
// Chests are kept as index and seed, not as contents, and are rolled again here. SendGains does
// the same for letters, which take another kind of record.
List<Ptr<GameResourceData>> GainsOf(const OpenDoor& door) {
    List<Ptr<GameResourceData>> gains = Empty;
    if (door.bonusGold > 0) gains.push_back(GameResourceDataUtil::MakePointReward(GameResourceType::Gold, door.bonusGold));
    for (size_t i = 0; i + 1 < door.bonusChestIdxs.size(); i += 2) {
        MersenneTwister random(door.bonusChestIdxs[i + 1]);
        const auto chest = StageRows().MakeSurvivalPvpBonusRewards(door.bonusChestIdxs[i], random);
        gains.insert(gains.end(), chest.begin(), chest.end());
    }
    return gains;
}
/// Whoever doesn't bring it out himself finds it in his letters.
void SendGains(const Caller& caller) {
    // Reads the posted door, not one the caller has in hand: whoever has changed his copy must
    // Keep it first, or the letter misses the latest gains.
    const OpenDoor door = DoorOf(caller);
    List<Ptr<RewardGenData>> gains = Empty;
    if (door.bonusGold > 0) gains.push_back(RewardGenDataUtil::CreatePoint(GameResourceType::Gold, door.bonusGold));
    for (size_t i = 0; i + 1 < door.bonusChestIdxs.size(); i += 2) {
        MersenneTwister random(door.bonusChestIdxs[i + 1]);
        for (const auto& reward : StageRows().MakeSurvivalPvpBonusRewardGens(door.bonusChestIdxs[i], random)) gains.push_back(reward);
    }
    SendLetter(caller, gains);
    // Clears the posted door, so the same gains can't be sent a second time.
    Keep(caller, {});
}

/// The week is over, and the run with it.
void EndRun(const Caller& caller, Entry& entry) {
    // The order of the two conditions matters: the flag is cleared only when the run is really
    // over. As exchange returns its old value, a later call finds it false and sends nothing.
    if (!SurvivalPvpDeals::IsInRun(entry, caller.Now()) && std::exchange(entry.isBattleStarted, false)) SendGains(caller);
}
void Settle(const Caller& caller) {
    const Ptr<Entry>& entry = caller.Team().survivalPvpEntry;
    if (!entry) return;
    // Where there is nothing to pay, the day begins with the first visit: until then the door is marked.
    if (entry->rewardRank > 0 || SurvivalPvpEntrySchemaUtil::IsActivelyAssignedTier(*entry, entry->rewardResetTime))
        BeginDay(caller, *entry);
    EndRun(caller, *entry);
}

/// Who leaves in the middle of a door pays a share of what he has earned, which a head start is only once its door is won. The door begins
/// anew.
template <class Answer>
void LeaveDoor(const Caller& caller, Entry& entry, Answer& answer) {
    OpenDoor door = DoorOf(caller);
    // Both scores start out equal, so a caller who wasn't in a fight is told of no loss.
    answer.prevScore = answer.newScore = entry.score;
    if (!door.isFighting) return;
    // At the starting door the head start is set aside. With 3000 for skipped doors and a score of
    // 3500, the penalty falls on 500; one door later it falls on the whole score. The penalty
    // count is raised first, so the present leave is already part of it.
    const int32_t ahead = door.cycle > entry.initialCycle ? 0 : StageRows().GetBonusScoreSkipableCycle(entry.initialCycle);
    entry.score = answer.newScore = ahead + StageRows().CalcScoreWithPenalty(entry.score - ahead, ++entry.penaltyCnt);
    answer.hasPenalty = answer.newScore < answer.prevScore;  // nobody is told of nothing
    // Taken back so that leaving again before the next start costs nothing. Seed and opponent
    // stay, and the same guests wait there.
    door.isFighting = false;
    Keep(caller, door);
}

const Answers<EnterSurvivalPvp> enter([](Caller& caller, const auto&, auto& answer) {
    const Ptr<Entry> entry = OwnEntry(caller);
    BeginDay(caller, *entry);
    // Comes before the check for an open run: a run that ended with its week is closed here, and
    // LeaveDoor then takes no penalty for it.
    EndRun(caller, *entry);
    if (entry->isBattleStarted) LeaveDoor(caller, *entry, answer);
    // Read before Post, which writes the new rank into the same entry.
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
    // The squad is used without a null check because HasSquads has been asked above. Slots without
    // a hero, or with one the team no longer has, add nothing to power or score.
    for (const auto& slot : team.GetSquad(SquadSchema::SurvivalPvpDefSquadIdx)->slots)
        if (const Ptr<ActorSchema> hero = slot ? team.FindActor(slot->actorId) : nullptr) {
            guards.push_back(hero);
            ids.push_back(hero->_id);
        }
    // Clears the entry before the new values go in; done later, it could wipe them.
    SurvivalPvpDeals::ResetTier(*entry);
    entry->tier = std::max(1, StageRows().AssignSurvivalPvpTier(team.CalcBattlePowerByActorIds(ids, int32_t(EquipPresetIdx::Pvp))));
    entry->tierAssignedTime = caller.Now();
    entry->defaultScore = entry->score = entry->bestScore = StageRows().CalcSurvivalPvpDefaultScore(guards);
    // Tier and time must be set by now, as the ranking takes in active tiers alone. The rank in
    // the answer is the one Post has just found.
    answer.totalRank = Post(caller, *entry);
    answer.tier = entry->tier;
    answer.tierAssignedTime = entry->tierAssignedTime;
    answer.rank = entry->rank;
    answer.defaultScore = entry->defaultScore;
});

const Answers<ResetSurvivalPvpTier> resetTier([](Caller& caller, const auto&, auto&) {
    const Ptr<Entry> entry = OwnEntry(caller);
    // A tier that still holds can't be given back. Once it has run out, the cleared entry is
    // posted in place of the old standing.
    if (SurvivalPvpEntrySchemaUtil::IsActivelyAssignedTier(*entry, caller.Now())) throw Refusal("SurvivalPvp_BattleExpired");
    SurvivalPvpDeals::ResetTier(*entry);
    Post(caller, *entry);
});

// ---- runs ----

/// One company, not far from the caller's place: the further the door, the better those who wait there.
void Open(const Caller& caller, OpenDoor& door, int32_t cycle) {
    // Sets the fields that belong to one door and leaves gold, chests and bonuses alone, as they
    // belong to the run. The door is changed in place, so the caller can show it right after.
    door.cycle = cycle;
    door.seed = NewSeed();
    door.opponentId = Empty;
    door.isFighting = false;
    const auto ranking = Ranking(caller, caller.Now());
    const SurvivalPvpSearchData* search = StageRows().GetSurvivalPvpOpponentSearchData(cycle);
    const auto own = std::ranges::find(ranking, caller.Team()._id, &Entry::teamId) - ranking.begin();
    List<String> near = Empty;
    // With the caller at position 10, an upperRange of 3 and a lowerRange of 2, positions 7 to 12
    // are near, without 10 itself. If nobody is, the opponent stays empty and Tell makes one up.
    for (int64_t i = 0; i < int64_t(ranking.size()); ++i)
        if (i != own && search && i >= own - search->upperRange && i <= own + search->lowerRange)
            near.push_back(ranking[size_t(i)]->teamId);
    if (!near.empty()) door.opponentId = near[size_t(MersenneTwister(door.seed).Next(int32_t(near.size()) - 1))];
    Keep(caller, door);
}

/// As it guards its door; null when it has nobody there.
Ptr<TeamSchema> GuardsOf(const Caller& caller, const String& id) {
    const Ptr<TeamSchema> found = id.empty() ? nullptr : Neighbours::Find(caller, id);
    if (!found) return nullptr;
    // The defence is set on a team object of its own, not on the one that Neighbours::Find gave
    // back.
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
    // Made from the door's number and seed alone, so asking again shows the same company.
    if (!team) team = SurvivalPvpOpponents::Make(door.cycle, door.seed);
    if (!team) return;
    answer.opponentTeams.push_back(Neighbours::Card(*team));
    // A clone, since the team id is written into it just below.
    answer.opponentSquads.push_back(Clone(*team->GetSquad(SquadSchema::SurvivalPvpDefSquadIdx)));
    answer.opponentSquads.back()->teamId = team->_id;
    for (const auto& slot : answer.opponentSquads.back()->slots) {
        const Ptr<ActorSchema> hero = slot ? team->FindActor(slot->actorId) : nullptr;
        if (!hero) continue;
        answer.opponentActors.push_back(hero);
        // Gear can be listed under several presets. It is sent for the one preset the hero names
        // as its own, not once for each.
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
    // Without a wish to restart, a run still going on is simply taken up again: the sent door is
    // ignored and no attempt is checked or begun.
    if (sent.restart || !SurvivalPvpDeals::IsInRun(*entry, now)) {
        // The best score decides how many doors may be skipped; door 1 is the lowest that can be
        // asked for.
        const bool isOpen = sent.cycle >= 1 && sent.cycle <= StageRows().GetMaxSkipableCycle(entry->bestScore);
        if (!isOpen || SurvivalPvpEntrySchemaUtil::GetRemainedBattleCnt(entry.get(), now) < 1) throw Refusal("SurvivalPvp_BattleExpired");
        // Has to happen before Open further down, which posts a new door over the old one and with
        // it the gains not yet sent.
        if (entry->isBattleStarted) {  // a run that is given up counts as far as it has got
            SurvivalPvpDeals::EndRun(*entry, entry->score, DoorOf(caller).cycle);
            Post(caller, *entry);
            SendGains(caller);
        }
        SurvivalPvpDeals::BeginRun(caller.Team(), *entry, sent.cycle, now);
        OpenDoor door;
        MersenneTwister random(NewSeed());
        door.bonusStates = StageRows().RandomSurvivalPvpBonusStates(random);
        // Buffs that lie before the starting door would be missed by skipping, so they are given
        // at once.
        entry->extraBuffOps = StageRows().GetSurvivalPvpBuffsBeforeSkip(sent.cycle, door.bonusStates);
        Open(caller, door, sent.cycle);
    }
    answer.attrTag = entry->attrTag = StageRows().GetSurvivalPvpAttrTagByTime(now);
});

const Answers<GetCurSurvivalPvpCycle> current([](Caller& caller, const auto&, auto& answer) {
    const Ptr<Entry> entry = RunningEntry(caller);
    const OpenDoor door = DoorOf(caller);
    // Told from the posted door, so the game can pick up a run where it stood without changing
    // anything.
    Tell(caller, door, answer);
    answer.bonusStates = door.bonusStates;
    answer.bonusGold = door.bonusGold;
    answer.bonusChestIdxs = door.bonusChestIdxs;
    answer.actorStates = entry->actorStates;
    answer.extraBuffOps = entry->extraBuffOps;
    answer.score = entry->score;
    answer.timeScore = entry->timeScore;
});

const Answers<StartSurvivalPvpCycle> startCycle([](Caller& caller, const auto&, auto&) {
    RunningEntry(caller);
    OpenDoor door = DoorOf(caller);
    // This mark is what lets the door be won, lets its score count, and makes leaving cost
    // something.
    door.isFighting = true;
    // A seed of 0 is raised to 1. The call to Battles::Fought does the same, and both must stay
    // alike to speak of the same battle.
    Battles::Begin(caller, Battles::Door, door.cycle, std::max(1, door.seed));
    Keep(caller, door);
});

/// No more than all who can wait behind a door are worth, each as their leader, and the whole time.
int32_t MostOf(int32_t cycle) {
    // At 100 for a hero and 150 for a monster, a killPlusScoreRate of 0.5, 120 seconds and 10
    // points a second, the most is 16 * 150 * 1.5 + 1200 = 4800.
    constexpr int32_t Guests = 16;
    const SurvivalPvpData& rules = SurvivalPvpDeals::Rules();
    const int32_t each = std::max({0, StageRows().GetSurvivalPvpOppHeroScore(cycle), StageRows().GetSurvivalPvpOppMonsterScore(cycle)});
    return int32_t(float(Guests * each) * (1 + rules.killPlusScoreRate)) +
           int32_t(std::max(0.0f, StageRows().GetSurvivalPvpTimeLimit(cycle)) * float(rules.timeScorePerSec));
}
int32_t Judged(const Entry& entry, const OpenDoor& door, int32_t score) {
    // The sent score is a running total. From 1000, with at most 4800 for the door, a sent 9000
    // becomes 5800 and a sent 200 stays 1000. Between doors nothing can be added.
    return std::clamp(score, entry.score, entry.score + (door.isFighting ? MostOf(door.cycle) : 0));
}

const Answers<GoToNextSurvivalPvpCycle> next([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<Entry> entry = RunningEntry(caller);
    OpenDoor door = DoorOf(caller);
    // Open clears the mark again, so the same door can't be won twice without a new start.
    if (!door.isFighting) throw Refusal("SurvivalPvp_BattleExpired");
    Battles::Fought(caller, std::max(1, door.seed), true);
    KeepGains(door, sent);
    KeepBuffs(door, *entry, sent.extraBuffOps);
    entry->score = Judged(*entry, door, sent.score);
    // Unlike the score, the time score is sent for this door alone and added up here.
    entry->timeScore += std::clamp(sent.timeScore, 0, MostOf(door.cycle));
    SurvivalPvpDeals::KeepStates(caller.Team(), *entry, sent.changedActorStates);
    entry->bestCycle = std::max(entry->bestCycle, door.cycle);
    // Comes after gains, score and best door are settled, since all of them still need the number
    // of the door just won.
    Open(caller, door, door.cycle + 1);
    Tell(caller, door, answer);
});

const Answers<ExitSurvivalPvpCycle> exitCycle([](Caller& caller, const auto&, auto& answer) {
    const Ptr<Entry> entry = RunningEntry(caller);
    if (entry->exitCnt >= SurvivalPvpDeals::Rules().maxBattleExitCnt) throw Refusal("SurvivalPvp_BattleExpired");
    // Counted even if no fight was on, in which case LeaveDoor takes no penalty.
    ++entry->exitCnt;
    LeaveDoor(caller, *entry, answer);
});

const Answers<EndSurvivalPvpBattle> end([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<Entry> entry = RunningEntry(caller);
    OpenDoor door = DoorOf(caller);
    KeepGains(door, sent);
    // Posted now because SendGains, further down, reads the gains from there and not from this
    // copy.
    Keep(caller, door);
    // Ending in the middle of a fight may still add up to that door's most; ending between doors
    // leaves the score as it was.
    SurvivalPvpDeals::EndRun(*entry, Judged(*entry, door, sent.score), door.cycle);
    Post(caller, *entry);
    answer.defaultScore = entry->defaultScore;
    answer.curRank = entry->rank;
    answer.rewards = GainsOf(door);
    // If any part of the gains can't be taken in, all of them go by letter and the answer carries
    // none, so nothing is given both ways.
    if (!GameResourceDataUtil::GetNotAppliableGameResources(answer.rewards, caller.Team(), caller.Now()).empty()) {
        answer.rewards = Empty;
        SendGains(caller);  // there is no room for it
    }
    Keep(caller, {});
    Agree(caller, answer, {});
});

const Answers<GetSurvivalPvpReward> getReward([](Caller& caller, const auto&, auto& answer) {
    const Ptr<Entry> entry = OwnEntry(caller);
    if (entry->rewardRank < 1) throw Refusal("Event_NothingToTake");
    // Worked out while the entry still holds rank and total. The day isn't begun here, so what is
    // paid is what the last BeginDay left on the page.
    answer.rewards = StageRows().MakeSurvivalPvpRewards(0, entry->rewardRank, entry->rewardTotalRank);
    Agree(caller, answer, SurvivalPvpDeals::TakeReward(*entry));
});

// ---- rankings ----

const Answers<GetSurvivalPvpTopRanking> topRanking([](Caller& caller, const auto& sent, auto& answer) {
    constexpr int32_t Most = 30;
    const auto ranking = Ranking(caller, caller.Now());
    // Ranks start at 1, positions at 0, and a start below 1 counts as 1. With startRank 11 and num
    // 50, positions 10 to 39 are told, as 30 is the most.
    const int32_t first = std::max(1, sent.startRank) - 1;
    for (int32_t i = first; i < int32_t(ranking.size()) && i - first < std::min(sent.num, Most); ++i) {
        const Entry& entry = *ranking[size_t(i)];
        const Ptr<TeamSchema> team = Neighbours::Find(caller, entry.teamId);
        // A team that can't be found leaves a gap and isn't replaced by the next one, so the
        // answer may be shorter than asked for.
        if (!team) continue;
        answer.ranks.push_back(ScoreBoard::Row(entry.teamId, entry.bestScore));
        answer.ranks.back()->cachedRank = entry.rank;
        answer.teams.push_back(Neighbours::Card(*team));
        if (const Ptr<ActorSchema> hero = Neighbours::Representative(*team)) answer.actors.push_back(hero);
    }
});

const Answers<GetSurvivalPvpRankingPaged> rankingPaged([](Caller& caller, const auto& sent, auto& answer) {
    const auto find = [&caller](const String& id) { return Neighbours::Find(caller, id); };
    TellEntryPage(Ranking(caller, caller.Now()), &Entry::bestScore, caller.Team()._id, sent, find, answer);
    for (const auto& team : answer.entryTeams) Neighbours::ShowHouse(caller, answer, *team, *team);
});

/// Today's place first, then those of the midnights before.
const Answers<GetSurvivalPvpRankingTrend> trend([](Caller& caller, const auto&, auto& answer) {
    constexpr int32_t Days = 7;
    const int64_t today = PlanSchemaUtil::GetPeriodStart(SurvivalPvpDeals::Rules().rewardResetPlan, caller.Now());
    // The ranking is a temporary, but the shared pointer keeps the found entry alive after it.
    // Without a place today, the first number is 0.
    const Ptr<Entry> own = FindRecord(Ranking(caller, caller.Now()), &Entry::teamId, caller.Team()._id);
    answer.trendRanks.push_back(own ? own->rank : 0);
    // Seven numbers in all: the rank of this moment and those of six midnights, from yesterday
    // backwards.
    for (int32_t day = 1; day < Days; ++day)
        answer.trendRanks.push_back(midnights.Of(caller, caller.Team()._id, today - day * PlanSchemaUtil::OneDay).rank);
});

}  // namespace
}  // namespace game

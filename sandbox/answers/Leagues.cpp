// The leagues: who stands where, whom a company meets, and what comes of it.

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "account/economy/RewardGenDataUtil.h"
#include "account/modes/FlagPvpDeals.h"
#include "account/team/ServerBulkDatas.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/BattleStatRecords.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RankRecords.h"
#include "data/RecordLists.h"
#include "data/StageRecords.h"
#include "engine/base/Log.h"
#include "engine/record/Copy.h"
#include "engine/record/RecordJson.h"
#include "engine/text/Format.h"
#include "sandbox/Battles.h"
#include "sandbox/Fights.h"
#include "sandbox/Letters.h"
#include "sandbox/Medals.h"
#include "sandbox/MidnightPlaces.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "sandbox/Progress.h"
#include "sandbox/RankingPage.h"
#include "sandbox/Rivals.h"
#include "sandbox/Sandbox.h"
#include "server/requests/FlagPvpRequests.h"
#include "server/requests/TeamRequests.h"

namespace game {
namespace {

using namespace GameRequest;
using Entry = FlagPvpEntrySchema;

// Refuses a type that has no rules. Some answers drop the result and call this just to check the
// type they were sent.
const FlagPvpData& RulesOf(int32_t type) {
    const FlagPvpData* rules = FlagPvpDeals::DataOf(type);
    if (!rules) throw Refusal("FlagPvp_NotPossible");
    return *rules;
}

// ---- who stands where ----

/// What players' entries say, as of their last deed.
String StandingsOf(int32_t type) { return Format("league {0}", type); }
/// Where players' companies stood when each day ended, with their tiers.
const MidnightPlaces& MidnightsOf(int32_t type);
void Post(const Caller& caller, const Entry& entry) {
    // PlacesAt reckons from the posted entries, so the midnights have to be written before this
    // entry replaces the older one. The other way round, today's points would slip into a day that
    // is over.
    MidnightsOf(entry.type).Write(caller);
    // Battles, rivals and the open seed are emptied in a copy. The caller's own entry keeps them,
    // and whoever reads the posted word finds none.
    Entry known = entry;
    known.attacks = known.defenses = Empty;
    known.opponents = Empty;
    known.opponentsWin = known.opponentsLose = known.opponentsBreakInto = Empty;
    known.lastBattleSeed = 0;
    caller.GetAccounts().Post(StandingsOf(entry.type), entry.teamId, ToJson(known));
}
// Companies without a player have no stored entry: it is made anew at each call, and changes to it
// are lost. Wins and losses are derived from the points, so 1800 points give 100 won and 45 lost
// attacks, 36 won and 30 lost defences.
Ptr<Entry> EntryOf(const Rivals::Company& company, int32_t type, int64_t now) {
    const auto entry = std::make_shared<Entry>();
    entry->teamId = company.team->_id;
    entry->type = type;
    entry->tier = company.tier[type];
    entry->tierAssignedBp = company.power[type];
    entry->tierAssignedTime = now;
    entry->lp = Rivals::PointsOf(company, FlagPvpType(type), now);
    entry->atkWin = entry->lp / 18;
    entry->atkLose = entry->lp / 40;
    entry->defWin = entry->lp / 50;
    entry->defLose = entry->lp / 60;
    if (type == int32_t(FlagPvpType::Normal)) entry->curAtkSquadIdx = SquadSchema::FlagPvpAtk1SquadIdx;
    return entry;
}

using Entries = List<Ptr<Entry>>;
/// All who were in that tier then, the best first, with their ranks.
Entries RankingAt(const Caller& caller, int32_t type, int32_t tier, int64_t at) {
    Entries ranking = Empty;
    for (const Rivals::Company& company : Rivals::All())
        if (company.tier[type] == tier) ranking.push_back(EntryOf(company, type, at));
    // The moment decides who still held a tier then. The points are those last posted, whatever
    // the moment.
    for (const auto& [team, word] : caller.GetAccounts().Posted(StandingsOf(type)))
        if (const Ptr<Entry> entry = FromJson<Entry>(word); entry->tier == tier && FlagPvpDeals::HasTier(*entry, at))
            ranking.push_back(entry);
    // Equal points keep the order of gathering, so a company stands before a player with as many.
    // Ranks are not shared: two with 500 points at the top become 1 and 2.
    std::ranges::stable_sort(ranking, [](const auto& a, const auto& b) { return a->lp > b->lp; });
    for (size_t i = 0; i < ranking.size(); ++i) ranking[i]->rank = int32_t(i) + 1;
    return ranking;
}
Entries Ranking(const Caller& caller, int32_t type, int32_t tier) { return RankingAt(caller, type, tier, caller.Now()); }

/// The best of the highest tier.
const Medals medals(MedalCategoryType::FlagPvp, [](const Caller& caller, int64_t at) {
    constexpr auto Type = int32_t(FlagPvpType::Normal);
    List<String> teams = Empty;
    // y is the upper end of the tier range, and the ranking is sorted already, so the best team
    // comes first.
    for (const auto& entry : RankingAt(caller, Type, StageRows().GetFlagPvpTierRange(Type).y, at)) teams.push_back(entry->teamId);
    return teams;
});

// The league is a template argument because MidnightPlaces is given plain functions that have no
// parameter for it.
template <FlagPvpType League>
Dict<String, MidnightPlaces::Place> PlacesAt(const Caller& caller, int64_t at) {
    Dict<String, MidnightPlaces::Place> places;
    const auto tiers = StageRows().GetFlagPvpTierRange(int32_t(League));
    for (int32_t tier = tiers.x; tier <= tiers.y; ++tier) {
        const Entries ranking = RankingAt(caller, int32_t(League), tier, at);
        // Just players get a place of their own, and a tier assigned after that moment gives none.
        // The total still counts everybody in the ranking, companies included.
        for (const auto& entry : ranking)
            if (!Rivals::Find(entry->teamId) && entry->tierAssignedTime <= at)
                places.Add(entry->teamId, {tier, entry->rank, int32_t(ranking.size())});
    }
    return places;
}
template <FlagPvpType League>
Ptr<PlanSchema> Days() {
    return RulesOf(int32_t(League)).resetRewardPlan;
}
void PayDays(const Caller& caller, Entry& entry);
template <FlagPvpType League>
void Pay(const Caller& caller) {
    // Whoever has never opened this league has no entry, and nothing is made for him here.
    if (const Ptr<Entry> entry = caller.Team().FindFlagPvpEntry(int32_t(League))) PayDays(caller, *entry);
}
const MidnightPlaces roundStage("places in league 1", Days<FlagPvpType::Normal>, PlacesAt<FlagPvpType::Normal>, Pay<FlagPvpType::Normal>),
    greatStage("places in league 2", Days<FlagPvpType::Grand>, PlacesAt<FlagPvpType::Grand>, Pay<FlagPvpType::Grand>);
// Whatever isn't Grand gets the places of the first league.
const MidnightPlaces& MidnightsOf(int32_t type) { return type == int32_t(FlagPvpType::Grand) ? greatStage : roundStage; }

/// Its rank, and of how many.
std::pair<int32_t, int32_t> PlaceOf(const Caller& caller, const Entry& entry) {
    // Ranking reads posted entries, so this one is posted first. Without that the place would go
    // by the points of the last deed. Calling PlaceOf therefore also publishes the entry that it
    // is given.
    Post(caller, entry);
    const Entries ranking = Ranking(caller, entry.type, entry.tier);
    const Ptr<Entry> own = FindRecord(ranking, &Entry::teamId, entry.teamId);
    // The rank is 0 when the entry isn't in the ranking, as when its tier has run out.
    return {own ? own->rank : 0, int32_t(ranking.size())};
}

/// With its rank. Null for whoever has never been there.
Ptr<Entry> RivalsEntry(const Caller& caller, int32_t type, const String& teamId) {
    const Rivals::Company* company = Rivals::Find(teamId);
    const String word = caller.GetAccounts().Posted(StandingsOf(type)).ValueOf(teamId);
    if (!company && word.empty()) return nullptr;
    // A company's entry is reckoned for this moment, a player's is read back as he last posted it.
    const Ptr<Entry> entry = company ? EntryOf(*company, type, caller.Now()) : FromJson<Entry>(word);
    // Ranks are set on the objects of the ranking, so that one is returned if it is found. A
    // player whose tier has run out isn't among them and comes back as posted.
    const Ptr<Entry> ranked = FindRecord(Ranking(caller, type, entry->tier), &Entry::teamId, teamId);
    return ranked ? ranked : entry;
}

// ---- the caller's own entry ----

Ptr<Entry> OwnEntry(const Caller& caller, int32_t type) {
    // Throws before anything is added, so an unknown type leaves no entry in the team.
    RulesOf(type);
    TeamSchema& team = caller.Team();
    Ptr<Entry> entry = team.FindFlagPvpEntry(type);
    if (entry) return entry;
    entry = std::make_shared<Entry>();
    entry->teamId = team._id;
    entry->type = type;
    if (type == int32_t(FlagPvpType::Normal)) entry->curAtkSquadIdx = SquadSchema::FlagPvpAtk1SquadIdx;
    // The team and the caller share this entry: what the answers change in it is changed in the
    // team.
    team.flagPvpEntries.push_back(entry);
    return entry;
}
/// One that plays in this period.
Ptr<Entry> PlayingEntry(const Caller& caller, int32_t type) {
    const Ptr<Entry> entry = OwnEntry(caller, type);
    // Asked before the tier, so that in the time of preparation everybody hears this reason, with
    // a tier or without.
    if (FlagPvpDeals::IsPreparing(RulesOf(type), caller.Now())) throw Refusal("FlagPvp_Preparing");
    if (!FlagPvpDeals::HasTier(*entry, caller.Now())) throw Refusal("FlagPvp_NotPossible");
    return entry;
}

// ---- who fights ----

Ptr<TeamSchema> FindTeam(const Caller& caller, const String& id) {
    // Companies are looked for first, then the other neighbours. The result may be null, and
    // callers have to check it.
    const Rivals::Company* company = Rivals::Find(id);
    return company ? company->team : Neighbours::Find(caller, id);
}
/// The squads in which a team is met. Players choose which one defends.
List<Ptr<SquadSchema>> DefenceOf(const TeamSchema& team, int32_t type) {
    List<Ptr<SquadSchema>> squads = Empty;
    for (const int32_t idx : Rivals::SquadsOf(FlagPvpType(type))) {
        // A player's chosen squad stands in for the fixed defence squad. Teams without a player
        // use the fixed one, and other indices are taken as they are.
        const bool isChosen = idx == SquadSchema::FlagPvpDefXSquadIdx && !team.isAI;
        const Ptr<SquadSchema> squad = team.GetSquad(isChosen ? team.GetCurrentFlagPvpDefSquadIdx() : idx);
        if (!squad) continue;
        // A clone, because the index is rewritten here and TellRivals may empty the reserves. The
        // team's own squad must keep both.
        squads.push_back(Clone(*squad));
        // The chosen squad is passed off under the index that was asked for, so readers find the
        // defence there whichever squad the player chose.
        squads.back()->idx = idx;
    }
    return squads;
}
// Null squads are allowed and count as having no reserves, since attack lists are filled straight
// from GetSquad.
bool HasReserves(const List<Ptr<SquadSchema>>& squads) {
    for (const auto& squad : squads)
        for (const String& id : squad ? squad->breakIntoSlots : List<String>(Empty))
            if (id != NilId) return true;
    return false;
}
// Looks at the slots alone: a squad with nobody but reserves counts as empty. Unlike HasReserves
// it needs squads that aren't null.
bool HasAnybody(const List<Ptr<SquadSchema>>& squads) {
    for (const auto& squad : squads)
        for (const auto& slot : squad->slots)
            if (slot && !slot->IsEmpty()) return true;
    return false;
}

// Seen by whoever keeps the record: isWin is his own win, and theyDefended says that the other
// side was the one attacked.
struct Meeting {
    bool theyDefended, isWin, hadReserves;
};
/// Whom one has met.
Ptr<FlagPvpRecordSchema> RecordOf(const TeamSchema& team, const List<Ptr<SquadSchema>>& squads, const Entry* entry, const Meeting& meeting,
                                  int64_t now) {
    const auto record = std::make_shared<FlagPvpRecordSchema>();
    record->timestamp = now;
    record->oppName = team.name;
    record->oppNameNo = team.nameNo;
    record->oppLevel = team.level;
    record->win = meeting.isWin;
    record->breakInto = meeting.hadReserves;
    // Without an entry the rank and the rate of success keep their defaults.
    if (entry) {
        // The other's counts are taken for the side he was on. If he defended with 30 won and 10
        // lost, the number is 40 and the rate 0.75. With no battles the rate is 0, which avoids
        // dividing by zero.
        const int32_t won = meeting.theyDefended ? entry->defWin : entry->atkWin,
                      lost = meeting.theyDefended ? entry->defLose : entry->atkLose;
        record->oppRank = entry->rank;
        record->oppSucRateNum = won + lost;
        record->oppSucRate = won + lost > 0 ? float(won) / float(won + lost) : 0;
    }
    record->oppActors = FlagPvpDeals::Recorded(team, squads, meeting.hadReserves);
    return record;
}
void Keep(List<Ptr<FlagPvpRecordSchema>>& records, const Ptr<FlagPvpRecordSchema>& record) {
    constexpr size_t Most = 20;
    // The list runs from the newest to the oldest, and the record goes before the first that isn't
    // newer: 80 goes between 90 and 70. It can't simply go to the front, because visitors come
    // with times that already lie in the past.
    const auto isOlder = [&record](const auto& other) { return other->timestamp <= record->timestamp; };
    records.insert(std::ranges::find_if(records, isOlder), record);
    // The oldest falls off. A record older than twenty others is dropped again at once.
    if (records.size() > Most) records.resize(Most);
}

// ---- a new day ----

/// Some of its neighbours have tried the defence since midnight, while its player was away. Points stay as they are.
void LetVisitorsCome(const Caller& caller, const Entry& entry, int64_t midnight) {
    constexpr size_t Visitors = 3;
    const int32_t type = entry.type;
    const List<Ptr<SquadSchema>> defence = DefenceOf(caller.Team(), type);
    // Past this line the defence has at least one squad, which defence[0] below relies on.
    if (type != int32_t(FlagPvpType::Normal) || !HasAnybody(defence)) return;
    // These pointers lead into the list of companies and are used again when the fights are
    // decided, so that list has to stay where it is.
    std::vector<const Rivals::Company*> near;
    for (const Rivals::Company& company : Rivals::All())
        if (company.tier[type] == entry.tier) near.push_back(&company);
    // Companies are struck out at random until three are left: of ten in the tier, seven go. With
    // three or fewer all of them come.
    MersenneTwister random(NewSeed());
    // A pointer that shares no ownership: it fits where a Ptr is wanted but never deletes the
    // team. It is used just for writing the fights and isn't carried into the later work.
    const Ptr<TeamSchema> own(Ptr<void>(), &caller.Team());  // the session keeps it
    std::vector<std::string> fights;
    while (near.size() > Visitors) near.erase(near.begin() + random.Next(0, int32_t(near.size()) - 1));
    // The visitor is written first and the own team second, so a true in the results means that
    // the visitor won. Each fight gets its own seed.
    for (const Rivals::Company* company : near)
        fights.push_back(Fights::Write({{company->team, DefenceOf(*company->team, type)[0]}, {own, defence[0]}, NewSeed()}));
    // One moment for each visitor, somewhere between midnight and now. Companies, fights, times
    // and results all go by the same index.
    std::vector<int64_t> times;
    for (size_t i = 0; i < near.size(); ++i) times.push_back(midnight + random.Next(0, int32_t(caller.Now() - midnight)));
    const String teamId = caller.Team()._id;
    // Runs once the fights are decided, with another caller and with the team as it is then. If
    // its entry is gone by that time, the loop ends at once.
    const auto tell = [near, type, times](const Caller& caller, TeamSchema& team, const std::vector<bool>& won) {
        const Ptr<Entry> met = team.FindFlagPvpEntry(type);
        for (size_t i = 0; met && i < near.size(); ++i) {
            // A visitor's win is a defeat for the defence, hence the crossed counts, and the same
            // turn in the record below.
            ++(won[i] ? met->defLose : met->defWin);
            const TeamSchema& visitor = *near[i]->team;
            const Ptr<Entry> theirs = RivalsEntry(caller, type, visitor._id);
            Keep(met->defenses, RecordOf(visitor, DefenceOf(visitor, type), theirs.get(), {false, !won[i], false}, times[i]));
        }
    };
    // This caller may be gone when the work runs, so nothing here refers to it: the fights, the id
    // and the content folder are copied. Deciding comes first and can be stopped. What it returns
    // gets a caller of its own and finds the team again by its id.
    caller.Later("visitors of " + std::string(teamId), [=, content = caller.ContentFolder()](const std::stop_token& stop) {
        const std::vector<bool> won = Fights::decide(fights, content, stop);
        return [=](Caller& later) { later.Change(teamId, [&](TeamSchema& team) { tell(later, team, won); }); };
    });
}

// Made from the reward fields as they stand in the entry, so it has to be called before PayDays
// overwrites them with the next day's.
Ptr<MailSchema> LetterFor(const Entry& entry, int64_t endOfDay) {
    const auto letter = std::make_shared<MailSchema>();
    letter->_id = Global::CreateObjectId();
    letter->teamId = entry.teamId;
    letter->title = entry.type == int32_t(FlagPvpType::Grand) ? "$GreatStageReward" : "$FlagPvpReward";
    letter->msg = Format("{{\"rewardTime\": {0}, \"rank\": {1}}}", endOfDay, entry.rewardRank);
    for (const auto& reward :
         StageRows().MakeFlagPvpRewards(0, entry.type, entry.rewardTier, entry.rewardRank, entry.rewardTotalRank, entry.rewardAssignedBp))
        letter->rewardGens.push_back(RewardGenDataUtil::CreatePoint(GameResourceType(reward->type), reward->point));
    return letter;
}

/// Each day at whose end it stood there is paid. The last one's reward waits on the stage; what nobody has taken by the next midnight comes
/// by letter.
void PayDays(const Caller& caller, Entry& entry) {
    constexpr int64_t Day = PlanSchemaUtil::OneDay, Week = 7 * Day;
    const FlagPvpData& rules = RulesOf(entry.type);
    // The start of the reward day in which a moment falls. All days below are compared by these
    // starts.
    const auto dayOf = [&rules](int64_t time) { return PlanSchemaUtil::GetPeriodStart(rules.resetRewardPlan, time); };
    const String kept = Format("paid day in league {0}", entry.type);
    const int64_t today = dayOf(caller.Now());
    long long paid = 0, reckoned = 0;  // the end of the day whose reward waits, and when that was reckoned
    // If nothing has been posted yet, nothing is read and both stay 0.
    std::sscanf(caller.GetAccounts().Posted(kept, entry.teamId).c_str(), "%lld %lld", &paid, &reckoned);
    // The entry has its own note of the last reset, and the later of the two holds, so no day is
    // reckoned twice.
    reckoned = std::max<long long>(reckoned, entry.rewardResetTime);
    // Makes further calls on the same day harmless, which matters because both BeginDay and the
    // midnight places call this.
    if (reckoned >= today) return;
    // With no note of the waiting reward's day, it is taken to be the one that ended just before
    // the last reset.
    if (paid == 0) paid = entry.rewardResetTime - 1;

    // The loop below asks for these places, so they are written before it.
    MidnightsOf(entry.type).Write(caller);
    List<Ptr<MailSchema>> letters = Empty;
    // Turns the reward now in the entry into a letter. It is called each time before a newer one
    // takes its place, so in the end just the newest is left waiting.
    const auto send = [&] {
        if (entry.rewardRank > 0) letters.push_back(LetterFor(entry, paid));
    };
    // The reward left from the last reckoning goes out first. Say Monday's waits and the next
    // visit is on Thursday: Monday's is sent here, Tuesday's in the loop when Wednesday's turns
    // up, and Wednesday's stays on the stage.
    send();
    // Clears what was just sent. A tier assigned today has no finished day yet, and its reward is
    // marked as waiting.
    entry.rewardTier = entry.rewardRank = entry.tierAssignedTime >= today ? FlagPvpDeals::Waits : 0;
    const bool hasStood = entry.tier > 0 && entry.tierAssignedTime > 0;
    // A tier earns for the week in which it was assigned and no longer, and today isn't over yet.
    // Whoever has had no tier gets 0, so that the loop doesn't run.
    const int64_t end = hasStood ? std::min(today, PlanSchemaUtil::GetPeriodStart(rules.resetTierPlan, entry.tierAssignedTime) + Week) : 0;
    // Begins with the day of the last reckoning or of the assignment, whichever is later. Days
    // before the tier was assigned bring nothing.
    for (int64_t day = dayOf(std::max<int64_t>(reckoned, entry.tierAssignedTime)); day < end; day += Day) {
        const auto place = MidnightsOf(entry.type).Of(caller, entry.teamId, day);
        // No place was written for that day. The reward already in the entry stays there.
        if (place.rank < 1) continue;
        send();
        entry.rewardTier = place.tier;
        entry.rewardRank = place.rank;
        entry.rewardTotalRank = place.total;
        entry.rewardAssignedBp = entry.tierAssignedBp;
        // The last moment of that day, one before the next begins. LetterFor puts it into the
        // letter.
        paid = day + Day - 1;
    }
    // Posted before the early return, so that a day without letters counts as reckoned too.
    caller.GetAccounts().Post(kept, entry.teamId, Format("{0} {1}", int64_t(paid), today));
    if (letters.empty()) return;
    // However many days there were, the player gets one letter: the others are joined into the
    // first, and just that one is added to his mails.
    JoinLetters(letters, letters[0]->title, 0);
    caller.Team().mails.push_back(letters[0]);
}

/// The first visit after midnight lets new rivals come.
void BeginDay(const Caller& caller, Entry& entry) {
    const FlagPvpData& rules = RulesOf(entry.type);
    const int64_t today = PlanSchemaUtil::GetPeriodStart(rules.resetRewardPlan, caller.Now());
    // The rest happens once in a reward period, at the first visit.
    if (entry.rewardResetTime >= today) return;
    // Has to come before the reset time is moved: PayDays reads it and would take today as
    // reckoned already.
    PayDays(caller, entry);
    entry.rewardResetTime = today;
    if (FlagPvpDeals::HasTier(entry, caller.Now())) LetVisitorsCome(caller, entry, today);
    // With the list empty, the next search chooses new rivals without a reset. The results go too,
    // because they belong to the old rivals.
    entry.opponents = Empty;
    entry.opponentsWin = entry.opponentsLose = entry.opponentsBreakInto = Empty;
    // The count of resets follows a plan of its own and is cleared when that one turns over, which
    // needn't be each day.
    if (entry.lastOpponentResetCntResetTime < PlanSchemaUtil::GetPeriodStart(rules.resetOpponentResetCntPlan, caller.Now())) {
        entry.opponentResetCnt = 0;
        entry.lastOpponentResetCntResetTime = caller.Now();
    }
}

int32_t PowerOf(const TeamSchema& team, const List<int32_t>& squads) {
    int32_t power = 0;
    for (const int32_t idx : squads) power += team.CalcSquadBattlePowerOnlyMainActors(idx);
    return power;
}

const Answers<EnterFlagPvp> enter([](Caller& caller, const auto& sent, auto& answer) {
    const FlagPvpData& rules = RulesOf(sent.type);
    if (FlagPvpDeals::IsPreparing(rules, caller.Now())) throw Refusal("FlagPvp_Preparing");
    const Ptr<Entry> entry = OwnEntry(caller, sent.type);
    // Yesterday is settled before the place is asked for, because PlaceOf posts the entry.
    BeginDay(caller, *entry);
    // Without a tier there is nothing to rank, and the entry is told as it is.
    if (FlagPvpDeals::HasTier(*entry, caller.Now())) std::tie(entry->rank, answer.totalRank) = PlaceOf(caller, *entry);
    answer.entry = entry;
});

const Answers<AssignFlagPvpTier> assignTier([](Caller& caller, const auto& sent, auto& answer) {
    const FlagPvpData& rules = RulesOf(sent.type);
    if (FlagPvpDeals::IsPreparing(rules, caller.Now())) throw Refusal("FlagPvp_Preparing");
    const Ptr<Entry> entry = OwnEntry(caller, sent.type);
    // A tier that still holds can't be assigned again. It has to run out or be given up through
    // resetTier.
    if (FlagPvpDeals::HasTier(*entry, caller.Now()) || !FlagPvpDeals::HasSquads(caller.Team(), sent.type))
        throw Refusal("FlagPvp_NotPossible");
    FlagPvpDeals::ResetTier(*entry);
    // The power is fixed at this moment. Other players' searches and the rewards go by this
    // number, even if the team grows later.
    entry->tierAssignedBp = PowerOf(caller.Team(), FlagPvpDeals::AttackSquadsOf(caller.Team(), sent.type));
    entry->tier = StageRows().AssignFlagPvpTier(sent.type, entry->tierAssignedBp, 0);
    entry->tierAssignedTime = caller.Now();
    entry->tierResetTime = PlanSchemaUtil::GetPeriodStart(rules.resetTierPlan, caller.Now());
    // A place that is still unpaid stays to be taken. The mark is set just where no reward is
    // left.
    if (entry->rewardRank == 0) entry->rewardTier = entry->rewardRank = FlagPvpDeals::Waits;
    // Comes after tier and times are set, since PlaceOf posts the entry and looks it up in the
    // ranking of its tier.
    std::tie(entry->rank, answer.totalRank) = PlaceOf(caller, *entry);
    answer.tier = entry->tier;
    answer.tierResetTime = entry->tierResetTime;
    answer.tierAssignedTime = entry->tierAssignedTime;
    answer.tierAssignedBp = entry->tierAssignedBp;
    answer.rank = entry->rank;
});

const Answers<ResetFlagPvpTier> resetTier([](Caller& caller, const auto& sent, auto&) {
    const Ptr<Entry> entry = OwnEntry(caller, sent.type);
    // A tier that holds has to be kept for the delay first. One that has run out may be cleared at
    // any time.
    if (FlagPvpDeals::HasTier(*entry, caller.Now()) && caller.Now() < entry->tierAssignedTime + RulesOf(sent.type).resetTierDelay)
        throw Refusal("FlagPvp_NotPossible");
    FlagPvpDeals::ResetTier(*entry);
    // Replaces the posted word, or the others would go on finding the old tier in their rankings.
    Post(caller, *entry);
});

// ---- rivals ----

/// Three who are a little stronger and two a little weaker, others each time. Players come before those whom nobody plays.
void ChooseRivals(const Caller& caller, Entry& entry) {
    struct Candidate {
        String team;
        int32_t power;
        bool isPlayer = false;
    };
    const FlagPvpData& rules = RulesOf(entry.type);
    // At least 1, because the range of search is a share of this number and would shrink to
    // nothing at 0.
    const int32_t own = std::max(1, PowerOf(caller.Team(), FlagPvpDeals::AttackSquadsOf(caller.Team(), entry.type)));
    std::vector<Candidate> stronger, weaker;
    // The caller himself and the present rivals are left out, which is what brings others each
    // time. Equal power counts as stronger.
    const auto add = [&](const String& team, int32_t power, bool isPlayer) {
        if (team == entry.teamId || FindRecord(entry.opponents, &FlagPvpOpponentSchema::teamId, team)) return;
        (power >= own ? stronger : weaker).push_back({team, power, isPlayer});
    };
    for (const Rivals::Company& company : Rivals::All()) add(company.team->_id, company.power[entry.type], false);
    for (const auto& [team, word] : caller.GetAccounts().Posted(StandingsOf(entry.type)))
        if (const Ptr<Entry> other = FromJson<Entry>(word); FlagPvpDeals::HasTier(*other, caller.Now())) {
            const Ptr<TeamSchema> who = FindTeam(caller, team);
            if (who && HasAnybody(DefenceOf(*who, entry.type))) add(team, other->tierAssignedBp, true);
        }
    MersenneTwister random(NewSeed());
    std::vector<Candidate> chosen;
    const auto take = [&](std::vector<Candidate>& from, int32_t count) {
        // The closest in power come first, so the near ones form the front of the list. With an
        // own power of 1000 and a range of 0.2, near means at most 200 apart.
        std::ranges::sort(from, {}, [own](const Candidate& one) { return std::abs(one.power - own); });
        const auto near = size_t(std::ranges::count_if(
            from, [&](const Candidate& one) { return std::abs(one.power - own) <= float(own) * rules.opponentSearchRange; }));
        for (int32_t i = 0; i < count && !from.empty(); ++i) {
            // Each pick takes one from the front, so the pool shrinks along: four near ones give
            // pools of 4, 3 and 2. It never falls below one, so when the near ones run out the
            // closest of the rest is taken.
            const size_t pool = std::min(from.size(), std::max(near > size_t(i) ? near - size_t(i) : 0, size_t(1)));
            const auto end = from.begin() + ptrdiff_t(pool);
            // The first player in the pool is the closest one and goes before all companies.
            // Without a player chance decides.
            const auto player = std::find_if(from.begin(), end, [](const Candidate& one) { return one.isPlayer; });
            const auto at = player != end ? player : from.begin() + random.Next(0, int32_t(pool) - 1);
            chosen.push_back(*at);
            from.erase(at);
        }
    };
    take(stronger, rules.opponentNumUpper);
    // What the stronger side lacks is asked of the weaker. If 3 and 2 are wanted and there is 1
    // stronger, the weaker have to give 4.
    take(weaker, rules.opponentNumLower + std::max(0, rules.opponentNumUpper - int32_t(chosen.size())));
    // The other way round: with 3 stronger chosen and nobody weaker, 2 more are taken from the
    // stronger.
    take(stronger, rules.opponentNumUpper + rules.opponentNumLower - int32_t(chosen.size()));  // nobody is weaker
    // The strongest comes first, and below that is how the one who sends reserves is found.
    std::ranges::sort(chosen, [](const Candidate& a, const Candidate& b) { return a.power > b.power; });

    // Emptied just now, since the search above had to know the old rivals to leave them out.
    entry.opponents = Empty;
    entry.opponentsWin = entry.opponentsLose = entry.opponentsBreakInto = Empty;
    List<Ptr<SquadSchema>> attack = Empty;
    for (const int32_t idx : FlagPvpDeals::AttackSquadsOf(caller.Team(), entry.type)) attack.push_back(caller.Team().GetSquad(idx));
    for (const Candidate& one : chosen) {
        const auto rival = std::make_shared<FlagPvpOpponentSchema>();
        rival->teamId = one.team;
        const Ptr<TeamSchema> who = FindTeam(caller, one.team);
        // The strongest of them sends reserves, if both have some.
        const bool bringsReserves = entry.opponents.empty() && who && HasReserves(attack) && HasReserves(DefenceOf(*who, entry.type));
        // Decide and TellRivals look the rival up here, so points and records go by what was
        // settled at the choice.
        if (bringsReserves) entry.opponentsBreakInto.push_back(one.team);
        entry.opponents.push_back(rival);
    }
}

/// What a company's panels and its battles show: its card, its squads, and who stands there with what he wears.
template <class Answer>
void Tell(const TeamSchema& team, const List<Ptr<SquadSchema>>& squads, Answer& answer) {
    answer.teams.push_back(Neighbours::Card(team));
    const auto tell = [&](const String& id) {
        const Ptr<ActorSchema> hero = id == NilId ? nullptr : team.FindActor(id);
        // A hero may stand in several squads or also represent his team. He and what he wears are
        // told once.
        if (!hero || FindRecord(answer.actors, &ActorSchema::_id, id)) return;
        answer.actors.push_back(hero);
        // An item may be worn in several presets, but the hero names one preset for it, and it is
        // added at that one alone.
        for (size_t preset = 0; preset < hero->presetEquips.size(); ++preset)
            for (const Ptr<ItemSchema>& worn : hero->presetEquips[preset])  // in several, maybe
                if (hero->GetItemEquippedPresetIdx(worn->_id) == int32_t(preset)) answer.items.push_back(worn);
    };
    for (const auto& squad : squads) {
        answer.squads.push_back(squad);
        for (const auto& slot : squad->slots) tell(slot->actorId);
        for (const String& id : squad->breakIntoSlots) tell(id);
    }
    tell(team.repActorId);
}

template <class Answer>
void TellRivals(const Caller& caller, const Entry& entry, Answer& answer) {
    // The Great Stage counts reserves into the power of a squad. Against whoever brings none they don't fight, and would only frighten him.
    List<Ptr<SquadSchema>> attack = Empty;
    for (const int32_t idx : FlagPvpDeals::AttackSquadsOf(caller.Team(), entry.type)) attack.push_back(caller.Team().GetSquad(idx));
    const bool bringsReserves = entry.type != int32_t(FlagPvpType::Grand) || HasReserves(attack);
    for (const auto& rival : entry.opponents) {
        const Ptr<TeamSchema> team = FindTeam(caller, rival->teamId);
        // Reckoned anew at each telling, so rank and points are those of now and not of the time
        // when he was chosen.
        const Ptr<Entry> theirs = RivalsEntry(caller, entry.type, rival->teamId);
        if (!team || !theirs) continue;
        // What he promises goes by the difference in points, and each battle changes that.
        if (!FlagPvpDeals::IsFought(entry, rival->teamId))
            rival->lpGain = FlagPvpDeals::PointsFor(entry, theirs->lp, true, entry.opponentsBreakInto.Contains(rival->teamId));
        answer.entries.push_back(theirs);
        // These are clones, so emptying their reserves changes what is told and not the rival's
        // team.
        const List<Ptr<SquadSchema>> defence = DefenceOf(*team, entry.type);
        for (const auto& squad : defence)
            if (!bringsReserves) std::ranges::fill(squad->breakIntoSlots, String(NilId));
        Tell(*team, defence, answer);
    }
    answer.opponents = entry.opponents;
    answer.opponentsWin = entry.opponentsWin;
    answer.opponentsLose = entry.opponentsLose;
    answer.opponentsBreakInto = entry.opponentsBreakInto;
}

/// Settles the price as well. Nobody is asked twice whether he is there.
template <class Answer>
void CallNewRivals(Caller& caller, Entry& entry, Answer& answer) {
    // Refused before the entry or the price is touched.
    if (entry.opponentResetCnt >= RulesOf(entry.type).maxResetOpponentCnt) throw Refusal("FlagPvp_NotPossible");
    // Asked before CallRivals is given the entry, so that it speaks of this reset and not of the
    // next.
    answer.payResetCost = !FlagPvpDeals::IsFreeReset(entry);
    Agree(caller, answer, FlagPvpDeals::CallRivals(entry));
    ChooseRivals(caller, entry);
}

const Answers<FindFlagPvpOpponents> findOpponents([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<Entry> entry = PlayingEntry(caller, sent.type);
    // Without a reset the chosen rivals stay, and asking again shows the same ones. New ones are
    // chosen just when there are none, as after midnight.
    if (sent.reset) CallNewRivals(caller, *entry, answer);
    else if (entry->opponents.empty()) ChooseRivals(caller, *entry);
    TellRivals(caller, *entry, answer);
    answer.opponentResetTime = caller.Now();
});

const Answers<GiveUpRemainedFlagPvpBattle> giveUpRemained([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<Entry> entry = PlayingEntry(caller, sent.type);
    // Goes by the rivals still left, so it has to be reckoned before CallNewRivals replaces them.
    answer.lpDelta = FlagPvpDeals::PointsForTurningDown(*entry);
    entry->lp += answer.lpDelta;
    CallNewRivals(caller, *entry, answer);
    // The place is taken with the new points. TellRivals follows, because what each rival promises
    // depends on those points too.
    entry->rank = answer.rank = PlaceOf(caller, *entry).first;
    TellRivals(caller, *entry, answer);
});

// ---- battles ----

/// Against whom the battle of that seed is fought.
String RivalOf(int32_t type) { return Format("rival in league {0}", type); }
/// What an open battle comes to: its points and places, what the rival finds among his defences, and all that it counts for.
struct Decided {
    // Both stay 0 if the tier had run out when the battle ended. The deal is left to the caller of
    // Decide: one answer agrees on it, the other just counts what it counts for.
    int32_t rank = 0, lpDelta = 0;
    Deal deal;
};
Decided Decide(Caller& caller, Entry& entry, bool isWin);

const Answers<StartFlagPvpBattle> start([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<Entry> entry = PlayingEntry(caller, sent.type);
    const Ptr<SquadSchema> squad = caller.Team().GetSquad(sent.atkSquadIdx);
    const bool isGrand = sent.type == int32_t(FlagPvpType::Grand);
    // The Great Stage is entered under the index of its first squad. The other league lets the
    // player choose among three.
    const bool attacks = isGrand
                             ? sent.atkSquadIdx == SquadSchema::FlagPvpGrandSquad1Idx
                             : sent.atkSquadIdx >= SquadSchema::FlagPvpAtk1SquadIdx && sent.atkSquadIdx <= SquadSchema::FlagPvpAtk3SquadIdx;
    // The squad is checked for null before HasAnybody, which reads its slots.
    if (!attacks || !squad || !HasAnybody({squad}) || !FlagPvpDeals::HasSquads(caller.Team(), sent.type))
        throw Refusal("Squad_NotPossible");
    // Has to come before the new seed and the new rival are written, since Decide finds the old
    // rival in the posted word. It also comes before CanFight, which then sees the lost battle.
    if (entry->lastBattleSeed != 0) Count(caller, Decide(caller, *entry, false).deal.counts);  // whoever doesn't tell how it ended has lost
    const Ptr<TeamSchema> rival = FindTeam(caller, sent.opponentId);
    if (!rival || !FlagPvpDeals::CanFight(*entry, sent.opponentId) || !HasAnybody(DefenceOf(*rival, sent.type)))
        throw Refusal("FlagPvp_NotPossible");
    if (!isGrand) entry->curAtkSquadIdx = sent.atkSquadIdx;
    // The entry and the player get the same seed, and the end of the battle is accepted just for
    // that one.
    entry->lastBattleSeed = answer.battleSeed = Battles::Begin(caller, Battles::League + sent.type, 0);
    // The rival is noted here and read back in Decide, so the player doesn't name him again at the
    // end.
    caller.GetAccounts().Post(RivalOf(sent.type), caller.Team()._id, sent.opponentId);
});

// ---- what heroes have done there ----

String StatisticsOf(int32_t type) { return Format("statistics of league {0}", type); }
Ptr<FlagPvpStatSchema> StatOf(const Caller& caller, int32_t type) {
    const String word = caller.GetAccounts().Posted(StatisticsOf(type)).ValueOf(caller.Team()._id);
    // Whoever has no statistics yet gets empty ones, which are posted once a battle is counted.
    return word.empty() ? std::make_shared<FlagPvpStatSchema>() : FromJson<FlagPvpStatSchema>(word);
}

/// What the player's game has counted goes into the averages of those who were sent.
void Count(const Caller& caller, int32_t type, const List<int32_t>& squads, const List<Ptr<BattleStat>>& told) {
    const TeamSchema& team = caller.Team();
    const Ptr<FlagPvpStatSchema> all = StatOf(caller, type);
    all->teamId = team._id;
    all->type = type;
    all->timestamp = caller.Now();
    ++all->battleCnt;
    const auto count = [&](const String& id) {
        // Goes by who was in the squads, and looks up what was told of each. Numbers for heroes
        // who weren't sent are never read.
        const Ptr<BattleStat> stat = id == NilId ? nullptr : FindRecord(told, &BattleStat::actorId, id);
        const Ptr<ActorSchema> hero = stat ? team.FindActor(id) : nullptr;
        if (!hero) return;
        // One record for each race, so heroes of the same race share their averages.
        Ptr<FlagPvpStatRecordSchema> record = FindRecord(all->records, &FlagPvpStatRecordSchema::race, hero->race);
        if (!record)
            all->records.push_back(record = std::make_shared<FlagPvpStatRecordSchema>(FlagPvpStatRecordSchema{.race = hero->race}));
        // Counts heroes, not battles: two of one race in a battle raise it by 2.
        const float battles = float(++record->battleCnt);
        const std::pair<float*, float> values[] = {{&record->avgAtk, float(stat->damageDealt)}, {&record->avgDef, float(stat->damageTaken)},
                                                   {&record->avgHealed, stat->healed},          {&record->avgHeal, stat->heal},
                                                   {&record->avgEvd, float(stat->evades)},      {&record->avgCri, float(stat->criticals)},
                                                   {&record->avgKill, float(stat->kills)}};
        // Moves each average without keeping a sum: 100 after three, then 140 as the fourth, gives
        // 100 + 40 / 4 = 110. Numbers that are negative or not finite are passed over, since one
        // of them would spoil the average for good.
        for (const auto& [average, value] : values)
            if (std::isfinite(value) && value >= 0) *average += (value - *average) / battles;
        // A hero adds at most one death for each battle, whatever number was told.
        record->totDeath += std::clamp(stat->deaths, 0, 1);
    };
    for (const int32_t idx : squads) {
        const Ptr<SquadSchema> squad = team.GetSquad(idx);
        if (!squad) continue;
        for (const auto& slot : squad->slots) count(slot->actorId);
        for (const String& id : squad->breakIntoSlots) count(id);
    }
    caller.GetAccounts().Post(StatisticsOf(type), team._id, ToJson(*all));
}

Decided Decide(Caller& caller, Entry& entry, bool isWin) {
    TeamSchema& team = caller.Team();
    const int32_t type = entry.type;
    // The rival is the one noted when the battle began. The answer that ends it doesn't say who he
    // was.
    const String rivalId = caller.GetAccounts().Posted(RivalOf(type)).ValueOf(team._id);
    const Ptr<TeamSchema> rival = FindTeam(caller, rivalId);
    const Ptr<Entry> theirs = RivalsEntry(caller, type, rivalId);

    FlagPvpDeals::Result result{rivalId, isWin};
    // Whoever's battle ends after the week has nothing left to win or lose in it.
    const bool counts = FlagPvpDeals::HasTier(entry, caller.Now());
    // Read before EndBattle is given the entry, because points and both records need it.
    const bool hadReserves = entry.opponentsBreakInto.Contains(rivalId);
    if (counts) result.lpDelta = FlagPvpDeals::PointsFor(entry, theirs ? theirs->lp : 0, isWin, hadReserves);
    const List<int32_t> squads = FlagPvpDeals::AttackSquadsOf(team, type);
    // The place has to go by the new points, but EndBattle wants the entry as it was, with the
    // difference in the result. So a copy with the points added is posted and ranked.
    Entry after = entry;
    after.lp += result.lpDelta;
    // After the week nothing is posted, and the rank is told as 0.
    result.rank = counts ? PlaceOf(caller, after).first : 0;
    const Decided decided{result.rank, result.lpDelta, FlagPvpDeals::EndBattle(team, entry, result, squads, caller.Now())};
    // If the rival can't be found any more, the battle still counts, but neither side gets a
    // record.
    if (!rival) return decided;
    Keep(entry.attacks, RecordOf(*rival, DefenceOf(*rival, type), theirs.get(), {true, isWin, hadReserves}, caller.Now()));
    // The entries of companies are made anew each time, so there is nothing in which to keep a
    // defence.
    if (Rivals::Find(rivalId)) return decided;

    // Whoever was met finds it among his defences. His points stay.
    List<Ptr<SquadSchema>> attack = Empty;
    for (const int32_t idx : squads) attack.push_back(team.GetSquad(idx));
    // The same battle from the other side: for him the caller attacked, and the caller's win is
    // his defeat.
    const auto defence = RecordOf(team, attack, &entry, {false, !isWin, hadReserves}, caller.Now());
    caller.Change(rivalId, [&](TeamSchema& met) {
        // He may have no entry in this league, and then nothing is kept.
        if (const Ptr<Entry> own = met.FindFlagPvpEntry(type)) {
            ++(isWin ? own->defLose : own->defWin);
            Keep(own->defenses, defence);
        }
    });
    return decided;
}

const Answers<EndFlagPvpBattle> end([](Caller& caller, const auto& sent, auto& answer) {
    // Not PlayingEntry: a battle may end after the tier has run out, and that one would refuse it.
    // Decide handles the case.
    const Ptr<Entry> entry = OwnEntry(caller, sent.type);
    // 0 means that no battle is open. Any other seed has to be the one handed out at the start.
    if (sent.battleSeed == 0 || sent.battleSeed != entry->lastBattleSeed) throw Refusal("FlagPvp_NotPossible");
    // A win goes through Battles::Fought before Decide changes anything. A defeat is taken as
    // told.
    if (sent.isWin) Battles::Fought(caller, sent.battleSeed, true);
    const Decided decided = Decide(caller, *entry, sent.isWin);
    answer.rank = decided.rank;
    answer.lpDelta = decided.lpDelta;
    Agree(caller, answer, decided.deal);
    // The statistics are optional: without a log the battle counts all the same.
    if (sent.logData) Count(caller, sent.type, FlagPvpDeals::AttackSquadsOf(caller.Team(), sent.type), sent.logData->battleStats);
});

// ---- rewards, lists, statistics ----

const Answers<GetFlagPvpReward> getReward([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<Entry> entry = OwnEntry(caller, sent.type);
    // Below 1 there is no place to pay, be it that none was earned or that it has been taken.
    if (entry->rewardRank < 1) throw Refusal("Event_NothingToTake");
    // Reckoned from the same fields as the letters, so a day pays the same either way. This comes
    // before TakeReward is given the entry.
    answer.rewards =
        StageRows().MakeFlagPvpRewards(0, sent.type, entry->rewardTier, entry->rewardRank, entry->rewardTotalRank, entry->rewardAssignedBp);
    Agree(caller, answer, FlagPvpDeals::TakeReward(*entry));
});

const Answers<GetFlagPvpRankingPaged> getRanking([](Caller& caller, const auto& sent, auto& answer) {
    RulesOf(sent.type);
    // The page may hold companies as well as players, and this finds both.
    const auto find = [&caller](const String& id) { return FindTeam(caller, id); };
    TellEntryPage(Ranking(caller, sent.type, sent.tier), &Entry::lp, caller.Team()._id, sent, find, answer);
});

/// One squad of each, as it is met in its league or as it goes up there. Whoever has no player does both with the same.
const Answers<GetTeams> getTeams([](Caller& caller, const auto& sent, auto& answer) {
    constexpr size_t Most = 20;
    const bool isGrand = Rivals::SquadsOf(FlagPvpType::Grand).Contains(sent.squadIdx),
               attacks = sent.squadIdx >= SquadSchema::FlagPvpAtk1SquadIdx && sent.squadIdx <= SquadSchema::FlagPvpAtk3SquadIdx;
    // Ids past the twentieth are left unanswered.
    for (size_t i = 0; i < std::min(sent.teamIds.size(), Most); ++i) {
        const Ptr<TeamSchema> team = FindTeam(caller, sent.teamIds[i]);
        if (!team) continue;
        List<Ptr<SquadSchema>> squads = DefenceOf(*team, int32_t(isGrand ? FlagPvpType::Grand : FlagPvpType::Normal));
        if (attacks) {
            // A player's attack squad is told as it is, and may be null. Teams without a player
            // show their defence under the index that was asked for.
            if (!team->isAI) squads = {team->GetSquad(sent.squadIdx)};
            for (Ptr<SquadSchema>& squad : squads)
                if (squad) (squad = Clone(*squad))->idx = sent.squadIdx;
        }
        // Tell reads each squad, so nulls have to go. Of a defence with several squads just the
        // one asked for remains.
        std::erase_if(squads, [&sent](const auto& squad) { return !squad || squad->idx != sent.squadIdx; });
        Tell(*team, squads, answer);
    }
});

/// Today's place first, then those of the midnights before.
const Answers<GetFlagPvpRankingTrend> getTrend([](Caller& caller, const auto& sent, auto& answer) {
    constexpr int32_t Days = 7;
    const int64_t today = PlanSchemaUtil::GetPeriodStart(RulesOf(sent.type).resetRewardPlan, caller.Now());
    const Ptr<Entry> entry = OwnEntry(caller, sent.type);
    const bool isThere = entry->tier == sent.tier && FlagPvpDeals::HasTier(*entry, caller.Now());
    // 0 stands for a day on which the player wasn't in the tier that was asked for.
    answer.trendRanks.push_back(isThere ? PlaceOf(caller, *entry).first : 0);
    for (int32_t day = 1; day < Days; ++day) {
        // Day 1 is the day before today, and the loop ends with day 6, so with today there are
        // seven places.
        const auto place = MidnightsOf(sent.type).Of(caller, caller.Team()._id, today - day * PlanSchemaUtil::OneDay);
        answer.trendRanks.push_back(place.tier == sent.tier ? place.rank : 0);
    }
});

const Answers<GetFlagPvpStat> getStatistics([](Caller& caller, const auto& sent, auto& answer) {
    RulesOf(sent.type);
    // A player who has counted no battle gets empty statistics, not a refusal.
    answer.stat = StatOf(caller, sent.type);
});

}  // namespace
}  // namespace game

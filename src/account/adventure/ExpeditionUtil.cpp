/*
 * Finds which squads can go on expeditions, says why one can't, and starts and collects them. An
 * expedition belongs to a manor or a mission, and most helpers branch on which of the two its
 * cached data gives. FindExpeditions gathers candidates through AddMission or AddManor, both of
 * which use AddSquad, and Hardest sorts and cuts them. `endTime` carries the state: Start sets it,
 * Collect puts it back to 0, and GetExpeditionState reads it. Start makes none of the checks of
 * WhyNot and counts no battles, so callers have to use WhyNot and CountBattles themselves.
 */
#include "account/adventure/ExpeditionUtil.h"

#include <algorithm>

#include "account/adventure/MissionSchemaUtil.h"
#include "account/progress/AchievementEvents.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/team/SquadSchemaUtil.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "data/BalanceManager.h"
#include "data/ManorDataUtil.h"
#include "data/ManorRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(ExpeditionState, Ready, Started, WaitComplete, Complete)

using Util = ExpeditionUtil;

namespace {

ExpeditionType TypeOf(const ExpeditionSchema& expedition) { return ExpeditionSchemaUtil::GetExpeditionType(expedition.uid); }
const MissionData* MissionOf(const ExpeditionSchema& expedition) { return expedition.GetCachedMissionData(); }
const ManorData* ManorOf(const ExpeditionSchema& expedition) { return expedition.GetCachedManorData(); }

// Null without a table or a row for the type. GetDuration then gives 0, and FindExpeditions finds
// nothing.
const ExpeditionTimeData* RowOf(ExpeditionType type) {
    return StageRows().expeditionData ? StageRows().expeditionData->FindExpeditionData(int32_t(type)) : nullptr;
}

/// The set's plan where it counts the battles of all its missions, else null.
const MissionSetData* CountingSet(const MissionData& mission) {
    // A limit of 0 or less means that the set doesn't count, and each mission goes by its own
    // limit.
    const MissionSetData* set = StageRows().FindMissionSetData(MissionSetType(mission.setType));
    return set && set->maxSetBattleCnt > 0 ? set : nullptr;
}

/// Counts of a period that is over begin anew. True: so they did.
template <class T>
bool Count(T& record, int32_t battles, const Ptr<PlanSchema>& plan, int64_t now) {
    // Has to be read before the time is overwritten below. With a period that began at 1000, a
    // count of 3 and 2 new battles, a last count at 900 gives 2 and true, one at 1100 gives 5 and
    // false.
    const bool isNewPeriod = record.battleCntResetTime < PlanSchemaUtil::GetPeriodStart(plan, now);
    record.battleCnt = (isNewPeriod ? 0 : record.battleCnt) + battles;
    record.battleCntResetTime = now;
    return isNewPeriod;
}

/// Who has fought there in this period, where everybody fights once.
List<String> UsedHeroes(TeamSchema& team, const ExpeditionSchema& expedition, int64_t now) {
    if (const ManorData* manor = ManorOf(expedition)) return team.GetManorDefense()->GetManor(manor->type)->GetUsedActorIds(now);
    const MissionData& mission = *MissionOf(expedition);
    const MissionSchema& own = *team.GetMission(mission.missionType);
    // The stored list outlives its period until Count notices the new one, so an old list is
    // passed over here.
    const bool isOver = own.battleCntResetTime < PlanSchemaUtil::GetPeriodStart(mission.plan, now);
    return !mission.useMultiSquad || isOver ? List<String>(Empty) : own.usedActorIds;
}
bool IsRested(TeamSchema& team, const ExpeditionSchema& expedition, int64_t now) {
    const Ptr<SquadSchema> squad = team.GetSquad(Util::GetSquadIdx(expedition));
    // A missing squad passes as rested; WhyNot has turned it away before it asks.
    return !squad || !SquadSchemaUtil::HasAnyUsedActorInSquad(*squad, UsedHeroes(team, expedition, now));
}

bool IsStrongEnough(TeamSchema& team, const ExpeditionSchema& expedition) {
    const int32_t squadIdx = Util::GetSquadIdx(expedition);
    const MissionData* mission = MissionOf(expedition);
    const int32_t asked = mission ? mission->GetBattlePower(expedition.degree) : 0;
    const StageData* stage = Util::GetStage(expedition);
    // The mission's own figure goes first if it is above 0. Manors have none, so theirs is worked
    // out from the stage. Without a stage nobody is strong enough.
    return stage && team.CalcSquadBattlePower(squadIdx) >= (asked > 0 ? asked : SuggestedTeamBattlePowerCalculator::Calc(squadIdx, *stage));
}

/// Somebody has won there by hand.
bool IsKnown(TeamSchema& team, const ExpeditionSchema& expedition) {
    if (const ManorData* manor = ManorOf(expedition))
        return ManorDataUtil::IsUnlockAllDegree(*manor) || expedition.degree < team.GetManorDefense()->GetManor(manor->type)->degree;
    const MissionData& mission = *MissionOf(expedition);
    // The record holds how many degrees are reached, while degrees count from 0: at 3, the degrees
    // 0 to 2 are known and 3 is not.
    return mission.forceUnlockAllDegrees || expedition.degree < team.GetMission(mission.missionType)->degree;
}

/// Manors have their hours, and guests their nights. Whoever is out already stays out.
bool IsOpen(TeamSchema& team, const ExpeditionSchema& expedition, int64_t now) {
    if (const ManorData* manor = ManorOf(expedition)) return ManorDataUtil::IsOpen(*manor, now);
    const MissionSchema& own = *team.GetMission(MissionOf(expedition)->missionType);
    return own.IsMissionDay(now) && !own.IsWaitForPlayableTimeRange(now);
}

// Needs a manor or a mission: without either, the mission pointer is followed while null.
// GetExpeditionEnergyCost tests for that first.
int32_t EnergyOfOne(const ExpeditionSchema& expedition) {
    return ManorOf(expedition) ? ManorDefenseRows().energyCost : MissionOf(expedition)->GetEnergyCostByDegree(expedition.degree);
}

}  // namespace

ExpeditionState Util::GetExpeditionState(TeamSchema& team, const ExpeditionSchema& expedition, int64_t now) {
    // Whoever is out is judged by time alone, not by battles left. The end itself still counts as
    // Started: with an end of 900, WaitComplete begins at 901.
    if (expedition.endTime != 0) return expedition.endTime < now ? ExpeditionState::WaitComplete : ExpeditionState::Started;
    // The count has to be asked first. It is -1 with neither manor nor mission, which keeps
    // IsRested from following a null mission.
    const bool canGo = GetRemainedExpeditionCnt(team, expedition, now) > 0 && IsRested(team, expedition, now);
    return canGo ? ExpeditionState::Ready : ExpeditionState::Complete;
}

int32_t Util::GetRemainedExpeditionCnt(TeamSchema& team, const ExpeditionSchema& expedition, int64_t now) {
    if (ManorOf(expedition)) return team.GetManorDefense()->GetRemainedBattleCount(now);
    const MissionData* mission = MissionOf(expedition);
    if (!mission) return -1;
    // Follows the same choice as GetMaxExpeditionCnt, so that remainder and maximum speak of the
    // same counter.
    return CountingSet(*mission) ? TeamSchema::GetRemainedMissionSetBattleCnt(*team.GetMissionSet(mission->setType), now)
                                 : TeamSchema::GetRemainedMissionBattleCnt(*team.GetMission(mission->missionType), now, true);
}
int32_t Util::GetMaxExpeditionCnt(const ExpeditionSchema& expedition) {
    if (ManorOf(expedition)) return ManorDefenseRows().maxBattleCnt;
    const MissionData* mission = MissionOf(expedition);
    const MissionSetData* set = mission ? CountingSet(*mission) : nullptr;
    return !mission ? -1 : set ? set->maxSetBattleCnt : mission->maxBattleCnt;
}

bool Util::UsesSquads(const ExpeditionSchema& expedition) {
    const MissionData* mission = MissionOf(expedition);
    return mission ? mission->useMultiSquad : ManorOf(expedition) != nullptr;
}
int32_t Util::GetRepeatCnt(TeamSchema& team, const ExpeditionSchema& expedition, int64_t now) {
    // With several squads each goes for one battle; a single squad does all the remaining ones in
    // one go.
    return UsesSquads(expedition) ? 1 : GetRemainedExpeditionCnt(team, expedition, now);
}
int32_t Util::GetExpeditionEnergyCost(TeamSchema& team, const ExpeditionSchema& expedition, int64_t now) {
    const bool isKnown = MissionOf(expedition) || ManorOf(expedition);
    // With 3 battles left at 10 energy each, a single squad pays 30, while one of several pays 10.
    // The -1 stands for an expedition with neither manor nor mission.
    return isKnown ? EnergyOfOne(expedition) * GetRepeatCnt(team, expedition, now) : -1;
}
int32_t Util::GetSquadIdx(const ExpeditionSchema& expedition) {
    // Squad numbers in a uid count from 1, places from 0.
    const int32_t place = ExpeditionSchemaUtil::GetMissionSquadNum(expedition.uid) - 1;
    if (const ManorData* manor = ManorOf(expedition)) return SquadSchemaUtil::GetManorDefenseSquadIdx(manor->type, place);
    const MissionData* mission = MissionOf(expedition);
    if (!mission) return -1;
    // Each mission type has ten indices: type 3 with squad number 2 is at Begin + 31. A place
    // above 9 would run into the next type.
    return mission->useMultiSquad ? SquadSchema::MissionMultiSqudIdx_Begin + mission->missionType * 10 + place
                                  : SquadSchemaUtil::GetSquadIdxFromMissionTypeAndDegree(mission->missionType, expedition.degree);
}
const StageData* Util::GetStage(const ExpeditionSchema& expedition) {
    const ManorData* manor = ManorOf(expedition);
    const MissionData* mission = MissionOf(expedition);
    return manor     ? StageRows().FindStageData(ManorDataUtil::GetStageId(*manor, expedition.degree))
           : mission ? StageRows().FindStageData(mission->GetStageIdByDegree(expedition.degree))
                     : nullptr;
}
int64_t Util::GetDuration(const ExpeditionSchema& expedition, int32_t repeatCnt) {
    const ExpeditionTimeData* row = RowOf(TypeOf(expedition));
    // The 0 for a missing row makes WhyNot refuse the expedition.
    return row ? row->time * repeatCnt : 0;
}

// ---- which there are ----

namespace {

struct Candidate {
    int32_t power = 0;  // of the road; those that are out come before all others
    Ptr<ExpeditionSchema> expedition;
};
// The highest value there is, so these sort to the front, and Hardest knows them by it.
constexpr int32_t Running = INT32_MAX;

/// Whoever is out; or a squad that somebody stands in, on the hardest road that `degreeFor` its strength knows.
template <class DegreeFor>
void AddSquad(TeamSchema& team, int32_t uid, int32_t squadIdx, int64_t now, std::vector<Candidate>& candidates, DegreeFor degreeFor) {
    const Ptr<ExpeditionSchema> own = team.GetExpedition(uid);
    // Given as a copy, so the caller doesn't hold the team's own record. None of the checks below
    // apply to it.
    if (own && own->endTime != 0) return candidates.push_back({Running, std::make_shared<ExpeditionSchema>(*own)});
    const Ptr<SquadSchema> squad = team.GetSquad(squadIdx);
    if (!squad || SquadSchemaUtil::IsEmptySquad(*squad)) return;

    // A trial one that isn't added to the team. Its uid and degree have to be set before the
    // helpers below can find squad, stage and cost.
    const auto expedition = std::make_shared<ExpeditionSchema>();
    expedition->teamId = team._id;
    expedition->uid = uid;
    expedition->degree = degreeFor(team.CalcSquadBattlePower(squadIdx));
    // The index is worked out again from the degree just chosen. If that degree belongs to another
    // squad, the two differ and this squad is dropped.
    const bool isTheirs = Util::GetSquadIdx(*expedition) == squadIdx;  // on the low degrees of One on Stage others go
    // A degree below 0 means that no road suits its strength.
    const bool canGo = expedition->degree >= 0 && isTheirs && IsOpen(team, *expedition, now);
    if (!canGo || Util::GetExpeditionState(team, *expedition, now) != ExpeditionState::Ready) return;
    if (const StageData* stage = Util::GetStage(*expedition))
        candidates.push_back({SuggestedTeamBattlePowerCalculator::Calc(squadIdx, *stage), expedition});
}

void AddMission(TeamSchema& team, const MissionData& mission, ExpeditionType type, int64_t now, std::vector<Candidate>& candidates) {
    // A number of degrees, so the hardest one open is this less 1.
    const int32_t reached = team.GetMission(mission.missionType)->degree;
    const auto add = [&](int32_t squadIdx, int32_t squadNum, int32_t degrees, std::vector<Candidate>& squads) {
        AddSquad(team, ExpeditionSchemaUtil::MakeUidOfMission(int32_t(type), mission.missionType, squadNum), squadIdx, now, squads,
                 [&](int32_t power) { return ExpeditionSchemaUtil::GetMissionExpeditionDegree(mission.missionType, degrees - 1, power); });
    };
    if (mission.useMultiSquad) {
        // Index `i` and number `i + 1` belong together: GetSquadIdx takes the 1 off again, and
        // AddSquad drops a squad where the two don't agree.
        for (int32_t i = 0; i < mission.maxBattleCnt; ++i)
            add(SquadSchema::MissionMultiSqudIdx_Begin + mission.missionType * 10 + i, i + 1, reached, candidates);
        return;
    }
    // One on Stage has a squad for the low degrees and one for the high: the better of them goes.
    std::vector<Candidate> squads;
    const int32_t high = TeamRows().soloHighMissionDegree;
    const bool isSolo = MissionType(mission.missionType) == MissionType::Solo;
    const auto addUpTo = [&](int32_t degrees) {
        add(SquadSchemaUtil::GetSquadIdxFromMissionTypeAndDegree(mission.missionType, degrees - 1), 1, degrees, squads);
    };
    // With the high degrees from 10 and 12 reached, the first call offers degrees 0 to 9 to the
    // squad of degree 9, the second 0 to 11 to that of degree 11. With 7 reached only the first
    // call is made, with 0 neither.
    if (reached > 0) addUpTo(isSolo ? std::min(reached, high) : reached);
    if (isSolo && reached > high) addUpTo(reached);
    // Both squads share squad number 1 and so one uid, which is why only one may remain. An
    // expedition that is out was added by both calls and is cut to one here as well. On equal
    // degrees the first, from the low squad, stays.
    const auto best = std::ranges::max_element(squads, {}, [](const auto& one) { return one.expedition->degree; });
    if (best != squads.end()) candidates.push_back(*best);
}

void AddManor(TeamSchema& team, const ManorData& manor, int64_t now, std::vector<Candidate>& candidates) {
    // Reached degrees are kept for each manor, but the battles left are shared by all manors.
    const int32_t reached = team.GetManorDefense()->GetManor(manor.type)->degree;
    for (int32_t i = 0; i < ManorDefenseRows().maxBattleCnt; ++i)
        AddSquad(team, ExpeditionSchemaUtil::MakeUidOfManorDefense(manor.type, i + 1),
                 SquadSchemaUtil::GetManorDefenseSquadIdx(manor.type, i), now, candidates,
                 [&](int32_t power) { return ExpeditionSchemaUtil::GetManorDefenseExpeditionDegree(manor.type, reached - 1, power); });
}

/// The running ones, and of the others the first `mayWait`; `most` in all.
List<Ptr<ExpeditionSchema>> Hardest(std::vector<Candidate> candidates, int32_t most, int32_t mayWait) {
    // Stable, so that those of equal power keep the order in which they were found.
    std::ranges::stable_sort(candidates, std::greater(), &Candidate::power);
    List<Ptr<ExpeditionSchema>> found = Empty;
    // `mayWait` goes down only for those not yet out. With `most` 3, `mayWait` 1 and the powers
    // Running, 500 and 400, the running one and 500 are kept.
    for (const Candidate& candidate : candidates)
        if (std::ssize(found) < most && (candidate.power == Running || mayWait-- > 0)) found.push_back(candidate.expedition);
    return found;
}

}  // namespace

List<Ptr<ExpeditionSchema>> Util::FindExpeditions(TeamSchema& team, ExpeditionType type, int64_t now) {
    const ExpeditionTimeData* row = RowOf(type);
    if (!row) return Empty;
    std::vector<Candidate> candidates;
    if (type == ExpeditionType::ManorDefense) {
        for (const auto& manor : ManorDefenseRows().manors) AddManor(team, *manor, now, candidates);
        return Hardest(candidates, row->maxSimultaneousCnt, team.GetManorDefense()->GetRemainedBattleCount(now));
    }
    // Any type other than ManorDefense and NormalMission is looked for in the Advent set.
    const MissionSetData* set =
        StageRows().FindMissionSetData(type == ExpeditionType::NormalMission ? MissionSetType::Normal : MissionSetType::Advent);
    if (!set) return Empty;
    for (const auto& mission : set->missionDatas)
        if (mission->isLive) AddMission(team, *mission, type, now, candidates);
    // A set without a limit lets any number wait, and only maxSimultaneousCnt cuts the list.
    return Hardest(candidates, row->maxSimultaneousCnt, set->maxSetBattleCnt > 0 ? set->maxSetBattleCnt : INT32_MAX);
}

const char* Util::WhyNot(TeamSchema& team, const ExpeditionSchema& expedition, int64_t now) {
    // The first reason that applies is the answer, so the order decides what the player is told.
    // The squad comes first because the checks after it look into it.
    const Ptr<SquadSchema> squad = team.GetSquad(GetSquadIdx(expedition));
    if (!squad || SquadSchemaUtil::IsEmptySquad(*squad)) return "code.expeditionutil.2";
    if (!IsRested(team, expedition, now)) return "code.expeditionutil.6";
    if (!IsStrongEnough(team, expedition)) return "code.expeditionutil.3";
    if (!IsKnown(team, expedition)) return "code.expeditionutil.4";
    // Three causes share this code: closed, no battles left, or no time given for the type.
    if (!IsOpen(team, expedition, now) || GetRemainedExpeditionCnt(team, expedition, now) < 1 || GetDuration(expedition, 1) <= 0)
        return "code.expeditionutil.5";
    // Asked last, with the cost of all the battles that would be fought in one go. Null means that
    // it may start.
    return team.GetCurEnergy(now) < GetExpeditionEnergyCost(team, expedition, now) ? NoEnergy : nullptr;
}

void Util::CountBattles(TeamSchema& team, const ExpeditionSchema& expedition, int32_t repeatCnt, int64_t now) {
    List<String>* used = nullptr;
    if (const ManorData* manor = ManorOf(expedition)) {
        ManorDefenseSchema& own = *team.GetManorDefense();
        ManorSchema& record = *own.GetManor(manor->type);
        // The list is asked for before `resetTime` moves to `now`, so that the answer still rests
        // on the last time it was written.
        record.usedActorIds = record.GetUsedActorIds(now);
        record.resetTime = now;
        // Battles count for the manor defence as a whole, the heroes used only for this manor.
        Count(own, repeatCnt, ManorDefenseRows().resetPlan, now);
        used = &record.usedActorIds;
    } else {
        const MissionData& mission = *MissionOf(expedition);
        MissionSchema& own = *team.GetMission(mission.missionType);
        // A new period also clears the heroes of the last one, before those of this battle are
        // added below.
        if (Count(own, repeatCnt, mission.plan, now)) own.usedActorIds = Empty;
        // The set's counter runs along even where it sets no limit. Its row must exist here, as it
        // isn't tested.
        Count(*team.GetMissionSet(mission.setType), repeatCnt,
              StageRows().FindMissionSetData(MissionSetType(mission.setType))->resetSetBattleCntPlan, now);
        if (!mission.cantUseUsedActors) return;
        used = &own.usedActorIds;
    }
    // Empty places and heroes already listed are left out, so nobody is in the list twice. The
    // squad itself has to exist.
    for (const auto& slot : team.GetSquad(GetSquadIdx(expedition))->slots)
        if (slot && !(slot->actorId == NilId) && !used->Contains(slot->actorId)) used->push_back(slot->actorId);
}

Deal Util::Start(TeamSchema& team, int32_t uid, int32_t squadIdx, int32_t degree, int32_t repeatCnt, int64_t now) {
    Ptr<ExpeditionSchema> expedition = team.GetExpedition(uid);
    // There is one record for each uid, and one that was collected is used again.
    if (!expedition) {
        expedition = std::make_shared<ExpeditionSchema>();
        expedition->teamId = team._id;
        expedition->uid = uid;
        team.expeditions.push_back(expedition);
    }
    // Must be set before the energy is worked out below, since a mission's cost depends on the
    // degree.
    expedition->degree = degree;
    expedition->startTime = now;
    // With a row time of 600, 3 battles and a start at 1000, the end is 2800.
    expedition->endTime = now + GetDuration(*expedition, repeatCnt);
    expedition->repeatCnt = repeatCnt;
    expedition->curActorIds = Empty;
    // Empty places are kept as NilId, so the list has as many entries as the squad has slots.
    for (const auto& slot : team.GetSquad(squadIdx)->slots) expedition->curActorIds.push_back(slot ? slot->actorId : String(NilId));
    const int32_t energy = EnergyOfOne(*expedition) * repeatCnt;
    // The energy isn't taken here; it is handed back as the cost of the deal.
    return {AnalyticsActionType::StartExpedition, {GameResourceDataUtil::MakePointCost(GameResourceType::Energy, energy)}};
}

Deal Util::Collect(TeamSchema& team, ExpeditionSchema& expedition, int64_t now) {
    // Frees the expedition for another start. Degree, count and heroes stay, as the rest of this
    // method reads them.
    expedition.startTime = expedition.endTime = 0;
    Deal deal{.cause = AnalyticsActionType::GetExpeditionReward, .showsHeroes = true};
    List<int32_t> races = Empty;
    // An id for which the team has no hero is skipped, in the heroes shown as well as in the races
    // counted.
    for (const String& id : expedition.curActorIds)
        if (const Ptr<ActorSchema> hero = team.FindActor(id)) {
            deal.actorIds.push_back(id);
            races.push_back(hero->race);
        }
    // Expeditions to manors end without these counts and without the season pass.
    if (const MissionData* mission = MissionOf(expedition)) {
        deal.counts = AchievementEvents::OfExpedition(*mission, expedition.degree, expedition.repeatCnt, races);
        // Called once for each battle, so 3 repeats count as 3 missions won.
        for (int32_t i = 0; i < expedition.repeatCnt; ++i) SeasonPassUtil::OnMissionWon(team, *mission, now);
    }
    return deal;
}

}  // namespace game

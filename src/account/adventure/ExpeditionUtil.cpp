#include "account/adventure/ExpeditionUtil.h"

#include <algorithm>

#include "account/adventure/MissionSchemaUtil.h"
#include "account/progress/AchievementEvents.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/team/SquadSchemaUtil.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "core/PlanSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/RecordLists.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(ExpeditionState, Ready, Started, WaitComplete, Complete)

using Util = ExpeditionUtil;

namespace {

const StageBalanceData& Rows() { return *BalanceManager::GetStageBalanceData(); }
ExpeditionType TypeOf(const ExpeditionSchema& expedition) { return ExpeditionSchemaUtil::GetExpeditionType(expedition.uid); }
const MissionData* MissionOf(const ExpeditionSchema& expedition) {
    return ExpeditionSchemaUtil::IsMission(expedition) ? expedition.GetCachedMissionData() : nullptr;
}

const ExpeditionTimeData* RowOf(ExpeditionType type) {
    return Rows().expeditionData ? Rows().expeditionData->FindExpeditionData(int32_t(type)) : nullptr;
}

/// The set's plan where it counts the battles of all its missions, else null.
const MissionSetData* CountingSet(const MissionData& mission) {
    const MissionSetData* set = Rows().FindMissionSetData(MissionSetType(mission.setType));
    return set && set->maxSetBattleCnt > 0 ? set : nullptr;
}

/// Counts of a period that is over begin anew. True: so they did.
template <class T>
bool Count(T& record, int32_t battles, const Ptr<PlanSchema>& plan, int64_t now) {
    const bool isNewPeriod = record.battleCntResetTime < PlanSchemaUtil::GetPeriodStart(plan, now);
    record.battleCnt = (isNewPeriod ? 0 : record.battleCnt) + battles;
    record.battleCntResetTime = now;
    return isNewPeriod;
}

/// Where everybody fights once, nobody of the squad has fought yet in this period.
bool IsRested(TeamSchema& team, const ExpeditionSchema& expedition, const MissionData& mission, int64_t now) {
    const Ptr<SquadSchema> squad = team.GetSquad(Util::GetSquadIdx(expedition));
    const MissionSchema& own = *team.GetMission(mission.missionType);
    return !mission.useMultiSquad || !squad || own.battleCntResetTime < PlanSchemaUtil::GetPeriodStart(mission.plan, now) ||
           !SquadSchemaUtil::HasAnyUsedActorInSquad(*squad, own.usedActorIds);
}

bool IsStrongEnough(TeamSchema& team, const ExpeditionSchema& expedition, const MissionData& mission) {
    const int32_t squadIdx = Util::GetSquadIdx(expedition), asked = mission.GetBattlePower(expedition.degree);
    const StageData* stage = Rows().FindStageData(mission.GetStageIdByDegree(expedition.degree));
    return stage && team.CalcSquadBattlePower(squadIdx) >= (asked > 0 ? asked : SuggestedTeamBattlePowerCalculator::Calc(squadIdx, *stage));
}

}  // namespace

ExpeditionState Util::GetExpeditionState(TeamSchema& team, const ExpeditionSchema& expedition, int64_t now) {
    if (expedition.endTime != 0) return expedition.endTime < now ? ExpeditionState::WaitComplete : ExpeditionState::Started;
    const MissionData* mission = MissionOf(expedition);
    const bool canGo = mission && GetRemainedExpeditionCnt(team, expedition, now) > 0 && IsRested(team, expedition, *mission, now);
    return canGo ? ExpeditionState::Ready : ExpeditionState::Complete;
}

int32_t Util::GetRemainedExpeditionCnt(TeamSchema& team, const ExpeditionSchema& expedition, int64_t now) {
    const MissionData* mission = MissionOf(expedition);
    if (!mission) return -1;
    return CountingSet(*mission) ? TeamSchema::GetRemainedMissionSetBattleCnt(*team.GetMissionSet(mission->setType), now)
                                 : TeamSchema::GetRemainedMissionBattleCnt(*team.GetMission(mission->missionType), now, true);
}
int32_t Util::GetMaxExpeditionCnt(const ExpeditionSchema& expedition) {
    const MissionData* mission = MissionOf(expedition);
    const MissionSetData* set = mission ? CountingSet(*mission) : nullptr;
    return !mission ? -1 : set ? set->maxSetBattleCnt : mission->maxBattleCnt;
}

int32_t Util::GetRepeatCnt(TeamSchema& team, const ExpeditionSchema& expedition, int64_t now) {
    const MissionData* mission = MissionOf(expedition);
    return mission && mission->useMultiSquad ? 1 : GetRemainedExpeditionCnt(team, expedition, now);
}
int32_t Util::GetExpeditionEnergyCost(TeamSchema& team, const ExpeditionSchema& expedition, int64_t now) {
    const MissionData* mission = MissionOf(expedition);
    return mission ? mission->GetEnergyCostByDegree(expedition.degree) * GetRepeatCnt(team, expedition, now) : -1;
}
int32_t Util::GetSquadIdx(const ExpeditionSchema& expedition) {
    const MissionData* mission = MissionOf(expedition);
    if (!mission) return -1;
    return mission->useMultiSquad ? SquadSchema::MissionMultiSqudIdx_Begin + mission->missionType * 10 +
                                        ExpeditionSchemaUtil::GetMissionSquadNum(expedition.uid) - 1
                                  : SquadSchemaUtil::GetSquadIdxFromMissionTypeAndDegree(mission->missionType, expedition.degree);
}
int64_t Util::GetDuration(const ExpeditionSchema& expedition, int32_t repeatCnt) {
    const ExpeditionTimeData* row = RowOf(TypeOf(expedition));
    return row ? row->time * repeatCnt : 0;
}

// ---- which there are ----

namespace {

struct Candidate {
    int32_t power = 0;  // of the road; those that are out come before all others
    Ptr<ExpeditionSchema> expedition;
};
constexpr int32_t Running = INT32_MAX;

/// A squad of a mission that somebody stands in, on the highest of the first `degrees` degrees that it is strong enough for.
void AddSquad(TeamSchema& team, const MissionData& mission, ExpeditionType type, int32_t squadIdx, int32_t squadNum, int32_t degrees,
              int64_t now, std::vector<Candidate>& candidates) {
    const Ptr<SquadSchema> squad = team.GetSquad(squadIdx);
    const int32_t uid = ExpeditionSchemaUtil::MakeUidOfMission(int32_t(type), mission.missionType, squadNum);
    const Ptr<ExpeditionSchema> own = team.GetExpedition(uid);
    if (own && own->endTime != 0) return candidates.push_back({Running, std::make_shared<ExpeditionSchema>(*own)});
    if (!squad || SquadSchemaUtil::IsEmptySquad(*squad)) return;

    const auto expedition = std::make_shared<ExpeditionSchema>();
    expedition->teamId = team._id;
    expedition->uid = uid;
    expedition->degree =
        ExpeditionSchemaUtil::GetMissionExpeditionDegree(mission.missionType, degrees - 1, team.CalcSquadBattlePower(squadIdx));
    if (expedition->degree < 0 || Util::GetExpeditionState(team, *expedition, now) != ExpeditionState::Ready) return;
    const StageData* stage = Rows().FindStageData(mission.GetStageIdByDegree(expedition->degree));
    if (stage) candidates.push_back({SuggestedTeamBattlePowerCalculator::Calc(squadIdx, *stage), expedition});
}

}  // namespace

List<Ptr<ExpeditionSchema>> Util::FindExpeditions(TeamSchema& team, ExpeditionType type, int64_t now) {
    const MissionSetData* set = type == ExpeditionType::NormalMission   ? Rows().FindMissionSetData(MissionSetType::Normal)
                                : type == ExpeditionType::AdventMission ? Rows().FindMissionSetData(MissionSetType::Advent)
                                                                        : nullptr;
    const ExpeditionTimeData* row = RowOf(type);
    List<Ptr<ExpeditionSchema>> found = Empty;
    if (!set || !row) return found;

    std::vector<Candidate> candidates;
    for (const auto& mission : set->missionDatas) {
        if (!mission || !mission->isLive) continue;
        const int32_t reached = team.GetMission(mission->missionType)->degree;
        if (mission->useMultiSquad)
            for (int32_t i = 0; i < mission->maxBattleCnt; ++i)
                AddSquad(team, *mission, type, SquadSchema::MissionMultiSqudIdx_Begin + mission->missionType * 10 + i, i + 1, reached, now,
                         candidates);
        else {
            // One on Stage has a squad for the low degrees and one for the high: the better of them goes.
            std::vector<Candidate> squads;
            const int32_t high = BalanceManager::GetTeamBalanceData()->soloHighMissionDegree;
            const bool isSolo = MissionType(mission->missionType) == MissionType::Solo;
            const auto add = [&](int32_t degrees) {
                const int32_t squadIdx = SquadSchemaUtil::GetSquadIdxFromMissionTypeAndDegree(mission->missionType, degrees - 1);
                AddSquad(team, *mission, type, squadIdx, 1, degrees, now, squads);
            };
            if (reached > 0) add(isSolo ? std::min(reached, high) : reached);
            if (isSolo && reached > high) add(reached);
            const auto best = std::ranges::max_element(squads, {}, [](const auto& one) { return one.expedition->degree; });
            if (best != squads.end()) candidates.push_back(*best);
        }
    }
    std::ranges::stable_sort(candidates, std::greater(), &Candidate::power);
    int32_t waiting = 0;
    for (const Candidate& candidate : candidates) {
        if (std::ssize(found) >= row->maxSimultaneousCnt) break;
        if (candidate.power != Running && set->maxSetBattleCnt > 0 && ++waiting > set->maxSetBattleCnt) break;
        found.push_back(candidate.expedition);
    }
    return found;
}

const char* Util::WhyNot(TeamSchema& team, const ExpeditionSchema& expedition, int64_t now) {
    const MissionData* mission = MissionOf(expedition);
    const Ptr<SquadSchema> squad = mission ? team.GetSquad(GetSquadIdx(expedition)) : nullptr;
    if (!squad || SquadSchemaUtil::IsEmptySquad(*squad)) return "code.expeditionutil.2";
    if (!IsRested(team, expedition, *mission, now)) return "code.expeditionutil.6";
    if (!IsStrongEnough(team, expedition, *mission)) return "code.expeditionutil.3";
    if (!mission->forceUnlockAllDegrees && expedition.degree >= team.GetMission(mission->missionType)->degree)
        return "code.expeditionutil.4";
    if (GetRemainedExpeditionCnt(team, expedition, now) < 1 || GetDuration(expedition, 1) <= 0) return "code.expeditionutil.5";
    return team.GetCurEnergy(now) < GetExpeditionEnergyCost(team, expedition, now) ? NoEnergy : nullptr;
}

void Util::CountBattles(TeamSchema& team, const ExpeditionSchema& expedition, int32_t repeatCnt, int64_t now) {
    const MissionData& mission = *MissionOf(expedition);
    MissionSchema& own = *team.GetMission(mission.missionType);
    if (Count(own, repeatCnt, mission.plan, now)) own.usedActorIds = Empty;
    Count(*team.GetMissionSet(mission.setType), repeatCnt,
          Rows().FindMissionSetData(MissionSetType(mission.setType))->resetSetBattleCntPlan, now);
    if (!mission.cantUseUsedActors) return;
    for (const auto& slot : team.GetSquad(GetSquadIdx(expedition))->slots)
        if (slot && !(slot->actorId == NilId) && !own.usedActorIds.Contains(slot->actorId)) own.usedActorIds.push_back(slot->actorId);
}

Deal Util::Start(TeamSchema& team, int32_t uid, int32_t squadIdx, int32_t degree, int32_t repeatCnt, int64_t now) {
    Ptr<ExpeditionSchema> expedition = team.GetExpedition(uid);
    if (!expedition) {
        expedition = std::make_shared<ExpeditionSchema>();
        expedition->teamId = team._id;
        expedition->uid = uid;
        team.expeditions.push_back(expedition);
    }
    expedition->degree = degree;
    expedition->startTime = now;
    expedition->endTime = now + GetDuration(*expedition, repeatCnt);
    expedition->repeatCnt = repeatCnt;
    expedition->curActorIds = Empty;
    for (const auto& slot : team.GetSquad(squadIdx)->slots) expedition->curActorIds.push_back(slot ? slot->actorId : String(NilId));
    const int32_t energy = MissionOf(*expedition)->GetEnergyCostByDegree(degree) * repeatCnt;
    return {AnalyticsActionType::StartExpedition, {GameResourceDataUtil::MakePointCost(GameResourceType::Energy, energy)}};
}

Deal Util::Collect(TeamSchema& team, ExpeditionSchema& expedition, int64_t now) {
    expedition.startTime = expedition.endTime = 0;
    Deal deal{.cause = AnalyticsActionType::GetExpeditionReward, .showsHeroes = true};
    List<int32_t> races = Empty;
    for (const String& id : expedition.curActorIds)
        if (const Ptr<ActorSchema> hero = team.FindActor(id)) {
            deal.actorIds.push_back(id);
            races.push_back(hero->race);
        }
    if (const MissionData* mission = MissionOf(expedition)) {
        deal.counts = AchievementEvents::OfExpedition(*mission, expedition.degree, expedition.repeatCnt, races);
        for (int32_t i = 0; i < expedition.repeatCnt; ++i) SeasonPassUtil::OnMissionWon(team.seasonPasses, *mission, now);
    }
    return deal;
}

}  // namespace game

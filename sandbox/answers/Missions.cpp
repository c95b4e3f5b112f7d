// Mission battles: which may begin, and what their end is worth.

#include <algorithm>

#include "account/adventure/MissionSchemaUtil.h"
#include "account/economy/RewardMaker.h"
#include "account/modes/StageRank.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "sandbox/Battles.h"
#include "sandbox/Payment.h"
#include "sandbox/Progress.h"
#include "server/requests/MissionRequests.h"

namespace game {
namespace {

// Decides whether a mission battle may begin and settles what its end is worth. Find gathers the
// balance rows of a mission and its degree, or refuses. The start does all its checks, then counts
// the battle and opens it under a seed; the end takes mission and stage back from that seed, so
// the client can't swap them, then pays, raises ranks and degrees and marks used heroes. Extra
// tries are bought separately, once the free ones are gone.
struct Mission {
    // References into the balance rows, not copies: a Mission is meant for the length of one
    // request and must not outlive those rows.
    const MissionData& data;
    const MissionSetData& set;
    const StageData& stage;
    // Never negative, since Find refuses a stage that isn't part of the mission; endMission relies
    // on this when it uses the degree as an index.
    int32_t degree;
};

Mission Find(int32_t missionType, int32_t stageId) {
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    const MissionData* data = stages->FindMissionData(MissionType(missionType));
    const MissionSetData* set = data ? stages->FindMissionSetData(MissionSetType(data->setType)) : nullptr;
    const StageData* stage = stages->FindStageData(stageId);
    const int32_t degree = data ? data->GetDegreeByStageId(stageId) : -1;
    if (!set || !stage || degree < 0) throw Refusal("Mission_Gone");
    return {*data, *set, *stage, degree};
}

/// True: the counters were those of a period that is over, and begin anew.
template <class T>
bool CountBattle(T& record, const Ptr<PlanSchema>& plan, int64_t now) {
    // A last battle before the start of the current period makes this one number 1; otherwise 3
    // becomes 4. The time is moved with each battle, so only the first of a period finds it too
    // old.
    const bool isNewPeriod = record.battleCntResetTime < PlanSchemaUtil::GetPeriodStart(plan, now);
    record.battleCnt = isNewPeriod ? 1 : record.battleCnt + 1;
    record.battleCntResetTime = now;
    return isNewPeriod;
}

const Answers<GameRequest::ChargeMissionBattleCnt> chargeTries([](Caller& caller, const auto& sent, auto& answer) {
    const MissionData* data = RowOf::Mission(sent.missionType);
    if (!data) throw Refusal("Mission_Gone");
    MissionSchema& mission = *caller.Team().GetMission(sent.missionType);
    if (mission.HasRemainedBattleCnt(caller.Now(), true)) throw Refusal("Mission_BattleLeft");  // midnight has brought new ones
    if (mission.CalcChargeCnt(caller.Now()) >= data->GetMaxChargeCnt()) throw Refusal("Mission_NoChargeLeft");
    // The set has a limit of its own, so a charge that could not be used under it is refused
    // before anything is paid.
    if (!MissionSchemaUtil::HasSetBattles(caller.Team(), *data, caller.Now())) throw Refusal("Mission_NoBattleLeft");
    Agree(caller, answer, MissionSchemaUtil::Charge(mission, *data, caller.Now()));
});

// A battle counts from its beginning, so that nobody gets another try by leaving. Its energy is paid with its end.
const Answers<GameRequest::StartMissionBattle> startMission([](Caller& caller, const auto& sent, auto& answer) {
    const Mission mission = Find(sent.missionType, sent.stageId);
    const Ptr<MissionSchema> record = caller.Team().GetMission(sent.missionType);
    const Ptr<MissionSetSchema> set = caller.Team().GetMissionSet(mission.set.setType);
    const int64_t now = caller.Now();
    if (MissionSchemaUtil::IsMissionLocked(mission.data, caller.Team())) throw Refusal("Mission_Locked");
    // A maxSetBattleCnt of 0 means that the set has no limit.
    if (!mission.data.isLive || !record->HasRemainedBattleCnt(now, true) ||
        (mission.set.maxSetBattleCnt > 0 && !set->HasRemainedSetBattleCnt(now)))
        throw Refusal("Mission_NoBattleLeft");
    // With a wait of 60000, a battle begun 45000 ago still blocks the next one.
    if (now - record->battleTime < mission.data.battleWaitDuration) throw Refusal("Mission_NotReady");
    if (!mission.data.forceUnlockAllDegrees && record->degree < mission.degree) throw Refusal("Mission_DegreeLocked");
    if (caller.Team().GetCurEnergy(now) < mission.data.GetEnergyCostByDegree(mission.degree)) throw Refusal("Mission_NotEnoughEnergy");

    // Heroes are used up for one period only, so the list is emptied with the first battle of a
    // new one. All refusals lie above this line and leave the counters untouched.
    if (CountBattle(*record, mission.data.plan, now)) record->usedActorIds = Empty;
    CountBattle(*set, mission.set.resetSetBattleCntPlan, now);
    record->battleTime = now;
    answer.battleSeed = Battles::Begin(caller, sent.missionType, sent.stageId);
    answer.missionSet = set;
    answer.mission = record;
});

const Answers<GameRequest::EndMissionBattle> endMission([](Caller& caller, const auto& sent, auto& answer) {
    BattleReport report{sent.stageRank != 0, sent.actorIds, sent.deadActorIds, sent.actorRaces, sent.enemyKillDescs};
    const OpenBattle battle = Battles::Fought(caller, sent.battleSeed, report);
    const Mission mission = Find(battle.missionType, battle.stageId);
    const int32_t perfect = StageRank::GetPerfectRank(mission.stage);
    // Refuses any bit that the stage's perfect rank lacks: with perfect 7, a sent 5 passes and an
    // 8 does not.
    if (sent.stageRank & ~perfect) throw Refusal("Mission_InvalidRank");
    const Ptr<MissionSchema> record = caller.Team().GetMission(battle.missionType);

    answer.rewards = Empty;
    if (sent.stageRank != 0) {
        while (std::ssize(record->ranks) <= mission.degree) record->ranks.push_back(0);
        // The loop above fills skipped degrees with 0 so that this index exists. No rank may be
        // added while the reference is in use, or it could dangle.
        int32_t& rank = record->ranks[size_t(mission.degree)];
        MersenneTwister random(battle.seed);  // what has fallen in the battle is what is paid; each seed counts once
        RewardMaker::MakeGameResourcesFromRewardGenDatas(mission.stage.rewardGens, &report.races, random, answer.rewards);
        // Ranks add up over several battles. With perfect 7, a kept 3 and a sent 4 complete it and
        // bring the extra rewards; later wins find 7 already kept and don't. So rank may only be
        // updated afterwards.
        if (rank != perfect && (rank | sent.stageRank) == perfect)
            RewardMaker::MakeGameResourcesFromRewardGenDatas(mission.stage.rewardGensForPerfectRank, &report.races, random, answer.rewards);
        rank |= sent.stageRank;
        // The maximum keeps a win on an easy degree from closing harder ones already open.
        record->degree = std::max(record->degree, MissionSchemaUtil::GetOpenDegree(caller.Team(), mission.data, mission.degree));
        MissionSchemaUtil::OpenAsFarForOthers(caller.Team(), mission.data);
    }
    if (mission.data.cantUseUsedActors && report.isWon) {  // whoever was beaten may try again
        const size_t before = record->usedActorIds.size();
        for (const List<String>* ids : {&report.survivors, &report.fallen})
            for (const String& id : *ids)
                if (!record->usedActorIds.Contains(id)) record->usedActorIds.push_back(id);
        // A win has to add at least one hero: if the list has 4 names before and after, everyone
        // in this battle had been used already.
        if (record->usedActorIds.size() == before) throw Refusal("Squad_ActorAlreadyUsed");
    }
    // Reached after a defeat too, with isWon false, so the end of a lost battle is also settled
    // here.
    Agree(caller, answer,
          MissionSchemaUtil::EndBattle(caller.Team(), mission.data, mission.degree,
                                       {report.isWon, report.survivors, report.races, report.kills}, caller.Now()));
    answer.mission = record;
    answer.missionSet = caller.Team().GetMissionSet(mission.set.setType);
});

}  // namespace
}  // namespace game

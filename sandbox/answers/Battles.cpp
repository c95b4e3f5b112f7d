// Battles: begun with a seed, reported once, paid when won.

#include <algorithm>

#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/MessageRecords.h"
#include "data/MissionRecords.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "economy/GameRequestUtil.h"
#include "economy/RewardMaker.h"
#include "sandbox/Sandbox.h"
#include "server/requests/ManorRequests.h"

namespace game {
namespace {

// Used at the start and again at the end of a battle. A stage that belongs to another mission is
// refused like an unknown mission, so callers may count on finding it in stageIdsByDegree.
const MissionData& MissionOf(int32_t missionType, int32_t stageId) {
    const MissionData* mission = BalanceManager::GetStageBalanceData()->FindMissionData(MissionType(missionType));
    if (!mission || !mission->stageIdsByDegree.Contains(stageId)) throw Refusal("Mission_NotFound");
    return *mission;
}

/// What the team has of a mission.
MissionSchema& RecordOf(Caller& caller, int32_t missionType) {
    // A first look already adds an empty record to the state. The reference goes to the record
    // itself and not to its place in the list, so it stays good when the list grows.
    List<Ptr<MissionSchema>>& missions = caller.State().missions;
    Ptr<MissionSchema> mission = FindRecord(missions, &MissionSchema::type, missionType);
    if (!mission) {
        mission = std::make_shared<MissionSchema>();
        mission->type = missionType;
        mission->teamId = caller.Team()._id;
        missions.push_back(mission);
    }
    return *mission;
}

/// The team with what travels beside it, as the rules of rewards want it.
class WholeTeam {
public:
    // The lists are swapped in for as long as this object lives and swapped back when it goes,
    // also when an exception passes through.
    explicit WholeTeam(TeamState& s) : state(s) { Exchange(); }
    ~WholeTeam() { Exchange(); }
    TeamSchema& operator*() const { return *state.team; }

private:
    // The same step leads there and back, so it must run an even number of times. In between,
    // state.actors and state.items hold what the team had in their place.
    void Exchange() {
        std::swap(state.team->actors, state.actors);
        std::swap(state.team->items, state.items);
    }
    TeamState& state;
};

const Answers<GameRequest::StartMissionBattle> startMission([](Caller& caller, const auto& sent, auto& answer) {
    const MissionData& data = MissionOf(sent.missionType, sent.stageId);
    const MissionSchema& mission = RecordOf(caller, sent.missionType);
    const int64_t now = TimeUtil::GetCurrentServerTick();
    if (!mission.IsMissionDay(now)) throw Refusal("Mission_NotOpen");
    const StageData* stage = BalanceManager::GetStageBalanceData()->FindStageData(sent.stageId);
    // The energy is only looked at here; it is charged at the end, and only for a victory.
    if (!stage || caller.Team().GetCurEnergy(now) < stage->energyCost) throw Refusal("Team_NotEnoughEnergy");
    answer.battleSeed = MersenneTwister().Next(1, INT32_MAX - 1);
    // A new start replaces the former battle, so only the last one begun can be ended.
    caller.Battle() = {data.missionType, sent.stageId, answer.battleSeed};
});

const Answers<GameRequest::EndMissionBattle> endMission([](Caller& caller, const auto& sent, auto& answer) {
    // The battle is taken out before anything is checked, so a second report finds the default
    // one, known by its negative stageId.
    const auto battle = std::exchange(caller.Battle(), {});
    if (battle.stageId < 0 || battle.seed != sent.battleSeed) throw Refusal("Mission_NotStarted");
    if (sent.stageRank <= 0) return;  // lost: it costs nothing and counts for nothing

    const MissionData& data = MissionOf(battle.missionType, battle.stageId);
    const StageData& stage = *BalanceManager::GetStageBalanceData()->FindStageData(battle.stageId);
    const int64_t now = TimeUtil::GetCurrentServerTick();
    // A copy is changed and written back below, so the answer has a record of its own.
    const auto mission = std::make_shared<MissionSchema>(RecordOf(caller, battle.missionType));
    // With stages 101, 102 and 103, a victory in 102 gives index 1: ranks grows to at least two
    // entries and mission->degree to at least 2.
    const auto degree = size_t(std::ranges::find(data.stageIdsByDegree, battle.stageId) - data.stageIdsByDegree.begin());
    while (mission->ranks.size() <= degree) mission->ranks.push_back(0);
    // The best rank stays, and 3 is the highest: after a 2, a reported 5 makes 3, and after a 3, a
    // reported 1 changes nothing.
    mission->ranks[degree] = std::max(mission->ranks[degree], std::min(sent.stageRank, 3));
    mission->degree = std::max(mission->degree, int32_t(degree) + 1);
    ++mission->battleCnt;
    mission->battleTime = now;
    RecordOf(caller, battle.missionType) = *mission;

    // The seed that the client got at the start is used again, so the draws are fixed by it and by
    // the order in which they are made.
    MersenneTwister random(battle.seed);
    answer.rewards = Empty;
    RewardMaker::MakeGameResourcesFromRewardGenDatas(stage.rewardGens, &sent.actorRaces, random, answer.rewards);
    answer.applyParam = std::make_shared<GameResourceApplyParam>(GameRequest::GameRequestUtil::MakeMockApplyParam(answer.rewards));
    TeamSchema& team = caller.Team();
    // The cost goes in as a negative change. Its outcome travels in applyParam to
    // ApplyGameResources.
    const auto energy = BalanceManager::GetTeamBalanceData()->CalcEnergy(team.level, team.level, team.energy, team.lastEnergyTime, now,
                                                                         -stage.energyCost, false);
    answer.applyParam->newEnergy = energy.newEnergy;
    answer.applyParam->newLastEnergyTime = energy.newLastEnergyTime;
    answer.applyParam->usedEnergy = stage.energyCost;
    // The fallen are added, so they are handed on as fighters like those who survived.
    List<String> fighters = sent.actorIds;
    fighters.insert(fighters.end(), sent.deadActorIds.begin(), sent.deadActorIds.end());
    const WholeTeam whole(caller.State());
    GameRequest::GameRequestUtil::ApplyGameResources(AnalyticsActionType::None, answer.rewards, *whole, now, fighters, {},
                                                     answer.applyParam.get());
    answer.mission = mission;
    caller.Changed();
});

}  // namespace
}  // namespace game

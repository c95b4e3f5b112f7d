/*
 * Sifts the world map's battle points by the power their stages ask for against the power the
 * company has. Find walks the points of the running story, FindBesideTheStory narrows its result
 * by what NextLamp gives, and the two yes-or-no questions about power read a single point's stage.
 * Find measures the squad that the stage calls for, while the others measure the main squad.
 */
#include "screens/adventure/map/DarkLamp.h"

#include <algorithm>

#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/WorldMap.h"
#include "account/team/Session.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "screens/adventure/map/NextLamp.h"
#include "screens/parts/menu/NextStep.h"
#include "screens/team/SquadUtil.h"

namespace game {

namespace {

int32_t AskedPower(const StageData& stage) {
    return SuggestedTeamBattlePowerCalculator::Calc(SquadUtil::GetSquadIdxByStageData(stage), stage);
}
int32_t OwnPower() { return Team().CalcSquadBattlePower(SquadSchema::MainSquadIdx); }

}  // namespace

// One told quest is enough. A relation without a quest counts as Locked, and a finished quest
// doesn't count either.
bool DarkLamp::IsToldNow(const WorldPointData& lamp) {
    if (!AdventureMainSystem::HasInstance()) return false;
    return std::ranges::any_of(AdventureMainSystem::Instance().RelationManager().GetWorldPointRelation(lamp.uid),
                               [](const WorldPointRelation& relation) {
        const QuestStateType state = relation.quest ? relation.quest->GetState() : QuestStateType::Locked;
        return state == QuestStateType::Ready || state == QuestStateType::InProgress;
    });
}

const WorldPointData* DarkLamp::Find(int32_t except) {
    const TeamSchema& team = Team();
    const AdventureSchema* road = team.adventure.get();
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    if (!road || !road->GetWorldData() || !stages || !AdventureMainSystem::HasInstance()) return nullptr;
    const WorldPointData* best = nullptr;
    // The bar starts at 0, so a stage that asks for 0 is never picked.
    int32_t most = 0;  // power
    for (const Ptr<WorldPointData>& point : road->GetWorldData()->points) {
        if (point->pointType != WorldPointType::Field || point->isSubPoint || point->uid == except || point->locked) continue;
        const StageData* stage = stages->FindStageData(point->stageId);
        if (!stage || WorldSchemaBaseUtil::IsWorldPointCleared(road->GetWorldPoint(point->uid).get()) || team.level < point->reqTeamLevel ||
            !IsToldNow(*point))
            continue;
        const int32_t squad = SquadUtil::GetSquadIdxByStageData(*stage);
        const int32_t asked = AskedPower(*stage);
        // With a squad of 500 and stages asking 300, 450 and 600, the 450 wins. Of two that ask
        // the same, the earlier point stays.
        if (asked <= most || asked > team.CalcSquadBattlePower(squad)) continue;
        best = point.get();
        most = asked;
    }
    return best;
}
const WorldPointData* DarkLamp::FindBesideTheStory() {
    const WorldPointData* lamp = Find(0);
    if (!lamp || !IsWorthTheWalk(*lamp)) return nullptr;
    // Once the story's own next fight can be won, nothing beside it is offered.
    const WorldPointData* next = NextLamp::Find().point;
    return next && IsWithinReach(*next) ? nullptr : lamp;
}
bool DarkLamp::IsWithinReach(const WorldPointData& lamp) {
    const StageData* stage = RowOf::Stage(lamp.stageId);
    return stage && Team().level >= lamp.reqTeamLevel && AskedPower(*stage) <= OwnPower();
}
bool DarkLamp::IsAnyWithinReach() {
    const WorldPointData* next = NextLamp::Find().point;
    // The story's lamp is tried first, which spares the search through all points.
    return (next && IsWithinReach(*next)) || FindBesideTheStory();
}
bool DarkLamp::IsWorthTheWalk(const WorldPointData& lamp) {
    const StageData* stage = RowOf::Stage(lamp.stageId);
    return stage && NextStep::IsWorthTheWalk(AskedPower(*stage), OwnPower());
}
bool DarkLamp::IsWorthTheWalk(const Quest& quest) {
    const auto fights = AdventureMainSystem::Instance().RelationManager().GetWorldPointRelation(quest);
    // A quest without fights passes at once. A relation whose point isn't found counts as not
    // worth it, so if that holds for all of them the answer is false.
    return fights.empty() || std::ranges::any_of(fights, [](const WorldPointRelation& relation) {
        const WorldPointData* point = AdventureMainSystem::Instance().GetWorldPointData(relation.worldPointUid);
        return point && IsWorthTheWalk(*point);
    });
}

}  // namespace game

// The guest whose next night the company is strong enough for, for whoever looks for something to do.

#include "account/hero/ActorDescTool.h"
#include "account/modes/StageDescTool.h"
#include "account/team/Session.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "screens/parts/menu/NextStep.h"
#include "screens/parts/mission/MissionViewParams.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "text/Localizer.h"
#include "ui/ViewLoader.h"
#include "ui/ViewType.h"

namespace game {
namespace {

bool ComesTonight(const MissionData& mission) {
    MissionContext guest;
    guest.missionTypes = {mission.missionType};
    return NotifierManager::Check({NotifierType::Mission}, &guest) > 0;
}

NextStep ToGuest() {
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    const MissionSetData* guests = stages ? stages->FindMissionSetData(MissionSetType::Advent) : nullptr;
    if (!guests) return {};
    const int32_t power = Team().CalcSquadBattlePower(SquadSchema::MainSquadIdx);
    for (const auto& mission : guests->missionDatas) {
        const int32_t degree = Session::Instance().Team().GetMission(mission->missionType)->degree;  // the first that isn't won
        const StageData* stage = RowOf::Stage(mission->GetStageIdByDegree(degree));
        if (!stage || !mission->isLive || !ComesTonight(*mission) ||
            power < SuggestedTeamBattlePowerCalculator::Calc(SquadSchema::MainSquadIdx, *stage))
            continue;
        const int32_t race = stage->bosses.empty() ? 0 : stage->bosses.front()->raceType;
        return {StageDescTool::BuildMissionName(MissionType(mission->missionType)),
                race == 0 ? Localizer::LT("code.uitopbar.17") : ActorDescTool::GetActorName(race), race,
                [type = mission->missionType, degree] {
                    const auto page = std::make_shared<AdventMissionViewParam>();
                    page->selectedMissionType = type;
                    page->selectedDegree = degree;
                    ViewLoader::Instance().Push(ViewType::AdventMissionView, page);
                }};
    }
    return {};
}

const NextStep::Offers offers(NextStep::Kind::Guest, ToGuest);

}  // namespace
}  // namespace game

// The guest whose next night the company is strong enough for, or nearly: for whoever looks for something to do.

#include <tuple>

#include "account/hero/ActorDescTool.h"
#include "account/modes/StageDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "screens/mission/ChosenMission.h"
#include "screens/mission/MissionUtil.h"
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

/// One that hasn't been won there, first where nobody needs to be asked whether he is sure; the hardest of those, and among equals another
/// each day. There is always one to dare.
NextStep ToGuest() {
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    const MissionSetData* guests = stages ? stages->FindMissionSetData(MissionSetType::Advent) : nullptr;
    if (!guests) return {};
    ChosenMission best;
    std::tuple most{false, false, 0, 0};  // isNew, fits, power, turn
    const auto count = int64_t(guests->missionDatas.size()), today = TimeUtil::GetCurrentServerDateTime().WallMs() / PlanSchemaUtil::OneDay;
    for (const auto& mission : guests->missionDatas) {
        if (!mission->isLive || !ComesTonight(*mission)) continue;
        const Ptr<MissionSchema> own = Team().GetMission(mission->missionType);
        const int32_t degree = ChosenMission::NextDegree(own);
        const ChosenMission night{own, degree, MissionUtil::MultiSquadIdx(own->type, 0)};
        const int32_t company = night.PowerOfSquad(), power = night.SuggestedPower();
        const bool isNew = own->ranks.ValueAt(degree, 0) == 0;
        const std::tuple asked{isNew, company >= power, power, int((own->type + today) % count) + 1};
        const bool isWorthIt = isNew || NextStep::IsWorthTheWalk(power, company);
        if (!night.Stage() || asked <= most || !isWorthIt || float(company) < ChosenMission::Dares * float(power)) continue;
        best = night;
        most = asked;
    }
    if (!best.mission) return {};
    const StageData& stage = *best.Stage();
    const int32_t race = stage.bosses.empty() ? 0 : stage.bosses.front()->raceType;
    return {StageDescTool::BuildMissionName(MissionType(best.mission->type)),
            race == 0 ? Localizer::LT("code.uitopbar.17") : ActorDescTool::GetActorName(race), race,
            [type = best.mission->type, degree = best.degree] {
        const auto page = std::make_shared<AdventMissionViewParam>();
        page->selectedMissionType = type;
        page->selectedDegree = degree;
        ViewLoader::Instance().Push(ViewType::AdventMissionView, page);
    }};
}

const NextStep::Offers offers(NextStep::Kind::Guest, ToGuest);

}  // namespace
}  // namespace game

#include <stdexcept>
#include <string>

#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/app/Driver.h"
#include "screens/parts/mission/MissionViewParams.h"
#include "ui/ViewLoader.h"

// An everyday mission as it stands late in the day, without the battles before: "mission 3 0" in a script opens the third with none left.

namespace game {
namespace {

const DriverStep mission("mission", [](const std::vector<std::string>& words) {
    ViewLoader& loader = ViewLoader::Instance();
    if (loader.IsLoading()) return false;
    const int32_t type = std::stoi(words.at(1));
    const MissionData* data = RowOf::Mission(type);
    if (!data) throw std::runtime_error("there is no mission " + words[1]);
    const auto param = std::make_shared<NormalMissionEntryViewParam>();
    param->missionSchema = Team().GetMission(type);
    if (words.size() > 2) {
        param->missionSchema->battleCnt = data->maxBattleCnt - std::stoi(words[2]);
        param->missionSchema->battleCntResetTime = Now();
    }
    loader.Push(ViewType::NormalMissionEntryView, param, Unasked());
    return true;
});

}  // namespace
}  // namespace game

#include <cstdlib>

#include "account/team/SquadSchemaUtil.h"
#include "engine/app/Driver.h"
#include "screens/parts/team/SquadViewParam.h"
#include "ui/ViewLoader.h"

// Squads that no screen leads to yet can be put together all the same: "squads 11" in a script opens those of the league.

namespace game {
namespace {

const DriverStep squads("squads", [](const std::vector<std::string>& words) {
    const auto param = std::make_shared<SquadViewParam>();
    param->initialSquadIdx = words.size() > 1 ? std::atoi(words[1].c_str()) : 0;
    const SquadType type = SquadSchemaUtil::GetSquadType(param->initialSquadIdx);
    const bool isLeague = type == SquadType::FlagPvp || type == SquadType::FlagPvpGrand;
    ViewLoader::Instance().Push(isLeague ? ViewType::FlagPvpSquadView : ViewType::SquadView, param, Unasked());
    return true;
});

}  // namespace
}  // namespace game

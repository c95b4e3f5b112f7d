/*
 * Gives the guest mission screen and the expedition screen their titles, the first worked out from
 * the screen's parameter, the second fixed.
 */
#include "data/MissionRecords.h"
#include "screens/mission/MissionViewParams.h"
#include "ui/Screen.h"

namespace game {
namespace {

ScreenTitle GuestTitle(const ScreenState& state) {
    const auto* param = state.Param<AdventMissionViewParam>();
    if (param && param->selectedMissionSetType == MissionSetType::Advent) return "code.uitopbar.17";
    if (param && param->selectedMissionSetType == MissionSetType::Event) return "code.uitopbar.43";
    // No parameter, or another kind of set: an empty title.
    return String(Empty);
}

const ComingScreens missions({
    {ViewType::AdventMissionView, {.title = GuestTitle, .music = SoundCategory::AdventMissionView}},
    {ViewType::ExpeditionView, {.title = "code.uitopbar.54"}},
});

}  // namespace
}  // namespace game

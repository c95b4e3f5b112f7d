#include "arena/FlagPvpViewParam.h"
#include "data/PvpRecords.h"
#include "ui/Screen.h"

namespace game {
namespace {

template <class ParamT>
ScreenTitle StageTitle(const ScreenState& state) {
    const auto* param = state.Param<ParamT>();
    if (param && param->type == FlagPvpType::Normal) return "code.uitopbar.9";
    if (param && param->type == FlagPvpType::Grand) return "code.uitopbar.30";
    return String(Empty);
}

const ComingScreens stages({
    {ViewType::FlagPvpMatchingView, {.title = StageTitle<FlagPvpMatchingViewParam>, .music = SoundCategory::FlagPvpView}},
    {ViewType::SurvivalPvpView, {.title = "code.uitopbar.51", .music = SoundCategory::SurvivalPvpView}},
    {ViewType::TournamentSimView, {.scene = "Void", .bar = Bar::None}},
});

}  // namespace
}  // namespace game

#include "ui/Screen.h"

namespace game {
namespace {

const ComingScreens stages({
    {ViewType::SurvivalPvpView, {.title = "code.uitopbar.51", .music = SoundCategory::SurvivalPvpView}},
    {ViewType::TournamentSimView, {.scene = "Void", .bar = Bar::None}},
});

}  // namespace
}  // namespace game

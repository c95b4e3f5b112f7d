#include "ui/Screen.h"
#include "ui/ViewSceneSelector.h"

namespace game {
namespace {

const ComingScreens raids({
    {ViewType::RaidView, {.title = "code.uitopbar.18", .music = ScreenMusic(SoundCategory::RaidView, 1)}},
    {ViewType::RaidFinaleView,
     {.scene = [](const ScreenState&) { return ViewSceneSelector::LoadedSceneNames(); }, .bar = Bar::None, .glows = false}},
});

}  // namespace
}  // namespace game

#include "ui/Screen.h"
#include "ui/ViewSceneSelector.h"

namespace game {
namespace {

const ComingScreens raids({
    {ViewType::RaidOfficeView, {.title = "code.uitopbar.35"}},
    {ViewType::RaidView, {.title = "code.uitopbar.18", .music = ScreenMusic(SoundCategory::RaidView, 1)}},
    {ViewType::RaidFinaleView,
     {.scene = [](const ScreenState&) { return ViewSceneSelector::LoadedSceneNames(); }, .bar = Bar::None, .glows = false}},
    {ViewType::WorldBossView, {.title = "code.uitopbar.47", .music = SoundCategory::WorldBossView}},
    {ViewType::WorldBossRoomView, {.title = "code.uitopbar.48", .music = SoundCategory::WorldBossView}},
});

}  // namespace
}  // namespace game

#include "ui/Screen.h"
#include "ui/ViewSceneSelector.h"

namespace game {
namespace {

ScreenMusic RoomMusic(const String& subScreen, SoundCategory prepare) {
    if (subScreen == "Enter") return {SoundCategory::RaidRoomViewContextEnter, 0};
    return {subScreen == "Prepare" ? prepare : SoundCategory::None, 0.5f};
}
ScreenMusic DominionRoomMusic(const String& subScreen) { return RoomMusic(subScreen, SoundCategory::DominionRoomViewContextPrepare); }

const ComingScreens raids({
    {ViewType::RaidOfficeView, {.title = "code.uitopbar.35"}},
    {ViewType::RaidView, {.title = "code.uitopbar.18", .music = ScreenMusic(SoundCategory::RaidView, 1)}},
    {ViewType::RaidFinaleView,
     {.scene = [](const ScreenState&) { return ViewSceneSelector::LoadedSceneNames(); }, .bar = Bar::None, .glows = false}},
    {ViewType::DominionView, {.title = "code.uitopbar.20", .music = ScreenMusic(SoundCategory::DominionView, 1)}},
    {ViewType::DominionRoomView,
     {.title = "code.uitopbar.20",
      .music = ScreenMusic(SoundCategory::DominionView, 1),
      .musicOfSubScreen = DominionRoomMusic,
      .hasPurses = false}},
    {ViewType::WorldBossView, {.title = "code.uitopbar.47", .music = SoundCategory::WorldBossView}},
    {ViewType::WorldBossRoomView, {.title = "code.uitopbar.48", .music = SoundCategory::WorldBossView}},
    {ViewType::DuelRoomView, {.music = SoundCategory::DuelRoomView}},
});

}  // namespace
}  // namespace game

/*
 * Sets up three minigame views in one table, each naming its own scene, with the same music and no
 * top bar.
 */
#include "ui/Screen.h"

namespace game {
namespace {

const ComingScreens games({
    {ViewType::MobDivisionView, {.music = SoundCategory::MiniGame_MobDivision, .scene = "MiniGame_MobDivision", .bar = Bar::None}},
    {ViewType::EllaDefenseView, {.music = SoundCategory::MiniGame_MobDivision, .scene = "MiniGame_EllaDefense", .bar = Bar::None}},
    {ViewType::KnifeHitView, {.music = SoundCategory::MiniGame_MobDivision, .scene = "MiniGame_KnifeHit", .bar = Bar::None}},
});

}  // namespace
}  // namespace game

/*
 * Registers a screen title for FlagPvpSquadView, with no music.
 */
#include "ui/Screen.h"

namespace game {
namespace {

const ComingScreens heroes({
    {ViewType::FlagPvpSquadView, {.title = "code.uitopbar.3", .music = SoundCategory::None}},
});

}  // namespace
}  // namespace game

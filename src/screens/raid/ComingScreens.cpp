/*
 * Lists three raid and world boss screens by view type, each with its title and two also with
 * music.
 */
#include "ui/Screen.h"

namespace game {
namespace {

const ComingScreens raids({
    {ViewType::RaidOfficeView, {.title = "code.uitopbar.35"}},
    {ViewType::WorldBossView, {.title = "code.uitopbar.47", .music = SoundCategory::WorldBossView}},
    {ViewType::WorldBossRoomView, {.title = "code.uitopbar.48", .music = SoundCategory::WorldBossView}},
});

}  // namespace
}  // namespace game

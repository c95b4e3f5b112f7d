/*
 * Lists the guild war's fortress screen with its title, music and scene setting.
 */
#include "ui/Screen.h"

namespace game {
namespace {

const ComingScreens houses({
    {ViewType::GuildWarFortressView, {.title = "code.uitopbar.58", .music = SoundCategory::GuildWarFortressView, .loadsSceneAnew = true}},
});

}  // namespace
}  // namespace game

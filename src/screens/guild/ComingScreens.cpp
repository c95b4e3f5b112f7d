#include "ui/Screen.h"

namespace game {
namespace {

const ComingScreens houses({
    {ViewType::GuildWarMainView, {.title = "code.uitopbar.56", .music = SoundCategory::GuildWarMainView}},
    {ViewType::GuildWarMgrView, {.title = "code.uitopbar.57", .music = SoundCategory::GuildWarMgrView}},
    {ViewType::GuildWarOffenseView, {.title = "code.uitopbar.60", .music = SoundCategory::GuildWarMainView}},
    {ViewType::GuildWarDefenseView, {.title = "code.uitopbar.59"}},
    {ViewType::GuildWarFortressView, {.title = "code.uitopbar.58", .music = SoundCategory::GuildWarFortressView, .loadsSceneAnew = true}},
});

}  // namespace
}  // namespace game

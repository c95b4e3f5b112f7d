#include "ui/Screen.h"

namespace game {
namespace {

/// The music is that of the area, SoundOfAdventureArea, and the scene the area's own.
const ComingScreens road({
    {ViewType::AdventureView,
     {.title = "code.uitopbar.11", .music = SoundCategory::None, .isHeardAbove = false, .cover = Cover::Road, .ground = Ground::Base}},
});

}  // namespace
}  // namespace game

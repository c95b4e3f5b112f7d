/*
 * Lists the two inn views with their music, one titled, the other without a bar.
 */
#include "ui/Screen.h"

namespace game {
namespace {

const ComingScreens inn({
    {ViewType::InnInteractionView, {.title = "code.uitopbar.25", .music = SoundCategory::InnView}},
    {ViewType::InnInteractionEventView, {.music = SoundCategory::InnView, .bar = Bar::None}},
});

}  // namespace
}  // namespace game

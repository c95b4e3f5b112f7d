/*
 * Registers the tournament simulation view with the "Void" scene and no bar.
 */
#include "ui/Screen.h"

namespace game {
namespace {

const ComingScreens stages({
    {ViewType::TournamentSimView, {.scene = "Void", .bar = Bar::None}},
});

}  // namespace
}  // namespace game

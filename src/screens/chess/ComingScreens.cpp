/*
 * Lists two chess views by their type, with the title key and music of each.
 */
#include "ui/Screen.h"

namespace game {
namespace {

const ComingScreens chess({
    {ViewType::ChessMgrView, {.title = "code.uitopbar.65", .music = SoundCategory::ChessMainView}},
    {ViewType::ChessShopView, {.title = "code.uitopbar.66", .music = SoundCategory::ChessShopView}},
});

}  // namespace
}  // namespace game

#include "ui/Screen.h"

namespace game {
namespace {

const ComingScreens chess({
    {ViewType::ChessMainView, {.title = "code.uitopbar.67", .music = SoundCategory::ChessMainView}},
    {ViewType::ChessMgrView, {.title = "code.uitopbar.65", .music = SoundCategory::ChessMainView}},
    {ViewType::ChessShopView, {.title = "code.uitopbar.66", .music = SoundCategory::ChessShopView}},
    {ViewType::ChessMatchingView, {.music = SoundCategory::ChessMatchingView, .bar = Bar::None}},
    {ViewType::ChessBattleView,
     {.music = SoundCategory::ChessBattleView, .scene = "Chess", .loadsSceneAnew = true, .bar = Bar::None, .beneath = {}}},
});

}  // namespace
}  // namespace game

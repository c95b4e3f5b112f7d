#include "ui/Screen.h"

namespace game {
namespace {

const ComingScreens heroes({
    {ViewType::FlagPvpSquadView, {.title = "code.uitopbar.3", .music = SoundCategory::None}},
    {ViewType::CutsceneCollectionView, {.title = "code.uitopbar.12", .music = SoundCategory::CollectionView}},
});

}  // namespace
}  // namespace game

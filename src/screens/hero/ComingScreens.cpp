#include "ui/Screen.h"

namespace game {
namespace {

const ComingScreens heroes({
    {ViewType::HeroView, {.title = "code.uitopbar.29", .music = SoundCategory::HeroView}},
    {ViewType::TeamView, {.title = "code.uitopbar.22", .music = SoundCategory::HeroView}},
    {ViewType::SquadView, {.title = "code.uitopbar.3", .music = SoundCategory::None}},
    {ViewType::FlagPvpSquadView, {.title = "code.uitopbar.3", .music = SoundCategory::None}},
    {ViewType::CollectionView, {.title = "code.uitopbar.5", .music = SoundCategory::CollectionView}},
    {ViewType::CutsceneCollectionView, {.title = "code.uitopbar.12", .music = SoundCategory::CollectionView}},
});

}  // namespace
}  // namespace game

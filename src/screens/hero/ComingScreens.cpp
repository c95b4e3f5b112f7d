#include "ui/Screen.h"

namespace game {
namespace {

const ComingScreens heroes({
    {ViewType::CutsceneCollectionView, {.title = "code.uitopbar.12", .music = SoundCategory::CollectionView}},
});

}  // namespace
}  // namespace game

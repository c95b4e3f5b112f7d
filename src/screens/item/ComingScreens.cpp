#include "screens/item/ForgeViewParam.h"
#include "ui/Screen.h"

namespace game {
namespace {

enum ForgeTab { RuneCraft = 3, RuneEnchant, ElStoneEnchant, PetEnchant, ElStoneMix, PetMix };

ScreenTitle ForgeTitle(const ScreenState& state) {
    switch (state.tab) {
        case RuneCraft:
        case RuneEnchant:
            return "code.uitopbar.50";
        case ElStoneEnchant:
        case ElStoneMix:
            return "code.uitopbar.61";
        case PetEnchant:
        case PetMix:
            return "code.uitopbar.62";
        default:
            return "code.uitopbar.49";
    }
}
ScreenMusic ForgeMusic(const ScreenState& state) {
    if (state.tab == PetEnchant || state.tab == PetMix) return SoundCategory::ForgeViewRozo;
    return state.tab >= RuneCraft && state.tab <= ElStoneMix ? SoundCategory::ForgeViewAstrologer : SoundCategory::ForgeViewSmith;
}

ScreenTitle BookTitle(const ScreenState& state) {
    constexpr const char* titles[] = {"code.uitopbar.41", "code.uitopbar.42", "code.uitopbar.63", "code.uitopbar.64"};
    const auto* param = state.Param<EquipCollectionViewParam>();
    return titles[param ? int(param->mainViewType) & 3 : 0];
}

const ComingScreens things({
    {ViewType::BagView, {.title = "code.uitopbar.32", .music = SoundCategory::HeroView}},
    {ViewType::ForgeView, {.title = ForgeTitle, .music = ForgeMusic}},
    {ViewType::EquipCollectionView, {.title = BookTitle}},
});

}  // namespace
}  // namespace game

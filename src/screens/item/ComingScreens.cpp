/*
 * Gives the book screen its title, picked by the two low bits of the param's mainViewType, or the
 * first title when no param exists.
 */
#include "screens/item/ForgeViewParam.h"
#include "ui/Screen.h"

namespace game {
namespace {

ScreenTitle BookTitle(const ScreenState& state) {
    constexpr const char* titles[] = {"code.uitopbar.41", "code.uitopbar.42", "code.uitopbar.63", "code.uitopbar.64"};
    const auto* param = state.Param<EquipCollectionViewParam>();
    return titles[param ? int(param->mainViewType) & 3 : 0];
}

const ComingScreens things({{ViewType::EquipCollectionView, {.title = BookTitle}}});

}  // namespace
}  // namespace game

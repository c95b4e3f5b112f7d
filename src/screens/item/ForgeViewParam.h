#pragma once

#include "ui/ViewParam.h"

namespace game {

/// Where the forge opens.
struct ForgeViewParam : ViewParam {
    String startupMode;
    int32_t startupTabMenuType = 0;
};

/// Which of the books of things opens.
struct EquipCollectionViewParam : ViewParam {
    enum class MainViewType : int32_t { EquipCollectionView, RuneCollectionView, ElStoneCollectionView, PetCollectionView };
    MainViewType mainViewType = MainViewType::EquipCollectionView;
};

}  // namespace game

/*
 * Tells by shop type what must be unlocked first and which view leads there, and goes to it.
 */
#include "screens/economy/ShopUtil.h"

#include "data/AchievementRecords.h"
#include "screens/parts/economy/ShopViewParam.h"
#include "ui/ViewLoader.h"

namespace game {

int32_t ShopUtil::GetUnlockId(int32_t shopType) {
    switch (ShopType(shopType)) {
        // Honor and Glory open together.
        case ShopType::Honor:
        case ShopType::Glory:
            return int32_t(UnlockId::HonorShop);
        case ShopType::Wanderer:
            return int32_t(UnlockId::WandererShop);
        case ShopType::GuildPub:
            return int32_t(UnlockId::Guild);
        case ShopType::Raid:
            return int32_t(UnlockId::Raid);
        // Shops not named here wait for nothing, and callers take None as open.
        default:
            return int32_t(UnlockId::None);
    }
}

void ShopUtil::GetViewTypeAndViewParam(int32_t shopType, ViewType& viewType, Ptr<ViewParam>& viewParam) {
    // Set first, so a caller gets a definite answer for the shops that leave at the next test as
    // well.
    viewType = ViewType::NoView;
    viewParam = nullptr;
    if (shopType != int32_t(ShopType::Honor)) return;
    const auto param = std::make_shared<ShopViewParam>();
    param->startupMode = "Honor";
    viewType = ViewType::ShopView;
    viewParam = param;
}
void ShopUtil::MoveToShop(int32_t shopType) {
    ViewType viewType;
    Ptr<ViewParam> viewParam;
    GetViewTypeAndViewParam(shopType, viewType, viewParam);
    // For a shop without a way nothing happens, and the player stays where he is.
    if (viewType != ViewType::NoView) ViewLoader::Instance().Push(viewType, viewParam);
}

}  // namespace game

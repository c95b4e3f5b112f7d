#pragma once

#include "data/ShopRecords.h"
#include "screens/parts/menu/Ways.h"
#include "ui/ViewType.h"

namespace game {

class ViewParam;
struct GameResourceData;
struct ShopSchema;

/// Where a shop is, and when the player may enter.
class ShopUtil {
public:
    static int32_t GetUnlockId(int32_t shopType);  // an UnlockId; 0: open to all
    /// Type NoView and no parameter for a shop that has no way of its own.
    static void GetViewTypeAndViewParam(int32_t shopType, ViewType& viewType, Ptr<ViewParam>& viewParam);
    static void MoveToShop(int32_t shopType);
};

}  // namespace game

#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// Some shops open by chance, after battles, and close again by themselves.
struct ShopOpenManager {
    /// Throws the dice for every shop that may open now. Won battles call it.
    static void CheckAndOpenShops();
    static void OpenShopByCond(int32_t shopType);
    /// Somebody sets up his counter for this company. Nothing happens where he has done so before.
    static void ForceOpen(int32_t shopType);
    static bool IsQuestCompleted(const String& questName);
};

}  // namespace game

/*
 * Finds a minigame's data by its type and lists the playable types.
 */
#include "data/MinigameRecords.h"

namespace game {

const MiniGameData* MiniGameBalanceData::GetMiniGameData(MiniGameType type) const {
    switch (type) {
        case MiniGameType::MobDivision:
            return mobDivision.get();
        case MiniGameType::EllaDefense:
            return ellaDefense.get();
        case MiniGameType::CookingRecipe:
            return cookingRecipe.get();
        case MiniGameType::KnifeHit:
            return knifeHit.get();
        default:
            // None and unknown numbers get null.
            return nullptr;
    }
}
List<MiniGameType> MiniGameBalanceData::GetAllMiniGameTypes() {
    // Leaves out None, so each type here has its case in GetMiniGameData; add new games to both.
    return {MiniGameType::MobDivision, MiniGameType::EllaDefense, MiniGameType::CookingRecipe, MiniGameType::KnifeHit};
}

}  // namespace game

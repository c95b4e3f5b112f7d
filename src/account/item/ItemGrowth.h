#pragma once

#include "data/RewardRecords.h"

namespace game {

/// What becomes of an item once its change was granted, beside what that costs. The server takes these steps before it answers and the
/// client after the answer, so both keep the same item.
class ItemGrowth {
public:
    /// Feeds it, and gives it the options that it may have by then. Gives the levels gained. Materials are only counted.
    static int32_t Enchant(ItemSchema& item, const List<Ptr<ItemSchema>>& materials, int32_t randSeed);
    /// The level at which it can't be fed any more.
    static int32_t GetLevelCap(const ItemSchema& item);
    static void Upgrade(ItemSchema& item);

    /// With a full mileage an awakening needs neither material nor costs.
    static bool IsAwakeningFree(const ItemSchema& item);
    static void Awaken(ItemSchema& item, const ItemSchema* material, bool success);

    /// A failure, which leaves the option as it was, costs durability. True: it grew.
    static bool EnchantPotential(ItemSchema& item, int32_t targetIdx, int32_t enchantedOp);
    static void ChargePotentialDurability(ItemSchema& item);

    static bool HasFullOpChangeMileage(const ItemSchema& item);
    /// New options wait beside the old ones until the player has chosen. `targetIdx` is -1 when he named none.
    static void OfferOps(ItemSchema& item, const List<int32_t>& changedOps, int32_t targetIdx, bool useMileage);
    static void ConfirmOps(ItemSchema& item, bool changeToNewOp);
    static void ChargeOpDurability(ItemSchema& item);
};

}  // namespace game

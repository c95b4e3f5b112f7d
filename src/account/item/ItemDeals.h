#pragma once

#include "account/economy/Deal.h"
#include "data/ForgeRecords.h"

namespace game {

struct TeamSchema;

/// What players do with their things: each changes the account, and returns what it costs and gives beside that.
///
/// Whether it may be done at all is decided before; materials that are used up are neither locked nor worn.
struct ItemDeals {
    using Items = List<Ptr<ItemSchema>>;

    // ---- the bag ----
    /// What one piece brings.
    static int32_t PriceOf(const ItemSchema& item);
    static int64_t PriceOf(const Items& items, int32_t count = 1);
    /// `count` of each.
    static Deal Sell(TeamSchema& team, const Items& items, int32_t count);
    static int32_t GetBagExtendCnt(const TeamSchema& team, int32_t bagId);
    static bool CanExtendBag(const TeamSchema& team, int32_t bagId);
    static Deal ExtendBag(TeamSchema& team, int32_t bagId);

    // ---- one thing grows ----
    /// The materials say by their count how many of each are used.
    static GameResources GetEnchantCosts(const ItemSchema& item, const Items& materials);
    static Deal Enchant(TeamSchema& team, ItemSchema& item, const Items& materials, int32_t randSeed);
    static Deal Upgrade(ItemSchema& item);
    /// Without a material once its mileage is full.
    static Deal Awaken(TeamSchema& team, ItemSchema& item, const Ptr<ItemSchema>& material, bool success);
    static Deal EnchantPotential(TeamSchema& team, ItemSchema& item, const Ptr<ItemSchema>& material, int32_t targetIdx,
                                 int32_t enchantedOp);
    /// New options wait beside the old ones. With a full mileage that costs nothing. `targetIdx` -1: all that can change do.
    static Deal OfferOps(ItemSchema& item, const List<int32_t>& changedOps, int32_t targetIdx);
    static Deal ChargePotentialDurability(ItemSchema& item);
    static Deal ChargeOpDurability(ItemSchema& item);

    // ---- things come of things ----
    /// Whether the recipe takes it as the player's own piece. It can't be given all the same while it is locked or worn.
    static bool IsMainPiece(const ItemSchema& item, const ItemCraftData& recipe);
    static Deal Craft(TeamSchema& team, const ItemCraftData& recipe, int32_t itemType, const ItemCraftData::Choice& choice,
                      const Ptr<ItemSchema>& customItemCost, int32_t count, int64_t now);
    static Deal Mix(TeamSchema& team, const Items& materials);
    static Deal Disassemble(TeamSchema& team, const Items& items);

private:
    static void UseUp(TeamSchema& team, const String& id, int32_t count = 1);
};

}  // namespace game

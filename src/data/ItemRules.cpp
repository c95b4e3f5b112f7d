/*
 * Answers questions about items from tables already loaded into ItemBalanceData: which kinds
 * exist, what they cost, which bag takes them, and what they can become. Most methods search one
 * table and hand back a pointer to the row or a plain number, with null, 0 or an empty result
 * where nothing fits. PostProcess has to run after the tables are filled, because it numbers the
 * cash shop products and rebuilds the index that the rarity lists and upgrade look-ups read. The
 * ItemTypeUtil functions at the end reach the same tables through BalanceManager or RowOf.
 */
#include <algorithm>
#include <stdexcept>

#include "core/Numbers.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RaceUtil.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/Rows.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"

// What items are, what they cost and where they go: ItemBalanceData's look-ups. Options and growth have files of their own.

namespace game {

// Derived from the item and upgrade tables, so it has to be rebuilt when they change.
struct ItemIndex {
    // An item that spans several rarities stands in the list of each one.
    Dict<int32_t, List<int32_t>> weapons, armors, accessories;  // by rarity
    // Holds runes, pets and talismans too, which the three rarity tables leave out.
    List<int32_t> equipment;
    // The pointers are borrowed from itemUpgradeDatas, so those rows must outlive the index.
    Dict<int64_t, const ItemUpgradeData*> upgrades;  // by type and rarity of the material
};

namespace {

// Packs the type into the upper 32 bits and the rarity into the lower: type 27600 with rarity 4
// gives 27600 * 2^32 + 4. The cast to unsigned matters for a negative rarity, whose sign bits
// would otherwise spread over the type and make different types share a key.
constexpr int64_t UpgradeKey(int32_t itemType, int32_t rarity) { return int64_t(itemType) << 32 | uint32_t(rarity); }

}  // namespace

const ItemIndex& ItemBalanceData::Index() const {
    return index.Get([this] {
        ItemIndex made;
        for (const auto& [itemType, data] : itemDataMap) {
            // The test goes by the type number, so materials, cards and tickets drop out whatever
            // kind their row states.
            if (!data || !ItemTypeUtil::IsEquipment(itemType)) continue;
            made.equipment.push_back(itemType);
            // From here the kind in the row decides, not the type number.
            const ItemKindType kind = ItemKindType(data->kindType);
            Dict<int32_t, List<int32_t>>* byRarity = ItemKindTypeUtil::IsWeapon(kind)      ? &made.weapons
                                                     : ItemKindTypeUtil::IsArmor(kind)     ? &made.armors
                                                     : ItemKindTypeUtil::IsAccessory(kind) ? &made.accessories
                                                                                           : nullptr;
            // The item is already in the equipment list at this point; it just has no table by
            // rarity.
            if (!byRarity) continue;
            // Both ends count, and the row's range is cut to 0..GetMaxRarity(). A row with -1 to 3
            // is listed under 0, 1, 2 and 3; a row whose minimum lies above its maximum is listed
            // nowhere.
            for (int32_t rarity = std::max(data->minRarity, 0); rarity <= std::min(data->maxRarity, GetMaxRarity()); ++rarity)
                (*byRarity)[rarity].push_back(itemType);
        }
        // A material of one type and rarity may have a single upgrade. A second one stops the
        // build with an exception, since a look-up could not tell which of the two is meant.
        for (const Ptr<ItemUpgradeData>& upgrade : itemUpgradeDatas)
            if (!made.upgrades.Add(UpgradeKey(upgrade->matItemType, upgrade->matItemRarity), upgrade.get()))
                throw std::runtime_error("two upgrades for item type " + std::to_string(upgrade->matItemType) + " of rarity " +
                                         std::to_string(upgrade->matItemRarity));
        return made;
    });
}

void ItemBalanceData::PostProcess() {
    // The index is the position in the list, and empty entries keep their place: with a product, a
    // gap and a product, the two get 0 and 2.
    for (size_t i = 0; i < cashShopProductDatas.size(); ++i)
        if (cashShopProductDatas[i]) cashShopProductDatas[i]->SetIdx(int32_t(i));
    // The old index goes first, so that the next call builds from the present tables. Asking for
    // it at once makes duplicate upgrades fail here, not at a later look-up.
    index.Drop();
    Index();
}

// ---- templates and bonuses ----

const ItemData* ItemBalanceData::FindItemData(int32_t itemType) const { return FindRow(itemDataMap, itemType); }
const ItemHeroBonusData* ItemBalanceData::FindHeroBonusData(int32_t type) const { return FindRow(itemHeroBonusMap, type); }
const ItemSetBonusData* ItemBalanceData::FindSetBonusData(int32_t type) const { return FindRow(itemSetBonusMap, type); }
const ItemExclusiveBonusData* ItemBalanceData::FindExclusiveBonusData(int32_t type) const { return FindRow(itemExclusiveBonusMap, type); }
const ItemRuneBonusData* ItemBalanceData::FindRuneBonusData(int32_t type) const { return FindRow(itemRuneBonusMap, type); }
const ItemTalismanBonusData* ItemBalanceData::FindTalismanBonusData(int32_t type) const { return FindRow(itemTalismanBonusMap, type); }

// Walks the whole item table on each call and returns the rows in the table's order. For weapons,
// armors and accessories by rarity, FindCachedItemRarityTypes avoids that walk.
List<const ItemData*> ItemBalanceData::FindItemDatasByKindType(ItemKindType kindType) const {
    List<const ItemData*> found = Empty;
    for (const auto& [itemType, data] : itemDataMap)
        if (data && data->kindType == int32_t(kindType)) found.push_back(data.get());
    return found;
}

// Null means that the kind is not kept by rarity, which differs from a table without entries. The
// result points into the index, so don't hold it across PostProcess, which drops the index.
const Dict<int32_t, List<int32_t>>* ItemBalanceData::FindCachedItemRarityTypes(ItemKindType kindType) const {
    return ItemKindTypeUtil::IsWeapon(kindType)      ? &Index().weapons
           : ItemKindTypeUtil::IsArmor(kindType)     ? &Index().armors
           : ItemKindTypeUtil::IsAccessory(kindType) ? &Index().accessories
                                                     : nullptr;
}
const List<int32_t>& ItemBalanceData::CachedEquipItemType() const { return Index().equipment; }

// ---- rarity and grade ----

const Tuple2* ItemBalanceData::FindItemGradeRange(int32_t rarity) const { return RowAt(itemGradeRangeDatas, rarity); }
// The range's y is its upper end: a range of 3 to 7 gives 7. A rarity without a range gives 0.
int32_t ItemBalanceData::GetMaxGradeByRarity(int32_t rarity) const {
    const Tuple2* range = FindItemGradeRange(rarity);
    return range ? range->y : 0;
}

// Picks one of five tables by the item, then the row for the rarity in it.
const ItemEnchantRarityData* ItemBalanceData::FindEnchantRarityData(int32_t rarity, int32_t itemType) const {
    // Runes, pets and el-stones are told by number alone, so type 6001 uses the rune table even if
    // it has no item row.
    const auto* rows = ItemTypeUtil::IsRune(itemType)      ? &runeEnchantRarityDatas
                       : ItemTypeUtil::IsPet(itemType)     ? &petEnchantRarityDatas
                       : ItemTypeUtil::IsElStone(itemType) ? &elStoneEnchantRarityDatas
                                                           : nullptr;
    // Other items need their row, because only exclusiveBonusType tells which of the two equipment
    // tables applies. Without a row the answer is null.
    if (!rows) {
        const ItemData* data = FindItemData(itemType);
        if (!data) return nullptr;
        rows = data->exclusiveBonusType != 0 ? &exclusiveEquipEnchantRarityDatas : &equipEnchantRarityDatas;
    }
    return FindRow(*rows, &ItemEnchantRarityData::rarity, rarity);
}
// Gives 0 both for a missing row and for a row whose maximum is 0.
int32_t ItemBalanceData::FindEnchantMaxLevel(int32_t rarity, int32_t itemType) const {
    const ItemEnchantRarityData* row = FindEnchantRarityData(rarity, itemType);
    return row ? row->enchantMaxLevel : 0;
}

// ---- prices, bags and stacks ----

const ItemSellPriceData* ItemBalanceData::FindItemSellPriceData(ItemKindType kindType) const {
    return FindRow(itemSellPriceDatas, &ItemSellPriceData::kindType, kindType);
}
// The price hangs on kind and rarity alone, so two items of the same kind and rarity sell for the
// same amount.
int32_t ItemBalanceData::FindItemSellPrice(ItemKindType kindType, int32_t rarity) const {
    const ItemSellPriceData* row = FindItemSellPriceData(kindType);
    return row ? row->sellPriceDatas.ValueAt(rarity) : 0;
}
int32_t ItemBalanceData::FindSellPrice(int32_t itemType, int32_t rarity) const {
    const ItemData* data = FindItemData(itemType);
    return data ? FindItemSellPrice(ItemKindType(data->kindType), rarity) : 0;
}

// Goes from the type to its kind and from there to the bag; an unknown item gives 0 without asking
// the bag table.
int32_t ItemBalanceData::GetBagIdByItemType(int32_t itemType) const {
    const ItemData* data = FindItemData(itemType);
    return data ? GetBagIdByItemKindType(ItemKindType(data->kindType)) : 0;
}
int32_t ItemBalanceData::GetBagIdByItemKindType(ItemKindType kindType) const { return PairValue(kindTypeToBagId, int32_t(kindType)); }
int32_t ItemBalanceData::GetMaxBagExtendCnt(int32_t bagId) const { return PairValue(maxBagExtendCounts, bagId); }

// The size is the base plus one step for each extension: base 100, step 10 and 3 extensions give
// 130.
int32_t ItemBalanceData::CalcBagSize(int32_t bagId, int32_t extendCnt) const {
    const int32_t base = PairValue(baseBagSizes, bagId);
    // -1 is handed back as it is. Going on would add the extensions to it and turn it into a size
    // that looks real, such as 29 for 3 extensions of 10.
    if (base == -1) return -1;
    // A bag without an increment keeps step 0 and so stays at its base size. The 64-bit type lets
    // the product below exceed 32 bits before Saturated brings it back.
    int64_t step = 0;
    for (const Ptr<Tuple2>& pair : bagSizeIncAmounts)
        if (pair && pair->x == bagId) step = pair->y;  // the last one counts
    return Saturated(base + extendCnt * step);
}

// The bags that exist are those with a base size, in the order of that table.
List<int32_t> ItemBalanceData::GetBagIds() const {
    List<int32_t> ids = Empty;
    for (const Ptr<Tuple2>& pair : baseBagSizes)
        if (pair) ids.push_back(pair->x);
    return ids;
}
const List<Ptr<GameResourceData>>* ItemBalanceData::GetBagExtendCost(int32_t extendCnt) const { return bagExtendCosts.At(extendCnt); }

// Three outcomes: 0 for an unknown item, the kind's own limit if it has one, and otherwise the
// default limit.
int32_t ItemBalanceData::GetMaxStackableCnt(int32_t itemType) const {
    const ItemData* data = FindItemData(itemType);
    return data ? PairValue(maxStackableCnts, data->kindType, defaultMaxStackableCnt) : 0;
}

// ---- shops ----

const ShopData* ItemBalanceData::FindShopData(int32_t shopType) const { return FindRow(shopDatas, &ShopData::shopType, shopType); }

List<const SpecialShopExtendProductData*> ItemBalanceData::FindSpecialShopExtendProductDatas(int32_t shopType) const {
    List<const SpecialShopExtendProductData*> found = Empty;
    for (const auto& row : specialShopExtendProductDatas)
        if (row && row->extendedShopType == shopType) found.push_back(row.get());
    return found;
}

// Returns the product together with its group, as the product alone doesn't tell which group it
// was found in. Both are empty if the shop or the costume is missing.
ItemBalanceData::CostumeProduct ItemBalanceData::FindCostumeShopProductData(int32_t raceType, int32_t costumeType) const {
    constexpr int32_t costumeShop = 20;
    const ShopData* shop = FindShopData(costumeShop);
    if (!shop) return {};
    // Race and costume are joined into one value, the form in which products store them, so one
    // comparison covers both.
    const int32_t wanted = RaceTypeUtil::BuildRaceAndCostumeType(raceType, costumeType);
    // The first match in group, table and product order wins.
    for (const auto& group : shop->groups) {
        for (const auto& table : group->productCandidateTables) {
            // The type is checked as well, so a product of another type with an equal
            // raceAndCostume doesn't count.
            for (const auto& product : table->products)
                if (product && product->type == int32_t(GameResourceType::Costume) && product->raceAndCostume == wanted)
                    return {group.get(), product.get()};
        }
    }
    return {};
}

List<const CashShopProductData*> ItemBalanceData::FindAllCashShopProductDataByType(CashShopProductType type) const {
    List<const CashShopProductData*> found = Empty;
    for (const auto& row : cashShopProductDatas)
        if (row && row->type == type) found.push_back(row.get());
    return found;
}
const CashShopProductData* ItemBalanceData::FindCashShopProductData(std::string_view productId) const {
    return FindRow(cashShopProductDatas, &CashShopProductData::productId, productId);
}

const CouponData* ItemBalanceData::FindCouponData(std::string_view type) const { return FindRow(couponDatas, &CouponData::type, type); }
// Builds a new mail on each call and fills in title, message and rewards; the other fields stay as
// MailSchema creates them. An unknown coupon gives null.
Ptr<MailSchema> ItemBalanceData::MakeCouponRewardsMail(std::string_view type) const {
    const CouponData* coupon = FindCouponData(type);
    if (!coupon) return nullptr;
    const auto mail = std::make_shared<MailSchema>();
    mail->title = coupon->title;
    mail->msg = coupon->msg;
    mail->rewardGens = coupon->rewardGenDatas;
    return mail;
}

// ---- other rows ----

const ItemExchangeData* ItemBalanceData::FindExchangeData(int32_t id) const {
    return FindRow(itemExchangeDatas, &ItemExchangeData::exchangeId, id);
}
// An item matches as the fixed target of a recipe or as one of its selectable results. If several
// rows match, the first one counts, so the order of the table matters.
const ItemCraftData* ItemBalanceData::FindCraftData(int32_t itemType) const {
    for (const auto& row : itemCraftDatas)
        if (row && (row->targetItemType == itemType || row->selectableItemTypes.Contains(itemType))) return row.get();
    return nullptr;
}
// Null means that the kind has no row, while a row may also hold an empty list.
const List<int32_t>* ItemBalanceData::FindUsableMatTypes(ItemKindType itemKindType) const {
    const ItemEnchantMatUsableData* row = FindRow(itemEnchantMatUsableDatas, &ItemEnchantMatUsableData::itemKindType, itemKindType);
    return row ? &row->usableKindTypes : nullptr;
}
const ItemMixData* ItemBalanceData::FindItemMixData(ItemKindType kindType) const {
    return FindRow(itemMixDatas, &ItemMixData::kindType, kindType);
}
const ItemElStoneBonusData* ItemBalanceData::FindItemElStoneBonusData(int32_t itemType) const {
    return FindRow(itemElStoneBonusDatas, &ItemElStoneBonusData::itemType, itemType);
}

int32_t ItemBalanceData::GetRuneCostByRarity(int32_t rarity) const {
    // INT32_MAX asks for the row nearest to the far end, which serves as the fallback price. With
    // pairs (1, 100) and (2, 200), rarity 5 costs 200; with no pairs the cost is 0.
    const Tuple2* last = RowNear(runeCostByRarity, INT32_MAX);
    return PairValue(runeCostByRarity, rarity, last ? last->y : 0);
}
Tuple2 ItemBalanceData::GetRuneSkillLevelRangeByRarity(int32_t rarity) const {
    // Rarities count from 1 and rows from 0, so rarity 3 reads row 2. Widening before the
    // subtraction keeps the smallest int32_t from overflowing.
    const Tuple2* range = RowNear(runeSkillLevelRangeByRarity, int64_t(rarity) - 1);
    return range ? *range : Tuple2();
}
Tuple2 ItemBalanceData::GetTalismanSkillLevelRangeByRarity(int32_t rarity) const {
    // Same shift by one as for runes, on the talismans' own table.
    const Tuple2* range = RowNear(talismanSkillLevelRangeByRarity, int64_t(rarity) - 1);
    return range ? *range : Tuple2();
}

// The item's own rarity range is checked before the index. For an item of rarity 2 to 5, rarity 6
// gives null even if an upgrade row for it exists.
const ItemUpgradeData* ItemBalanceData::FindItemUpgradeData(int32_t matItemType, int32_t matItemRarity) const {
    const ItemData* data = FindItemData(matItemType);
    if (!data || matItemRarity < data->minRarity || matItemRarity > data->maxRarity) return nullptr;
    return Index().upgrades.ValueOf(UpgradeKey(matItemType, matItemRarity));
}

// ---- questions that need the registered data ----

bool ItemTypeUtil::IsCollectable(int32_t itemType) {
    // Without registered item data the answer is false.
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    return items && items->IsCompoundCollectionItem(itemType);
}
bool ItemTypeUtil::IsSetItem(int32_t itemType) {
    const ItemData* data = RowOf::Item(itemType);
    return data && !data->setBonusTypes.empty();
}
bool ItemTypeUtil::IsHeroBonusItem(int32_t itemType) {
    const ItemData* data = RowOf::Item(itemType);
    return data && !data->heroBonusTypes.empty();
}
// The race comes from the item's row and not from its number: 12005 gives that row's
// exclusiveRaceType. Other items, and missing data, give 0.
int32_t ItemTypeUtil::ExcWeaponTypeToRaceType(int32_t itemType) {
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    const ItemData* data = items && IsExcWeapon(itemType) ? items->FindItemData(itemType) : nullptr;
    return data ? data->exclusiveRaceType : 0;
}

}  // namespace game

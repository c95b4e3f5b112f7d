/*
 * Writes an item as comma-separated values and puts these, with its id and rank, into labelled
 * extras.
 */
#include "account/social/ShownItem.h"

#include "account/item/ItemSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "engine/text/Format.h"

namespace game {

String ShownItem::ParamsOf(const ItemSchema& item) {
    return Format("{0},{1},{2},{3},{4}", item.type, item.setBonus, item.grade, item.level, item.rarity);
}
List<String> ShownItem::ExtrasOf(const ItemSchema& item) {
    // The rank isn't read from the item but looked up from its average potential rate.
    const int32_t rank = ItemRows().CalcItemBuffOpPotentialRank(ItemSchemaUtil::GetItemPotentialAvgRate(item));
    return {"equip", Format("equip-id={0}", item._id), "item-params=" + ParamsOf(item), Format("item-rank={0}", rank)};
}

}  // namespace game

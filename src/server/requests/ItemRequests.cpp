/*
 * Lists the fields of the item requests, from equipping and enchanting to crafting and bag size.
 * Nested records get a RECORD_IN ahead of the REQUEST whose lists carry them. GetEquipCollection
 * has an empty first list because its RequestData is NoData.
 */
#include "server/requests/ItemRequests.h"

#include "data/GameResourceApplyParam.h"
#include "data/RewardRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// EquipItem and UnequipItem each own a RequestUnit and ResponseUnit; equal names and fields don't
// make them one type. The first units holds RequestUnits, the second ResponseUnits that wrap one
// in reqUnit.
RECORD_IN(EquipItem, RequestUnit, itemId, slot)
RECORD_IN(EquipItem, ResponseUnit, reqUnit)
REQUEST(EquipItem, (actorId, presetIdx, units), (units))
RECORD_IN(UnequipItem, RequestUnit, itemId, slot)
RECORD_IN(UnequipItem, ResponseUnit, reqUnit)
REQUEST(UnequipItem, (actorId, presetIdx, units), (units))
REQUEST(LockItem, (itemId, locked), ())
RECORD_IN(EnchantItem, MaterialData, _id, count)
REQUEST(EnchantItem, (itemId, materialDatas), (randSeed))
REQUEST(UpgradeItem, (matItemId), ())
REQUEST(LevelUpItemAwakeningLevel, (itemId, matId), (success))
REQUEST(EnchantItemPotential, (itemId, matId, targetIdx), (enchantedOp))
REQUEST(ChargeItemPotenEncDur, (itemId), ())
REQUEST(TryItemOpChangeNormal, (itemId), (changedOps))
REQUEST(TryItemOpChangeSpecial, (itemId, targetIdx, useMileage), (changedOps))
REQUEST(ConfirmItemOp, (itemId, changeToNewOp), ())
REQUEST(ChargeItemOpDur, (itemId), ())
REQUEST(CraftItem, (itemType, selectedHeroBonusType, selectedRaceType, customItemCostId, craftCount), (rewards, applyParam))
REQUEST(MixItem, (itemIds), (rewards, applyParam))
REQUEST(DisassembleItems, (itemIds), (rewards, applyParam))
REQUEST(GetEquipCollection, (), (items))
REQUEST(FindItemById, (itemId), (item))
REQUEST(ExtendBagSize, (bagId), ())

}  // namespace game::GameRequest

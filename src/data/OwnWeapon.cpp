/*
 * Finds the weapon row that belongs to a race and compares shapes with it.
 */
#include "data/OwnWeapon.h"

#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"

namespace game {

// The row is taken at rarity R4 whatever the rarity of the weapon that HasShapeOf compares.
const ItemData* OwnWeapon::Of(int32_t race) { return RowOf::Item(ItemTypeUtil::ToExcWeaponType(race, ItemRarityType::R4)); }
bool OwnWeapon::HasShapeOf(const ItemData& weapon, int32_t race) {
    const ItemData* own = Of(race);
    return !own || own->shapeType == weapon.shapeType;
}

}  // namespace game

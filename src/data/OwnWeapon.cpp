#include "data/OwnWeapon.h"

#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"

namespace game {

bool OwnWeapon::HasShapeOf(const ItemData& weapon, int32_t race) {
    const ItemData* own = RowOf::Item(ItemTypeUtil::ToExcWeaponType(race, ItemRarityType::R4));
    return !own || own->shapeType == weapon.shapeType;
}

}  // namespace game

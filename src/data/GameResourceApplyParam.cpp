/*
 * Lists the fields of GameResourceApplyParam, in the header's order.
 */
#include "data/GameResourceApplyParam.h"

#include "engine/record/Record.h"

namespace game {

RECORD(GameResourceApplyParam, newEnergy, newLastEnergyTime, usedEnergy, addedActorIds, addedItemIds)

}  // namespace game

/*
 * Gives AdventureSyncContext its Type, which lists its five members by name.
 */
#include "data/AdventureSyncContext.h"

#include "data/AdventureRecords.h"
#include "engine/record/Record.h"

namespace game {

RECORD(AdventureSyncContext, play, remEntityIds, addEntities, remQuestGroupIds, addQuestGroups)

}  // namespace game

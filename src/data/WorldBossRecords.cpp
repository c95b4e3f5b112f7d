/*
 * Lists the members that make up the world boss records.
 */
#include "data/WorldBossRecords.h"

#include "engine/record/Record.h"

namespace game {

RECORD(WorldBossRoundSchema, round, score)
RECORD(WorldBossSchema, _id, season, rounds)

}  // namespace game

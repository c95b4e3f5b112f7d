/*
 * Lists, struct by struct, the members that make up each tournament record; a member added to a
 * struct must be named here too to be part of it.
 */
#include "data/TournamentRecords.h"

#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Record.h"

namespace game {

RECORD(TournamentSchema, _id, openTime, state)
RECORD(TournamentGroupSchema, _id, tourId, teamIds, round, order, maxSimOrder)
RECORD(TournamentMatchSchema, _id, tourId, groupId, round, order, teamIdA, teamIdB, squadIdxA, squadIdxB, battleSeed, winTeamId, teamIsAIA,
       teamIsAIB, teamNameA, teamNameB, teamLevelA, teamLevelB)
RECORD(TournamentEntrySchema, teamId, tourId, actors, items, squads, selectedSquadIdx, battlePower)

}  // namespace game

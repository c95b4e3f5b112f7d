/*
 * Holds a tournament as plain records that refer to each other by string id: groups, matches and
 * entries carry the tournament's id, and a match also that of its group.
 */
#pragma once

#include "core/RecordBasics.h"

namespace game {

// Declarations are enough here, as the entry holds these only through Ptr.
struct ActorSchema;
struct ItemSchema;
struct SquadSchema;

// Numbered from 0 in this order and kept as a bare number in the tournament's state, so a value
// inserted in between shifts the meaning of those after it.
enum class TournamentState : int32_t { Open, Ready, Simulate, Done, Close };

struct TournamentSchema {
    String _id;
    int64_t openTime = 0;
    int32_t state = 0;  // TournamentState
    static const RecordType Type;
};

struct TournamentGroupSchema {
    String _id;
    String tourId;
    List<String> teamIds;
    int32_t round = 0;
    int32_t order = 0;
    int32_t maxSimOrder = 0;
    static const RecordType Type;
};

struct TournamentMatchSchema {
    String _id;
    String tourId;
    String groupId;
    int32_t round = 0;
    int32_t order = 0;
    String teamIdA;
    String teamIdB;
    int32_t squadIdxA = 0;
    int32_t squadIdxB = 0;
    int32_t battleSeed = 0;
    String winTeamId;
    bool teamIsAIA = false;
    bool teamIsAIB = false;
    String teamNameA;
    String teamNameB;
    int32_t teamLevelA = 0;
    int32_t teamLevelB = 0;
    static const RecordType Type;
};

struct TournamentEntrySchema {
    String teamId;
    String tourId;
    List<Ptr<ActorSchema>> actors;
    List<Ptr<ItemSchema>> items;
    List<Ptr<SquadSchema>> squads;
    int32_t selectedSquadIdx = 0;
    int32_t battlePower = 0;
    static const RecordType Type;
};

}  // namespace game

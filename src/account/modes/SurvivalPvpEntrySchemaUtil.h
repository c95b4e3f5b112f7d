#pragma once

#include "data/PvpRecords.h"

namespace game {

struct ActorSchema;
struct TeamSchema;

class SurvivalPvpEntrySchemaUtil {
public:
    /// Runs left until the next rewards; may be negative. Without an entry, all of them.
    static int32_t GetRemainedBattleCnt(const SurvivalPvpEntrySchema* entry, int64_t curServerTick);
    static bool IsActivelyAssignedTier(const SurvivalPvpEntrySchema& entry, int64_t curServerTick);

    struct Fighter {
        Ptr<ActorSchema> actor;
        bool isAlive;
    };
    /// With whom an unfinished run goes on.
    static List<Fighter> GetContinueBattleSquad(const TeamSchema& team, const List<Ptr<SurvivalPvpActorStateSchema>>& actorStates);
};

}  // namespace game

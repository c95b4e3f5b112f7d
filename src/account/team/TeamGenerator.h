#pragma once

#include "data/TeamRecords.h"

namespace game {

class MersenneTwister;

/// Makes whole teams of opponents without a player or a server. All luck comes from the caller's generator, in a fixed order: whoever
/// begins with the same seed gets the same heroes.
class TeamGenerator {
public:
    struct GenerateParam {
        int32_t degree = 0;  // how strong they are, a row of TeamGeneratorBalanceData
        int32_t battlePower = 0;
        int32_t actorNum = 0;
        int32_t raceContentsFilter = 0;  // RaceContentsFilter
    };
    /// Heroes of different races; fewer than asked for when there are no more.
    static Ptr<TeamSchema> Generate(const GenerateParam& param, MersenneTwister& random);
    static void SetupActorWithDegreeData(ActorSchema& actor, int32_t degree, MersenneTwister& random);
};

}  // namespace game

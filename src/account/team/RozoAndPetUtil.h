#pragma once

#include "engine/object/Holders.h"

namespace game {

struct ActorSchema;

/// The companion, as the account has dressed it, and the pet that walks with the player.
struct RozoAndPetUtil {
    static constexpr int32_t RozoRaceType = 25027, CatRaceType = 25036;
    static int32_t RozoCostumeType();
    static Ptr<ActorSchema> CreateRozoActorSchema();
    static Ptr<ActorSchema> CreatePetActorSchema();
    static constexpr bool IsDefaultPet(int32_t raceType, int32_t costumeType) { return costumeType == 0 && raceType == CatRaceType; }
};

}  // namespace game

/*
 * Builds new actor records for the companion and the pet from the account's current choices,
 * setting race and costume only.
 */
#include "account/team/RozoAndPetUtil.h"

#include "account/team/Session.h"
#include "data/HeroRecords.h"
#include "data/RaceUtil.h"
#include "data/TeamRecords.h"

namespace game {

static Ptr<ActorSchema> Somebody(int32_t raceType, int32_t costumeType) {
    auto schema = std::make_shared<ActorSchema>();
    schema->race = raceType;
    schema->costume = costumeType;
    return schema;
}

int32_t RozoAndPetUtil::RozoCostumeType() { return Team().curRozoCos; }
Ptr<ActorSchema> RozoAndPetUtil::CreateRozoActorSchema() { return Somebody(RozoRaceType, RozoCostumeType()); }
Ptr<ActorSchema> RozoAndPetUtil::CreatePetActorSchema() {
    // One stored number holds both race and costume. A race of 0 falls back to the cat, with the
    // costume as it was split off.
    const auto [race, costume] = RaceTypeUtil::SplitRaceAndCostumeType(Team().curRozoPet);
    return Somebody(race == 0 ? CatRaceType : race, costume);
}

}  // namespace game

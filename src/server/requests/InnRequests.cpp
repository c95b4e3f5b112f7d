/*
 * Lists the request and response fields of the inn and companion requests.
 */
#include "server/requests/InnRequests.h"

#include "data/GameResourceApplyParam.h"
#include "data/RewardRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// Requests with an empty second list, such as DestroyInnRelation, have NoData as response and
// bring back no applyParam.
REQUEST(CreateInnRelation, (race), (applyParam))
REQUEST(DestroyInnRelation, (race), ())
REQUEST(InteractionWithInnActor, (race, interType), (closeness, rewards, applyParam))
REQUEST(ScoutInnActor, (race), (rewards, applyParam))
REQUEST(UseRozoSupport, (supportType), ())
REQUEST(ChangeRozoCostume, (costumeType), ())
REQUEST(ChangeRozoPet, (raceAndCostumeType), ())

}  // namespace game::GameRequest

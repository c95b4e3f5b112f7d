/*
 * Lists the hero skill requests' fields; all three answer with no data.
 */
#include "server/requests/SkillRequests.h"

#include "server/DefineRequest.h"

namespace game::GameRequest {

REQUEST(LevelUpActorSkill, (actorId, skillId, levelUpCount), ())
REQUEST(SelectActorAwkSkill, (actorId, sid, type), ())
REQUEST(UnselectActorAwkSkill, (actorId, sid), ())

}  // namespace game::GameRequest

#include "server/requests/SkillRequests.h"

#include "data/MessageRecords.h"
#include "data/RewardRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

REQUEST(LevelUpActorSkill, (actorId, skillId, levelUpCount), ())
REQUEST(SelectActorAwkSkill, (actorId, sid, type), ())
REQUEST(UnselectActorAwkSkill, (actorId, sid), ())
REQUEST(PickQuestsInSpecialQuestPack, (questPackType, clientPickTime), (gids, rewardIdxs, completeRewardIdx))
REQUEST(AcceptSpecialQuestPack, (questPackType, clientPickTime), (dateChanged))
REQUEST(CancelSpecialQuestPack, (questPackType, dropStoryPoints), ())
REQUEST(CompleteSpecialQuest, (questPackType, gid, questId), (hasRewards, rewards, gotchaRewardsList, applyParam))
REQUEST(CompleteSpecialQuestPack, (questPackType, dropStoryPoints), (rewards, gotchaRewardsList, applyParam))

}  // namespace game::GameRequest

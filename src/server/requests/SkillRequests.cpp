#include "server/requests/SkillRequests.h"

#include "data/MessageRecords.h"
#include "data/RewardRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

REQUEST(LevelUpActorSkill, (actorId, skillId, levelUpCount), ())
REQUEST(SelectActorAwkSkill, (actorId, sid, type), ())
REQUEST(UnselectActorAwkSkill, (actorId, sid), ())
REQUEST_RECORDS(PickQuestsInSpecialQuestPack, (questPackType, clientPickTime), (gids, rewardIdxs, completeRewardIdx))
void PickQuestsInSpecialQuestPack::Request(RequestData data, Callback callback) {
    const Ptr<ResponseData> drawn = drawHere ? drawHere(data) : nullptr;
    if (drawn) callback(GameResponseType::OK, drawn);
    else if (IsSignedIn()) SendRequest<PickQuestsInSpecialQuestPack>(std::move(data), std::move(callback));
}
REQUEST(AcceptSpecialQuestPack, (questPackType, clientPickTime), (dateChanged))
REQUEST(CancelSpecialQuestPack, (questPackType, dropStoryPoints), ())
REQUEST(CompleteSpecialQuest, (questPackType, gid, questId), (hasRewards, rewards, gotchaRewardsList, applyParam))
REQUEST(CompleteSpecialQuestPack, (questPackType, dropStoryPoints), (rewards, gotchaRewardsList, applyParam))

}  // namespace game::GameRequest

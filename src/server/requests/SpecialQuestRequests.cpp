/*
 * Lists the quest pack requests' fields and writes out one Request by hand, because picking quests
 * may be answered on the device.
 */
#include "server/requests/SpecialQuestRequests.h"

#include "data/GameResourceApplyParam.h"
#include "data/RewardRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// REQUEST_RECORDS stands here instead of REQUEST because Request is defined by hand below.
REQUEST_RECORDS(PickQuestsInSpecialQuestPack, (questPackType, clientPickTime), (gids, rewardIdxs, completeRewardIdx))
void PickQuestsInSpecialQuestPack::Request(RequestData data, Callback callback) {
    // An unset drawHere or a null result both mean that nothing was drawn here.
    const Ptr<ResponseData> drawn = drawHere ? drawHere(data) : nullptr;
    // A local draw runs the callback before Request returns, even when not signed in.
    if (drawn) callback(GameResponseType::OK, drawn);
    else if (IsSignedIn()) SendRequest<PickQuestsInSpecialQuestPack>(std::move(data), std::move(callback));
}
REQUEST(AcceptSpecialQuestPack, (questPackType, clientPickTime), (dateChanged))
REQUEST(CancelSpecialQuestPack, (questPackType, dropStoryPoints), ())
REQUEST(CompleteSpecialQuest, (questPackType, gid, questId), (hasRewards, rewards, gotchaRewardsList, applyParam))
REQUEST(CompleteSpecialQuestPack, (questPackType, dropStoryPoints), (rewards, gotchaRewardsList, applyParam))

}  // namespace game::GameRequest

/*
 * Lists the fields of the calls that collect event rewards and of the season pass point purchase.
 */
#include "server/requests/EventRewardRequests.h"

#include "data/GameResourceApplyParam.h"
#include "data/RewardRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// Only this reward call also sends a raceType; the others select the reward by type, or by type
// and idx.
REQUEST(ReceiveJumpingEventReward, (type, idx, raceType), (rewards, applyParam))
REQUEST(ReceiveSpecialDailyReward, (type), (rewards, gotchaRewardsList, chessActorGotchaRewardsList, applyParam))
REQUEST(ReceiveSpecialGrowReward, (type, idx), (rewards, gotchaRewardsList, applyParam, newGrowRewarded))
REQUEST(BuySeasonPassPt, (type, pt), ())
REQUEST(GetSeasonPassReward, (type, idx), (rewards, applyParam))

}  // namespace game::GameRequest

/*
 * Lists the fields of the gacha draws, the ticket use, the stored picks and the free draw reset.
 */
#include "server/requests/GotchaRequests.h"

#include "data/GameResourceApplyParam.h"
#include "data/GotchaRecords.h"
#include "data/RewardRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// Gotcha and UseGotchaTicket answer bonus fields beside rewards; EventGotcha answers none, but
// takes a cnt that Gotcha lacks.
REQUEST(Gotcha, (gotchaId), (bonusCnt, rewards, bonusRewards, applyParam))
REQUEST(EventGotcha, (gotchaId, cnt), (rewards, applyParam))
REQUEST(UseGotchaTicket, (itemType, cnt, packIdx, groupIdx, unitIdx, selectedRace), (bonusCnt, rewards, bonusRewards, applyParam))
REQUEST(SetGotchaItemPickUnit, (gotchaId, units), ())
REQUEST(ResetFreeGotchasByTime, (), ())

}  // namespace game::GameRequest

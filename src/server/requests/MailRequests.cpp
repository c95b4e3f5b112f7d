/*
 * Lists the fields of the team and guild mail requests.
 */
#include "server/requests/MailRequests.h"

#include "data/GameResourceApplyParam.h"
#include "data/RewardRecords.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// The guild variants also take a guildId, and their responses lack cashShopProducts and
// chessActorGotchaRewardsList, so the pairs aren't interchangeable.
REQUEST(GetMails, (lastGetMailsTime), (newMails, cashShopProducts))
REQUEST(GetGuildMails, (guildId, lastGetGuildMailsTime), (newMails))
REQUEST(ConfirmMail, (mailId), (rewards, gotchaRewardsList, chessActorGotchaRewardsList, applyParam))
REQUEST(ConfirmGuildMail, (guildId, mailId), (rewards, gotchaRewardsList, applyParam))

}  // namespace game::GameRequest

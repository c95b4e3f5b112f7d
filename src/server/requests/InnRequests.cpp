#include "server/requests/InnRequests.h"

#include "data/MessageRecords.h"
#include "data/RewardRecords.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

REQUEST(CreateInnRelation, (race), (applyParam))
REQUEST(DestroyInnRelation, (race), ())
REQUEST(InteractionWithInnActor, (race, interType), (closeness, rewards, applyParam))
REQUEST(ScoutInnActor, (race), (rewards, applyParam))
REQUEST(UseRozoSupport, (supportType), ())
REQUEST(ChangeRozoCostume, (costumeType), ())
REQUEST(ChangeRozoPet, (raceAndCostumeType), ())
REQUEST(GetMails, (lastGetMailsTime), (newMails, cashShopProducts))
REQUEST(GetGuildMails, (guildId, lastGetGuildMailsTime), (newMails))
REQUEST(ConfirmMail, (mailId), (rewards, gotchaRewardsList, chessActorGotchaRewardsList, applyParam))
REQUEST(ConfirmGuildMail, (guildId, mailId), (rewards, gotchaRewardsList, applyParam))

}  // namespace game::GameRequest

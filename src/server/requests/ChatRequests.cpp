/*
 * Lists the record fields of the requests for reporting a chat message and paying for a shout.
 */
#include "server/requests/ChatRequests.h"

#include "data/GameResourceApplyParam.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

REQUEST(ChatReport, (targetTeamId, msgTimestamp, msg, comment), ())
REQUEST(GetChatPaidShoutToken, (tick), (token))
REQUEST(UseChatPaidShoutToken, (tick, token), (applyParam))

}  // namespace game::GameRequest

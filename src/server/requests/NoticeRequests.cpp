/*
 * Lists the notice requests' fields: one fetches the new notices, the other a single notice's
 * texts by _id.
 */
#include "server/requests/NoticeRequests.h"

#include "data/CommonRecords.h"
#include "data/TeamRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

REQUEST(GetGameNotices, (lastGetGameNoticesTime), (newGameNotices))
REQUEST(GetGameNoticeMsg, (_id), (title, msg, locals))

}  // namespace game::GameRequest

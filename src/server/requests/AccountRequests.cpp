/*
 * Defines the account's requests: which members travel each way, and for some a Request of its
 * own. Those pass SendRequest a function that adjusts the descriptor, such as its times, path or
 * option, where the usual values don't fit.
 */
#include "server/requests/AccountRequests.h"

#include "data/AchievementRecords.h"
#include "data/CommonRecords.h"
#include "data/EventRecords.h"
#include "data/GameResourceApplyParam.h"
#include "data/LiveEventRecords.h"
#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/LetterCase.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// The first entry with the same code wins, whatever the case of its letters: "EN" finds "en". Null
// entries are skipped. With no match, or an empty list, the general message is given.
String CheckMaintenance::GetMsg(const ResponseData& answer, std::string_view code) {
    for (const auto& local : answer.locals)
        if (local && SameIgnoringCase(local->code, code)) return local->msg;
    return answer.message;
}
REQUEST_ANY_TIME(CheckMaintenance, (udid), (startTime, endTime, message, locals))
REQUEST_RECORDS(SetupUser, (udid, languageCode), ())
void SetupUser::Request(RequestData data, Callback callback) {
    // Gives more time than the descriptor's defaults: 30 seconds in place of 20 while it is sent
    // again by itself, and 60 in place of 30 for connecting and for the answer.
    SendRequest<SetupUser>(std::move(data), std::move(callback), [](GameRequestDesc& request) {
        request.autoRetryTimeout = 30;
        request.connectTimeout = request.timeout = 60;
    });
}
RECORD_IN(GetBalanceData, RequestData, force)
void GetBalanceData::Request(RequestData data, Callback callback) {
    // Not connected, it returns before a descriptor is made, and the callback never hears.
    if (!GameClient::Instance().IsConnected()) return;
    SendRequest<GetBalanceData>(std::move(data), std::move(callback), [](GameRequestDesc& request) {
        // The request goes to this path and not to the one named after the class, while its
        // records stay those of GetBalanceData.
        request.path = "GetBalanceDataCompiled";
        // Twenty minutes in place of 30 seconds; connectTimeout and autoRetryTimeout keep their
        // defaults.
        request.timeout = 1200;
    });
}
REQUEST(EnterMainViews, (lastGetMailsTime, lastGetGameNoticesTime, checkFriendCommonReward, checkGuildWarOccupyReward, pushRegId),
        (newMails, newGameNotices, friendNum, inviterNum, cashShopProducts, promos, newSpDailyRewards, newSpGrowRewards, newSeasonPasses,
         newJumpingEvents, newDailyAchievementEvents, newShopEvents, guildMemberWeeklyAchievementScore, events, medals,
         canGetFriendCommonReward, canGetGuildWarOccupyReward))
REQUEST(UseCoupon, (code), ())
REQUEST(ReceiveDailyReward, (), (rewards, gotchaRewardsList, applyParam))
REQUEST(GetCashShopAccumEventReward, (accumPoint), (rewards, gotchaRewardsList, applyParam))
REQUEST_ANY_TIME(RecordCdnLog,
                 (freeSpace, memTotal, memAlloc, memMono, statusCode, config, jobName, bundleName, exception, server, version, progress),
                 ())
RECORD_IN(GetBlockInfo, RequestData, type)
RECORD_IN(GetBlockInfo, ResponseData, blockName, blockStartTime, blockEndTime, blockReason)
void GetBlockInfo::Request(RequestData data, Callback callback) {
    // `data` is passed as a copy, so the capture in the same call can read its type in whichever
    // order the arguments are evaluated.
    SendRequest<GetBlockInfo>(data, std::move(callback), [type = data.type](GameRequestDesc& request) {
        // Assigned, not added with |: for a UserBlock, RouteToEntryServer replaces whatever
        // options the request had. Other types keep theirs.
        if (type == int32_t(BlockType::UserBlock)) request.option = GameRequestOption::RouteToEntryServer;
    });
}

}  // namespace game::GameRequest

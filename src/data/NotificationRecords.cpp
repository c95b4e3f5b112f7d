/*
 * Registers the notification records and their enum names, gives a new balance record an
 * enable-time plan of its own, and finds a notification row by its type number.
 */
#include "data/NotificationRecords.h"

#include "data/PlanRecords.h"
#include "data/Rows.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(PushNotificationType, FullEnergy, DailyLoginRewardForenoon, DailyLoginRewardAfternoon, CompleteAlchemy, CompleteExpedition,
            FullChessFreeCoinChargeAmount)

NotificationBalanceData::NotificationBalanceData() : pushEnableTime(std::make_shared<PlanSchema>()) {}
// RECORD_OF also names the base type, whose members NeededParts::Complete then visits too.
RECORD_OF(NotificationBalanceData, BalanceData, pushNotificationDatas, pushEnableTime, showPromoPopupDelay, contentsNoticeInterval)
RECORD(PushNotificationData, HOLDS(type, PushNotificationType), stringResourceKey, repeatPlan)

const PushNotificationData* NotificationBalanceData::FindPushData(int32_t type) const {
    return FindRow(pushNotificationDatas, &PushNotificationData::type, type);
}

}  // namespace game

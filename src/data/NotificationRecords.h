/*
 * Holds push notification rows, each with a type number, a text key and a repeat plan, inside one
 * balance record that looks them up by type.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"

namespace game {

struct PlanSchema;
struct PushNotificationData;

enum class PushNotificationType : int32_t {
    FullEnergy = 1,
    // The numbers jump from 1 to 4 and run on to 8. Rows store them as plain numbers, so existing
    // values must keep theirs when one is added.
    DailyLoginRewardForenoon = 4,
    DailyLoginRewardAfternoon,
    CompleteAlchemy,
    CompleteExpedition,
    FullChessFreeCoinChargeAmount
};
const EnumType* EnumNames(const PushNotificationType*);

struct NotificationBalanceData : BalanceData {
    List<Ptr<PushNotificationData>> pushNotificationDatas = Empty;
    Ptr<PlanSchema> pushEnableTime;
    int64_t showPromoPopupDelay = 0;
    int64_t contentsNoticeInterval = 0;

    NotificationBalanceData();
    static const RecordType Type;

    const PushNotificationData* FindPushData(int32_t type) const;
};

struct PushNotificationData {
    int32_t type = 0;
    String stringResourceKey;
    Ptr<PlanSchema> repeatPlan;

    static const RecordType Type;
};

}  // namespace game

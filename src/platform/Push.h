#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game::SDK {

/// Notices that the device shows while the game doesn't run, where its system has them and lets us.
class Push {
public:
    static void Init();
    static void ScheduleLocalPushNotification(int64_t sec, const String& title, const String& text, int32_t id);
    static void ScheduleLocalPushNotificationRepeating(int64_t firstTriggerSec, int64_t intervalSec, const String& title,
                                                       const String& text, int32_t id);
    static void CancelAllLocalPushNotifications();

    /// By which the game's server can reach this device; empty: it can't.
    static String GetRegistrationId();
    static bool IsPushAllowed();
    static bool PushNotificationEnabled();
    static void SetPushNotificationEnabled(bool enable);

    /// The system forbids or allows the game's notices outside of it. While they are forbidden, the player's own settings are off; when
    /// they are allowed again, those come back that were on before. True when that has just happened.
    static bool FollowPermission();
};

}  // namespace game::SDK

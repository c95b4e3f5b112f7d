#pragma once

#include "data/NotificationRecords.h"
#include "engine/object/Component.h"

namespace game {

struct PlanSchema;
struct TeamSchema;

/// Leaves notices on the device for what finishes while the player is away: scheduled when the game goes to the background or ends,
/// taken back when it returns. There is one as long as a team is signed in.
class PushNotificationManager : public Component {
    COMPONENT(PushNotificationManager, Component)
public:
    static void CreateManager();
    static void DestroyManager();
    static bool HasInstance();
    /// In place of all earlier ones. Nothing without a manager.
    static void ScheduleAllNotifications();

protected:
    void OnCreate() override;
    void OnQuit() override;

private:
    void ScheduleAllNotificationInternal();
    void CancelAllNotificationInternal();

    // How many milliseconds until it is done; below 0: nothing is on its way.
    static int64_t UntilFullEnergy(const TeamSchema& team, int64_t now);
    static int64_t UntilFullChessCoins(const TeamSchema& team, int64_t now);
    static int64_t UntilAlchemyIsDone(const TeamSchema& team, int64_t now);
    static int64_t UntilExpeditionsAreBack(const TeamSchema& team, int64_t now);

    static void PushRemainedTimeNotification(PushNotificationType type, int64_t delay);
    static void PushSpecifiedTime(const PushNotificationData& row, int64_t now);
    /// Who wants to sleep is told in the morning.
    static int64_t CompensateTime(int64_t delay, int64_t now, const PlanSchema* allowedHours);

    static inline PerWorld<Ref<PushNotificationManager>> _instance;
};

}  // namespace game

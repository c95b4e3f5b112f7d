/*
 * Turns the state of the signed-in team into local notifications on the device. A login step
 * creates the manager and a login reset destroys it; in between, application events drive it.
 * Every scheduling first cancels what stands, so several in a row don't double a notice. Delays
 * are worked out in milliseconds, a negative one meaning nothing to tell, and may be moved out of
 * the night; rows with a plan of their own keep its hours.
 */
#include "screens/startup/PushNotificationManager.h"

#include "account/adventure/MissionSchemaUtil.h"
#include "account/team/Session.h"
#include "core/GlobalSaveData.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/ForgeRecords.h"
#include "data/ItemRecords.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "platform/Push.h"
#include "screens/parts/startup/LoginSteps.h"
#include "text/Localizer.h"
#include "ui/UIClosePopup.h"

namespace game {

MEMBERS(PushNotificationManager)

namespace {

const PlayService begins(PlayService::PushNotifications,
                         [](const Ptr<TeamSchema>&, const LoginContext&) { PushNotificationManager::CreateManager(); });
const LoginReset ends(LoginReset::PushNotifications, [] { PushNotificationManager::DestroyManager(); });

// Times here are milliseconds while SDK::Push takes whole seconds, so delays are divided just
// before they are handed over.
constexpr int64_t Second = 1000;

}  // namespace

void PushNotificationManager::CreateManager() {
    if (HasInstance()) return;
    World& world = Application::Instance()->GetWorld();
    GameObject& object = world.Create("~PushNotificationManager");
    world.Keep(object);
    object.Add<PushNotificationManager>();
}
void PushNotificationManager::DestroyManager() {
    if (_instance) _instance->Object().Destroy();
    _instance = nullptr;
}
bool PushNotificationManager::HasInstance() { return bool(_instance); }
void PushNotificationManager::ScheduleAllNotifications() {
    if (_instance) _instance->ScheduleAllNotificationInternal();
}

void PushNotificationManager::OnCreate() {
    _instance = this;
    Application::Instance()->SystemEvent.Add(this, [this](const InputEvent& event) {
        // A mobile system may end a game in the background without a further call, so the notices
        // must stand by then; OnQuit() alone would not do.
        if (event.kind == InputEvent::Kind::Background) ScheduleAllNotificationInternal();
        if (event.kind != InputEvent::Kind::Foreground) return;
        CancelAllNotificationInternal();
        SDK::Push::FollowPermission();
    });
    CancelAllNotificationInternal();  // the last run's
    UIClosePopup::onQuit().Add(this, [this] { ScheduleAllNotificationInternal(); });
}
void PushNotificationManager::OnQuit() { ScheduleAllNotificationInternal(); }

void PushNotificationManager::CancelAllNotificationInternal() { SDK::Push::CancelAllLocalPushNotifications(); }

void PushNotificationManager::ScheduleAllNotificationInternal() {
    // Comes before the checks, so that a player who switched notifications off also loses those
    // already scheduled.
    CancelAllNotificationInternal();
    const NotificationBalanceData* data = BalanceManager::GetNotificationBalanceData();
    if (!data || !Session::HasInstance() || !GlobalSaveData::Instance().EnablePushNotification()) return;

    const TeamSchema& team = Team();
    const int64_t now = Now();
    const auto push = [&](PushNotificationType type, int64_t delay) {
        if (delay >= 0) PushRemainedTimeNotification(type, CompensateTime(delay, now, data->pushEnableTime.get()));
    };
    push(PushNotificationType::FullEnergy, UntilFullEnergy(team, now));
    push(PushNotificationType::FullChessFreeCoinChargeAmount, UntilFullChessCoins(team, now));
    push(PushNotificationType::CompleteAlchemy, UntilAlchemyIsDone(team, now));
    push(PushNotificationType::CompleteExpedition, UntilExpeditionsAreBack(team, now));
    for (const auto& row : data->pushNotificationDatas) PushSpecifiedTime(*row, now);
}

int64_t PushNotificationManager::UntilFullEnergy(const TeamSchema& team, int64_t now) {
    const TeamBalanceData* data = BalanceManager::GetTeamBalanceData();
    if (!data || team.IsFullEnergy(now)) return -1;
    // The point now charging needs just the rest of its time, the others a full one each. At 97 of
    // 100 with 60000 ms left and 300000 per point: 60000 + 2 * 300000 = 660000.
    const int64_t others = team.GetMaxEnergy() - team.GetCurEnergy(now) - 1;
    return team.GetRemainedEnergyTime(now) + others * data->rechargeEnergyTime;
}

int64_t PushNotificationManager::UntilFullChessCoins(const TeamSchema& team, int64_t now) {
    const ChessBalanceData* data = BalanceManager::GetChessBalanceData();
    // The amount per interval is a divisor below, so 0 has to leave here.
    if (!data || !team.chess || data->freeCoinChargeAmountPerInterval <= 0) return -1;
    const auto coins = data->CalcFreeCoinRewardAmount(now, team.chess->lastFreeCoinChargeTime, team.chess->chargedFreeCoin, 0);
    const int64_t missing = data->maxFreeCoinChargeAmount - coins.charged, each = data->freeCoinChargeAmountPerInterval;
    if (missing <= 0) return -1;
    // Rounded up to whole intervals: 25 missing at 10 each take (25 + 9) / 10 = 3. They count from
    // the last charge, not from now, so the time already waited is taken off.
    return coins.lastChargeTime + (missing + each - 1) / each * data->freeCoinChargeInterval - now;
}

int64_t PushNotificationManager::UntilAlchemyIsDone(const TeamSchema& team, int64_t now) {
    int64_t end = 0;
    for (const auto& slot : team.alchemies) {
        if (!slot || slot->tryCnt <= 0) continue;
        const AlchemyData* recipe = ItemRows().FindAlchemyData(GameResourceType(slot->gameResourceType), slot->itemType);
        // The tries of a slot run one after another, and the slot that ends last decides: of 5000
        // and 8000 it is 8000. Without a running slot `end` stays 0, and 0 - now is negative,
        // which push() drops.
        if (recipe) end = std::max(end, slot->lastCraftStartTime + int64_t(recipe->craftTime) * slot->tryCnt);
    }
    return end - now;
}

int64_t PushNotificationManager::UntilExpeditionsAreBack(const TeamSchema& team, int64_t now) {
    const ExpeditionData* data = StageRows().expeditionData.get();
    int64_t end = 0;
    for (const auto& expedition : team.expeditions) {
        const bool isOut = expedition && (expedition->startTime || expedition->endTime) && expedition->endTime >= now;
        const ExpeditionTimeData* kind =
            isOut && data ? data->FindExpeditionData(int32_t(ExpeditionSchemaUtil::GetExpeditionType(expedition->uid))) : nullptr;
        // `endTime` only tells whether the expedition is still out; the moment comes from start,
        // length and repeats: 3 rounds of 2000 from 1000 end at 7000.
        if (kind) end = std::max(end, expedition->startTime + int64_t(kind->time) * expedition->repeatCnt);
    }
    return end - now;
}

int64_t PushNotificationManager::CompensateTime(int64_t delay, int64_t now, const PlanSchema* allowedHours) {
    if (GlobalSaveData::Instance().UseNightTimePush() || !allowedHours) return delay;
    // The hours are the player's, while plans read the servers' clock: this is when that shows what his will.
    const int64_t due = TimeUtil::ConvertServerDateTimeToTick(TimeUtil::ConvertTickToDateTimeLocal(now + delay));
    const PlanTimeRangeSchema last = PlanSchemaUtil::GetLastTimeRangeOfPlan(allowedHours, due);
    if (last.start <= due && due < last.end) return delay;
    // Both times are on the shifted clock, so the shift cancels out and the difference fits the
    // real delay. Due at 23:00 with hours from 08:00 to 21:00: 9 hours more. The end is exclusive,
    // so 21:00 sharp waits as well.
    return delay + PlanSchemaUtil::GetNextTimeRangeOfPlan(allowedHours, due).start - due;
}

void PushNotificationManager::PushRemainedTimeNotification(PushNotificationType type, int64_t delay) {
    // The text key contains the enumerator's name, FullEnergy giving "Push_FullEnergy", so
    // renaming one loses its text. Seconds round down: 1999 ms become 1.
    SDK::Push::ScheduleLocalPushNotification(delay / Second, Localizer::LT("Push_Title"),
                                             Localizer::LT(Format("Push_{0}", EnumTypeOf<PushNotificationType>()->NameOf(int32_t(type)))),
                                             int32_t(type));
}

/// Such a row comes back by itself: its ranges are spread evenly over the day or the week.
void PushNotificationManager::PushSpecifiedTime(const PushNotificationData& row, int64_t now) {
    const PlanSchema* plan = row.repeatPlan.get();
    // Without ranges there is no first time, and their number is a divisor below.
    if (!plan || plan->timeRanges.empty()) return;
    const int64_t first = PlanSchemaUtil::GetNextTimeRangeOfPlan(plan, now).start - now;
    // Whatever isn't Daily counts as a week. Two ranges in a daily plan leave 86400 / 2 = 43200
    // seconds between notices.
    const int64_t period = PlanSchemaUtil::OneDay * (PlanRepeatType(plan->repeatType) == PlanRepeatType::Daily ? 1 : 7);
    SDK::Push::ScheduleLocalPushNotificationRepeating(first / Second, period / int64_t(plan->timeRanges.size()) / Second,
                                                      Localizer::LT("Push_Title"), Localizer::LT(row.stringResourceKey), row.type);
}

}  // namespace game

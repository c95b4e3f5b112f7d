/*
 * Passes the game's notices to the platform plugin and keeps the player's settings in step with
 * the system's permission. Init must come first: until it has found that the platform has notices,
 * scheduling does nothing, questions get an empty or false answer, and FollowPermission takes
 * notices as forbidden. FollowPermission keeps the earlier settings in the key-value store for as
 * long as that lasts.
 */
#include "platform/Push.h"

#include <cstdlib>

#include "core/GlobalSaveData.h"
#include "core/KeyValueStore.h"
#include "engine/base/PerWorld.h"
#include "platform/PlatformPlugin.h"

namespace game::SDK {
namespace {

PerWorld<bool> inited;

// While the system forbids notices: which of the player's settings were on before.
constexpr const char* ForbiddenMark = "__FORCE_TURN_ON_PUSH__";
// Bits, so that both settings fit in one stored number: 3 is both, 1 is notices without the night
// ones.
enum : int { HadNotices = 1, HadNightNotices = 2 };

PlatformPlugin& Device() { return PlatformPlugin::Instance(); }

}  // namespace

void Push::Init() {
    // Where the platform has no notices `inited` stays false, so a later Init looks again.
    if (*inited || !Device().CanNotify()) return;
    *inited = true;
    // From here on a change announced through this hook also reaches the device.
    GlobalSaveData::onPushNotificationEnabled = [](bool enabled) { SetPushNotificationEnabled(enabled); };
}

void Push::ScheduleLocalPushNotification(int64_t sec, const String& title, const String& text, int32_t id) {
    if (*inited) Device().ScheduleNotice(id, sec, 0, title, text);
}
void Push::ScheduleLocalPushNotificationRepeating(int64_t firstTriggerSec, int64_t intervalSec, const String& title, const String& text,
                                                  int32_t id) {
    if (*inited) Device().ScheduleNotice(id, firstTriggerSec, intervalSec, title, text);
}
void Push::CancelAllLocalPushNotifications() {
    if (*inited) Device().CancelNotices();
}

String Push::GetRegistrationId() { return *inited && Device().AreRemoteNoticesOn() ? Device().NoticeRegistrationId() : String(Empty); }
bool Push::IsPushAllowed() { return *inited && Device().AreNoticesAllowed(); }
bool Push::PushNotificationEnabled() { return *inited && Device().AreRemoteNoticesOn(); }
void Push::SetPushNotificationEnabled(bool enable) {
    if (*inited) Device().SetRemoteNoticesOn(enable);
}

bool Push::FollowPermission() {
    KeyValueStore& device = KeyValueStore::Instance();
    GlobalSaveData& save = GlobalSaveData::Instance();
    // Read before the mark may be written below. The key's presence counts, not its value: a
    // stored 0 still means forbidden.
    const bool wasForbidden = device.HasKey(ForbiddenMark);
    if (!IsPushAllowed()) {
        const int had = (save.EnablePushNotification() ? HadNotices : 0) | (save.UseNightTimePush() ? HadNightNotices : 0);
        // Written just the first time. On the next call the settings are already off, and writing
        // again would replace a stored 3 with 0.
        if (!wasForbidden) device.SetString(ForbiddenMark, std::to_string(had));
        // The mark is flushed before the settings are turned off, since afterwards nothing else
        // tells what they were.
        device.Flush();
        save.TurnOffAllPushs();
        return false;
    }
    // Allowed now and not forbidden before: the player's settings stay untouched.
    if (!wasForbidden) return false;
    const int had = std::atoi(device.GetString(ForbiddenMark).c_str());
    save.SetEnablePushNotification((had & HadNotices) != 0);
    save.SetUseNightTimePush((had & HadNightNotices) != 0);
    SetPushNotificationEnabled((had & HadNotices) != 0);
    // Removed after the settings are back, so a run that ends in between can restore them again.
    device.DeleteKey(ForbiddenMark);
    device.Flush();
    return true;
}

}  // namespace game::SDK

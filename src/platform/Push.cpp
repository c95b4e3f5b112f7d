#include "platform/Push.h"

#include "core/GlobalSaveData.h"
#include "platform/PlatformPlugin.h"

namespace game::SDK {
namespace {

bool inited = false;
PlatformPlugin& Device() { return PlatformPlugin::Instance(); }

}  // namespace

void Push::Init() {
    if (inited || !Device().CanNotify()) return;
    inited = true;
    GlobalSaveData::onPushNotificationEnabled = [](bool enabled) { SetPushNotificationEnabled(enabled); };
}

void Push::ScheduleLocalPushNotification(int64_t sec, const String& title, const String& text, int32_t id) {
    if (inited) Device().ScheduleNotice(id, sec, 0, title, text);
}
void Push::ScheduleLocalPushNotificationRepeating(int64_t firstTriggerSec, int64_t intervalSec, const String& title, const String& text,
                                                  int32_t id) {
    if (inited) Device().ScheduleNotice(id, firstTriggerSec, intervalSec, title, text);
}
void Push::CancelAllLocalPushNotifications() {
    if (inited) Device().CancelNotices();
}

String Push::GetRegistrationId() { return inited && Device().AreRemoteNoticesOn() ? Device().NoticeRegistrationId() : String(Empty); }
bool Push::IsPushAllowed() { return inited && Device().AreNoticesAllowed(); }
bool Push::PushNotificationEnabled() { return inited && Device().AreRemoteNoticesOn(); }
void Push::SetPushNotificationEnabled(bool enable) {
    if (inited) Device().SetRemoteNoticesOn(enable);
}

}  // namespace game::SDK

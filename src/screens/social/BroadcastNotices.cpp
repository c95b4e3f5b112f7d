/*
 * Keeps the last list of notices and shows the first of each of two kinds that still counts.
 * OnUpdate chooses again every two seconds, so a notice that runs out is replaced, or null is
 * handed on, without a new list having to come.
 */
#include "screens/social/BroadcastNotices.h"

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "screens/social/UINoticeAlert.h"

namespace game {

MEMBERS(BroadcastNotices)

void BroadcastNotices::Receive(const List<Ptr<SDK::GameNotice>>& notices) {
    _notices = notices;
    if (_notices.empty()) ShowCurrent();
}

Ptr<SDK::GameNotice> BroadcastNotices::Current(SDK::GameNotice::Kind kind) const {
    for (const Ptr<SDK::GameNotice>& notice : _notices)
        if (notice && notice->type == kind && notice->active && !notice->IsExpired()) return notice;
    return nullptr;
}

void BroadcastNotices::OnUpdate() {
    checkElapsed += GetWorld().Clock().delta;
    if (checkElapsed < checkInterval) return;
    checkElapsed = 0;
    ShowCurrent();
}

void BroadcastNotices::ShowCurrent() {
    UINoticeAlert::Show(Current(SDK::GameNotice::Scrolling));
    UINoticeAlertOnce::Show(Current(SDK::GameNotice::Once));
}

}  // namespace game

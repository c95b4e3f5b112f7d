/*
 * Holds back each named badge that waits once `most` badges before it already do.
 */
#include "screens/parts/notifier/FewBadges.h"

#include "engine/object/Members.h"
#include "screens/parts/notifier/UINotifier.h"

namespace game {

MEMBERS(FewBadges, order, most)

void FewBadges::OnLateUpdate() {
    badges.resize(order.size());
    int32_t shown = 0;
    for (size_t i = 0; i < order.size(); ++i) {
        if (!badges[i]) badges[i] = NotifierManager::Instance().Find(order[i]);
        UINotifier* badge = badges[i].Get();
        if (!badge || badge->IsDying() || !badge->Object().IsActive()) continue;
        const bool waits = badge->NotifyCount() > 0;
        // With most = 3 and four waiting, the fourth finds shown == 3 and is held back; one that
        // doesn't wait takes no place.
        badge->HoldBack(waits && shown >= most);
        shown += waits;
    }
}

void FewBadges::OnDisable() {
    for (const Ref<UINotifier>& badge : badges)
        if (badge) badge->HoldBack(false);
}

}  // namespace game

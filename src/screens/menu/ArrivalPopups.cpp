// What waits for the player when he comes home.

#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "engine/base/Hook.h"
#include "screens/menu/UIQuickMenu.h"
#include "screens/parts/menu/UIContentsNoticePopup.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "screens/parts/progress/UIUnlockPopup.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "screens/social/GameNoticeUtil.h"
#include "screens/social/UIGameNoticePopup.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using Arrivals = EnterMainViewsUtil;

bool WasToday(int64_t tick) { return TimeUtil::GetServerDateTime(tick).Midnight() == TimeUtil::GetCurrentServerDateTime().Midnight(); }

/// Once a day, as long as the operator has anything to say.
const Arrivals::Greets notices(Arrivals::Greeting::GameNotices, [](const Arrivals::Answer&, Func<void(bool)> done) {
    if (WasToday(Session::Instance().TeamCache()->LastShownGameNoticesPopupTime)) return done(true);
    GameNoticeUtil::SyncGameNotices([done](const List<Ptr<GameNoticeSchema>>& active) {
        // On a slow line he may have opened his letters or the menu by now.
        const bool isStillHere =
            ViewLoader::Instance().CurrentViewType() == ViewType::CampView && !UIPopupBase::GetLastPopup() && !Arrivals::isInMenu();
        if (active.empty() || !isStillHere) return done(isStillHere);
        UIGameNoticePopup::Show(active, [done](UIPopupResult) {
            GameNoticeUtil::onRead()();
            done(true);
        });
    });
});

const Arrivals::Greets contents(Arrivals::Greeting::Contents, [](const Arrivals::Answer&, Func<void(bool)> done) {
    UIContentsNoticePopup::CheckAndShow(UIContentsNoticePopup::ContentsType::Alchemy, [done] { done(true); });
});

const Fills joins([] {
    Arrivals::isInMenu = [] { return UIQuickMenu::Instance() && UIQuickMenu::Instance()->Visible(); };
    GameNoticeUtil::onRead().Add([] { NotifierManager::Instance().Invalidate({NotifierType::GameNoticeOpened}); });
    Arrivals::onEntered().Add([](const Arrivals::Arrival&) { UIUnlockPopup::ShowWhenFree(); });
});

}  // namespace
}  // namespace game

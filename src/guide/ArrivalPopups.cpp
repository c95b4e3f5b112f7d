// What waits for the player when he comes home.

#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "guide/NotifierManager.h"
#include "guide/UIContentsNoticePopup.h"
#include "guide/UIQuickMenu.h"
#include "progress/UIUnlockPopup.h"
#include "social/GameNoticeUtil.h"
#include "social/UIGameNoticePopup.h"
#include "startup/EnterMainViewsUtil.h"
#include "team/Session.h"
#include "team/TeamCache.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using Arrivals = EnterMainViewsUtil;

// Compares calendar days of the server's clock, not a span of 24 hours: 23:59 and 00:01 are two
// days, though only two minutes apart.
bool WasToday(int64_t tick) { return TimeUtil::GetServerDateTime(tick).Midnight() == TimeUtil::GetCurrentServerDateTime().Midnight(); }

/// Once a day, as long as the operator has anything to say.
const Arrivals::Greets notices(Arrivals::Greeting::GameNotices, [](const Arrivals::Answer&, Func<void(bool)> done) {
    if (WasToday(Session::Instance().TeamCache()->LastShownGameNoticesPopupTime)) return done(true);
    GameNoticeUtil::SyncGameNotices([done](const List<Ptr<GameNoticeSchema>>& active) {
        // The answer can arrive after the player has left the camp. Then nothing is shown and done
        // gets false; an empty list while he is still there gives true.
        const bool isStillHere = ViewLoader::Instance().CurrentViewType() == ViewType::CampView;
        if (active.empty() || !isStillHere) return done(isStillHere);
        UIGameNoticePopup::Show(active, [done](UIPopupResult) {
            // Runs the handlers of onRead, among them the one added below that refreshes the
            // notifier, before the greeting reports that it is done.
            GameNoticeUtil::onRead()();
            done(true);
        });
    });
});

const Arrivals::Greets contents(Arrivals::Greeting::Contents, [](const Arrivals::Answer&, Func<void(bool)> done) {
    UIContentsNoticePopup::CheckAndShow(UIContentsNoticePopup::ContentsType::Alchemy, [done] { done(true); });
});

// Nobody calls this: constructing the object when the program starts is what connects the
// handlers.
const struct Joins {
    Joins() {
        // Without a quick menu the answer is false.
        Arrivals::isInMenu = [] { return UIQuickMenu::Instance() && UIQuickMenu::Instance()->Visible(); };
        GameNoticeUtil::onRead().Add([] { NotifierManager::Instance().Invalidate({NotifierType::GameNoticeOpened}); });
        Arrivals::onEntered().Add([](const Arrivals::Arrival&) {
            // Unlocks are shown first, then the notifiers are invalidated.
            UIUnlockPopup::ShowAll();
            NotifierManager::Instance().InvalidateAll();
        });
    }
} joins;

}  // namespace
}  // namespace game

/*
 * Ties a view to the open hours of the guild war, and adds a repeated look at the server and a
 * click passed on from beside a popup. LeaveWithTheWar either leaves at once or sets a timer on
 * the view; both ways end in LeaveAfterTheWar, which goes back only when the notice is answered.
 * The leaving callbacks hold a Ref and test it, because the view can be gone by then.
 */
#include "screens/guildwar/LeaveWithTheWar.h"

#include "account/guild/GuildWarHours.h"
#include "core/TimeUtil.h"
#include "data/TimeEventSystem.h"
#include "engine/object/Tween.h"
#include "engine/object/World.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UISystem.h"
#include "server/GameClient.h"
#include "text/Localizer.h"
#include "ui/UINoticePopup.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewBase.h"
#include "ui/ViewLoader.h"

namespace game {

void LeaveAfterTheWar(ViewBase& view, const char* why) {
    UINoticePopup::Show(Localizer::LT(why), [self = Ref<ViewBase>(&view)](UIPopupResult) {
        // The view may have been left while the notice stood open; without this test BackToPrev
        // would take away whatever screen is there instead.
        if (self && self->IsStarted()) ViewLoader::Instance().BackToPrev(Unasked());
    });
}

void LeaveWithTheWar(ViewBase& view, const char* why, Func<void(int64_t)> remaining) {
    const auto leave = [self = Ref<ViewBase>(&view), why] {
        if (self) LeaveAfterTheWar(*self, why);
    };
    const int64_t now = Now();
    const GuildWarHours hours = GuildWarHours::At(now);
    if (!hours.IsOpen()) return leave();
    // The timeout is a span, not a point in time: with `until` at 5000 and `now` at 2000 it runs
    // for 3000 ms.
    TimeEventSystem::Attach(view.Object())
        .SetTimeout("Reset", TimeEventPriority::High, hours.until - now)
        .SetOnUpdate(std::move(remaining))
        .SetOnTime([leave](int64_t) { return leave(), TimeEventOnTimeResult::StopRunning; });
}

void LookAtTheWarAgain(ViewBase& view, Func<void()> look) {
    constexpr float Pause = 10;  // seconds
    const auto again = view.Here([&view, look] {
        LookAtTheWarAgain(view, look);
        const GameClient::Glance glance;
        look();
    });
    view.GetWorld().GetTweens().After(&view, Pause, again, TweenClock::Unscaled);
}

void LetAnotherBeChosen(Component& table, const Component& chosen) {
    const UIPopupBase* paper = UIPopupBase::GetLastPopup();
    UICollider* beside = paper ? paper->Object().Get<UICollider>() : nullptr;
    if (!beside) return;
    beside->Clicked.Add(&table, [beside, &table, &chosen] {
        UISystem& ui = table.GetWorld().Service<UISystem>();
        const UITouch* touch = ui.CurrentTouch();
        if (!touch) return;
        beside->SetEnabled(false);  // the paper is closing
        const UICollider* fort = ui.Pick(touch->position);
        // Touching the chosen fort again only closes the paper; the click is passed on just to
        // colliders elsewhere on the table.
        if (fort && fort->Object().IsBelow(table.Object()) && !fort->Object().IsBelow(chosen.Object())) fort->Clicked();
    });
}

}  // namespace game

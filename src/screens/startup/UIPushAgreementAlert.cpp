/*
 * Puts a short alert with today's local date by the client's clock under the popup layer, fades it
 * and destroys it. Show sets up the whole course at once, and without prefab or layer nothing
 * appears.
 */
#include "screens/startup/UIPushAgreementAlert.h"
#include "engine/app/Application.h"

#include "core/TimeUtil.h"
#include "engine/object/Members.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "text/Localizer.h"
#include "ui/PopupLayer.h"

namespace game {

MEMBERS(UIPushAgreementAlert, label, duration)

void UIPushAgreementAlert::Show() {
    const Ptr<const Template> prefab = LoadAsset<const Template>("_Prefab/PushAgreementAlert");
    World& world = Application::Instance()->GetWorld();
    const PopupLayer* layer = world.Find<PopupLayer>();
    if (!prefab || !layer) return;
    GameObject& object = prefab->Instantiate(world, &layer->Object());
    auto* alert = object.Get<UIPushAgreementAlert>();
    // Without the component no tween would be set up to remove the object, so it goes at once.
    if (!alert) return object.Destroy();

    UIPanel& panel = object.GetOrAdd<UIPanel>();
    panel.SetSortingOrder(Order);
    panel.SetDepth(Order);
    const DateTime today = TimeUtil::ConvertTickToDateTimeLocal(TimeUtil::GetCurrentClientTick());
    if (alert->label)
        alert->label->SetText(Format(Localizer::LT("code.uipushagreementalert.1"), today.Year(), today.Month(), today.GetDay().day));
    Tweens& tweens = world.GetTweens();
    // With a duration of 4 the alert stands for 4 s, fades for 0.5 s and is destroyed at 4.5 s.
    // Both timers use the unscaled clock, so they stay in step whatever the game's time scale.
    tweens.Run(alert, 1, 0, {.seconds = 0.5f, .delay = alert->duration, .clock = TweenClock::Unscaled},
               [&panel](float alpha) { panel.SetAlpha(alpha); });
    tweens.After(alert, alert->duration + 0.5f, [&object] { object.Destroy(); }, TweenClock::Unscaled);
}

}  // namespace game

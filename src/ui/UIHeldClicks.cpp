#include "ui/UIHeldClicks.h"

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UICollider.h"
#include "ui/UIButtonVantorEvent.h"

namespace game {

MEMBERS(UIHeldClicks)

void UIHeldClicks::OnStart() {
    UICollider& touched = Object().GetOrAdd<UICollider>();
    touched.LongPressed.Add(this, [this] {
        repeating.Stop();  // another finger holds it, too
        repeating = GetWorld().Start(*this, Repeat());
    });
    touched.Pressed.Add(this, [this](bool) { repeating.Stop(); });
}

/// A grey button would say again and again why it is grey.
Routine UIHeldClicks::Repeat() {
    constexpr int Few = 8;
    constexpr float Slow = 0.12f, Fast = 0.04f;  // seconds
    const auto* button = Object().Get<UIButton>();
    UICollider& touched = *Object().Get<UICollider>();
    for (int count = 0; !button || button->Usable();) {
        if (!IsFingerElsewhere(touched)) touched.Clicked(), ++count;
        co_await UnscaledSeconds(count < Few ? Slow : Fast);
    }
}

}  // namespace game

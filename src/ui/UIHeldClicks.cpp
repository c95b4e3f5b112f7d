#include "ui/UIHeldClicks.h"

#include <algorithm>

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UISystem.h"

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

/// Whoever has slid off it, or has got a popup in between, no longer means it.
bool UIHeldClicks::IsHeld() {
    UISystem& ui = GetWorld().Service<UISystem>();
    const UICollider* own = Object().Get<UICollider>();
    return std::ranges::any_of(ui.Touches(),
                               [&](const UITouch& touch) { return touch.down && touch.pressed == own && ui.Pick(touch.position) == own; });
}

/// A grey button would say again and again why it is grey.
Routine UIHeldClicks::Repeat() {
    constexpr int Few = 8;
    constexpr float Slow = 0.12f, Fast = 0.04f;  // seconds
    const auto* button = Object().Get<UIButton>();
    for (int count = 0; !button || button->Usable();) {
        if (IsHeld()) Object().Get<UICollider>()->Clicked(), ++count;
        co_await UnscaledSeconds(count < Few ? Slow : Fast);
    }
}

}  // namespace game

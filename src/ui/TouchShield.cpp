/*
 * Lays an invisible collider of 3000 by 2000 over a popup for half a second, as a child of the
 * popup with a panel sorted relative to the popup's own.
 */
#include "ui/TouchShield.h"

#include "engine/object/World.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UIPanel.h"
#include "ui/UIPopupBase.h"

namespace game {

void TouchShield::Cover(UIPopupBase& popup) {
    constexpr float Glance = 0.5f;  // seconds
    World& world = popup.GetWorld();
    GameObject& shield = world.Create("TouchShield", &popup.Object());
    shield.SetLayer(popup.Object().Layer());
    const UIPanel& under = *popup.Object().Get<UIPanel>();
    UIPanel& panel = shield.Add<UIPanel>();
    panel.SetDepth(under.Depth() + 9000);  // above its lists, below the next popup
    panel.SetSortingOrder(under.SortingOrder() + 900);
    shield.Add<UIWidget>().SetSize(3000, 2000);
    shield.Add<UICollider>();
    // Unscaled, so the shield also goes while game time stands still.
    world.GetTweens().After(&shield, Glance, [held = Ref<GameObject>(&shield)] { held->Destroy(); }, TweenClock::Unscaled);
}

}  // namespace game

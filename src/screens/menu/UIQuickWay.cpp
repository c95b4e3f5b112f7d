/*
 * Ties a menu button to whether its way is open: OnEnable greys it or lets it be used, a refused
 * tap shows the reason, and Open pushes the screen it names. The button, its badges and the alert
 * all ask WhyClosed, where a null String means open; a group's reason comes from UIQuickMenu, any
 * other from UIQuickWays.
 */
#include "screens/menu/UIQuickWay.h"

#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UIWidget.h"
#include "screens/menu/UIQuickWays.h"
#include "screens/parts/notifier/UINotifier.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIQuickWay, way, group, mark)
MAY_LACK(UIQuickWay, mark)
METHODS(UIQuickWay, Open)

static const Fills badges([] {
    UINotifier::leadsNowhere = [](const UINotifier& badge) {
        const auto* way = badge.Object().GetInParent<UIQuickWay>();
        return way && !way->WhyClosed().IsNull();
    };
});

String UIQuickWay::WhyClosed() const {
    if (group != UIQuickMenu::DepthMenuType{}) return UIQuickMenu::WhyClosed(group);
    const String closed = UIQuickWays::WhyClosed(way);
    return closed.IsNull() ? UIQuickWays::WhyStay(way) : closed;
}

void UIQuickWay::Open() { ViewLoader::Instance().Push(ViewNamed(way)); }

void UIQuickWay::OnEnable() {
    constexpr float Pale = 0.5f;
    UIButton* button = Object().Get<UIButton>();
    if (!button) return;
    const bool isOpen = WhyClosed().IsNull();
    button->SetUsable(isOpen);
    Show(mark, isOpen);
    for (const auto& child : Object().Children())
        if (UIWidget* shown = mark ? nullptr : child->Get<UIWidget>()) shown->SetAlpha(isOpen ? 1 : Pale);
    // OnEnable can run many times, so the earlier handler goes first. The reason is asked anew at
    // each refusal.
    button->OnRefused.RemoveAllOf(this);
    button->OnRefused.Add(this, [this] { UIAlert::Show(WhyClosed()); });
}

}  // namespace game

/*
 * Presses the arrows of turnable cards for keys and for the wheel. Turn and TurnFirst search a
 * page for cards that can take a key, while TurnWheel gathers wheel movement over its own cards.
 * All three end in Press, which decides whether the arrow can be pressed now. Its time stamp
 * pressedAt is shared, so one pause holds for both kinds of input.
 */
#include "ui/UITurnedByArrows.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/app/Application.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIBounds.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISystem.h"
#include "ui/UIEnterButton.h"

namespace game {

MEMBERS(UITurnedByArrows, back, on, beforeLists)
MAY_LACK(UITurnedByArrows, back)

void UITurnedByArrows::OnEnable() {
    Application::Instance()->SystemEvent.Add(this, [this](const InputEvent& event) {
        if (event.kind == InputEvent::Kind::Wheel) TurnWheel(event);
        if (event.kind == InputEvent::Kind::KeyUp) pressedAt = -1;  // only a key that is held has to wait
    });
}
void UITurnedByArrows::OnDisable() { Application::Instance()->SystemEvent.RemoveAllOf(this); }

void UITurnedByArrows::Turn(GameObject& page, Key key) {
    const bool leadsOn = key == Key::Right || key == Key::PageDown;
    if (!leadsOn && key != Key::Left && key != Key::PageUp) return;
    std::vector<UITurnedByArrows*> cards;
    page.GetAllInChildren(cards);
    // Where Press refuses, the next cards get their chance, so a row at its end does not hold up
    // the one after it.
    for (UITurnedByArrows* turned : cards)
        if (turned->Press(leadsOn ? turned->on : turned->back)) return;
}

bool UITurnedByArrows::TurnFirst(GameObject& page, Key key) {
    if (key != Key::Left && key != Key::Right) return false;
    std::vector<UITurnedByArrows*> cards;
    page.GetAllInChildren(cards);
    const auto isShown = [](const Ref<GameObject>& arrow) { return arrow && arrow->IsActive(); };
    const auto first = std::ranges::find_if(
        cards, [&](const UITurnedByArrows* one) { return one->beforeLists && (isShown(one->back) || isShown(one->on)); });
    if (first == cards.end()) return false;
    (*first)->Press(key == Key::Right ? (*first)->on : (*first)->back);
    // The key counts as taken even if Press has refused, so at the last page or during the pause
    // it does not slip through to a list.
    return true;
}

/// An arrow that is pale would say each time that there are no more.
bool UITurnedByArrows::Press(const Ref<GameObject>& arrow) {
    constexpr double Pause = 0.2;  // seconds in which one sees what has come: keys are held, and a wheel spins on
    const double now = GetWorld().Clock().unscaledTime;
    const UIButton* button = arrow ? arrow->Get<UIButton>() : nullptr;
    // UIEnterButton::Touch comes last, as it does the pressing. A refusal leaves pressedAt alone,
    // so the pause runs from the last press that worked.
    if (now - pressedAt < Pause || !button || !button->Usable() || !UIEnterButton::Touch(*arrow)) return false;
    pressedAt = now;
    return true;
}

void UITurnedByArrows::TurnWheel(const InputEvent& event) {
    // The stronger direction counts: a delta of (0.2, -1) gives 1 and turns on, (0, 1) gives -1
    // and turns back.
    const float by = std::abs(event.delta.x) > std::abs(event.delta.y) ? event.delta.x : -event.delta.y;
    if (!LiesUnder(event.position)) return;
    // A change of direction drops what was gathered the other way.
    if (turned * by < 0) turned = 0;
    turned += by;
    if (std::abs(turned) < 1) return;
    // Three parts of 0.4 make 1.2 and press once. The sum starts again from 0 even if Press
    // refuses, so nothing is saved up during the pause.
    Press(std::exchange(turned, 0) > 0 ? on : back);
}

bool UITurnedByArrows::LiesUnder(Vec2 mouse) const {
    const UICamera* camera = GetWorld().Service<UISystem>().CameraOf(Object().Layer());
    if (!camera) return false;
    const auto* list = Object().Get<UIPanel>();
    if (list && list->Clips()) return list->IsVisible(camera->Under(mouse));  // its last page may have few of them
    // The mouse is taken into the object's own space, where the bounds are compared with it.
    const Vec3 place = Object().WorldMatrix().Inverted().Point(camera->Under(mouse));
    const UIBounds cards = BoundsOf(Object());
    return !cards.empty && place.x >= cards.min.x && place.x <= cards.max.x && place.y >= cards.min.y && place.y <= cards.max.y;
}

}  // namespace game

/*
 * Lets a key press a button by sending UISystem a finger's down and up at the button's middle.
 * Press tries the enabled ones on a page in turn and stops at the first that Touch can reach.
 */
#include "ui/UIEnterButton.h"

#include <vector>

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UISystem.h"
#include "engine/ui/UIWidget.h"

namespace game {

MEMBERS(UIEnterButton)

bool UIEnterButton::Touch(const GameObject& object) {
    constexpr int KeyFinger = 999;  // no other finger's
    UISystem& ui = object.GetWorld().Service<UISystem>();
    const UICamera* camera = ui.CameraOf(object.Layer());
    if (!camera || !object.widget) return false;
    Vec3 corners[4];
    object.widget->WorldCorners(corners);
    InputEvent finger;
    finger.finger = KeyFinger;
    // Corners 0 and 2 lie opposite each other, so half their sum is the middle.
    finger.position = camera->InWindow((corners[0] + corners[2]) * 0.5f);
    UICollider* hit = ui.Pick(finger.position);
    // Whatever lies over the button would get the press instead.
    if (!hit || &hit->Object() != &object) return false;
    if (ui.filter && !ui.filter({}, hit, true)) return false;  // a lesson means another one
    for (const auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp}) {
        finger.kind = kind;
        ui.Handle(finger);
    }
    return true;
}

bool UIEnterButton::Press(GameObject& page) {
    std::vector<UIEnterButton*> buttons;
    page.GetAllInChildren(buttons);
    for (const UIEnterButton* button : buttons)
        if (button->Enabled() && Touch(button->Object())) return true;
    return false;
}

}  // namespace game

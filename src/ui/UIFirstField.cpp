/*
 * Focuses the field on its own object when the popup around it comes to the top, and the first
 * time also keeps its text, with which the key handler compares before it lets Escape or Back
 * leave.
 */
#include "ui/UIFirstField.h"

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIInput.h"
#include "engine/ui/UISystem.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewRoot.h"

namespace game {

MEMBERS(UIFirstField)

void UIFirstField::OnStart() {
    GetWorld().Service<UISystem>().Typed.Add(this, [this](const InputEvent& event) {
        const UIInput* field = Object().Get<UIInput>();
        const bool leaves = event.kind == InputEvent::Kind::KeyDown && (event.key == Key::Escape || event.key == Key::Back);
        if (leaves && field && field->HasFocus() && field->Text() == first && ViewRoot::Instance()) ViewRoot::Instance()->OnBackButton();
    });
}

void UIFirstField::OnUpdate() {
    const UIPopupBase* popup = Object().GetInParent<UIPopupBase>();
    const bool isOnTop = popup && popup == UIPopupBase::GetLastPopup();
    UIInput* field = Object().Get<UIInput>();
    // The exchange stands first so that the state is noted on every update; a popup that stays on
    // top doesn't take the focus again.
    if (std::exchange(wasOnTop, isOnTop) || !isOnTop || !field) return;
    field->Focus();
    if (std::exchange(hasOpened, true)) return;
    first = field->Text();
    field->MarkAll();
}

}  // namespace game

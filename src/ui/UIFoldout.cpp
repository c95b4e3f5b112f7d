/*
 * Hides its content on each enabling and on a click that lands elsewhere, while Toggle flips it.
 */
#include "ui/UIFoldout.h"

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UISystem.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIFoldout, content)
METHODS(UIFoldout, Toggle)

void UIFoldout::Toggle() {
    if (content) content->SetActive(!content->ActiveSelf());
}

void UIFoldout::OnEnable() {
    Show(content, false);
    UISystem& ui = GetWorld().Service<UISystem>();
    // Enabling can happen again and again; without this, handlers would pile up.
    ui.AnyClicked.RemoveAllOf(this);
    ui.AnyClicked.Add(this, [this](UICollider* touched) {
        if (!touched || &touched->Object() != &Object()) Show(content, false);
    });
}

}  // namespace game

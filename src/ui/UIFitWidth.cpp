/*
 * Scales a page by the share of its width that the camera offers, and scales its backs the other
 * way, so that the two cancel out; a page within another leaves its own scale at 1 and corrects
 * just its backs.
 */
#include "ui/UIFitWidth.h"

#include <algorithm>

#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UISystem.h"

namespace game {

MEMBERS(UIFitWidth, width, backs)

bool UIFitWidth::IsShrunkAround(const GameObject& object) {
    for (const GameObject* at = &object; at; at = at->Parent()) {
        const auto* page = at->Get<UIFitWidth>();
        if (!page) continue;
        // Backs are asked first, as they lie below a shrunk page without looking shrunk.
        for (const Back& back : page->_backs)
            if (back.object && object.IsBelow(*back.object)) return false;
        if (page->_scale < 1) return true;
    }
    return false;
}

void UIFitWidth::OnCreate() {
    _cam = GetWorld().Service<UISystem>().CameraOf(LayerUi);
    for (const Ref<GameObject>& back : backs)
        if (back) _backs.push_back({back, back->LocalPosition()});
    OnUpdate();
}

void UIFitWidth::OnUpdate() {
    // A page within a page gets smaller with that; what lies behind it doesn't.
    const UIFitWidth* outer = Object().Parent() ? Object().Parent()->GetInParent<UIFitWidth>() : nullptr;
    // A camera 1024 units wide and a page of 1280 give 0.8; a camera wider than the page gives 1.
    const float own = _cam && !outer ? std::min(1.0f, _cam->Size().x / float(width)) : 1, shrunk = outer ? outer->_scale : own;
    if (shrunk == _backsScale && own == Object().LocalScale().x) return;
    _scale = own;
    _backsScale = shrunk;
    Object().SetLocalScale(own);
    for (const Back& back : _backs) {
        if (!back.object) continue;
        // 1 / 0.8 is 1.25: below a page at 0.8 that makes 1 again, for size and place alike.
        back.object->SetLocalScale(1 / shrunk);
        back.object->SetLocalPosition(back.place * (1 / shrunk));
    }
}

}  // namespace game

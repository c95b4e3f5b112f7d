#include "engine/ui/UIScrollArrow.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Members.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UIScrollView.h"

namespace engine {

MEMBERS(UIScrollArrow, view, button, leadsBack)

void UIScrollArrow::OnStart() {
    if (button) button->OnClick.Add(this, [this] { Turn(); });
}

bool UIScrollArrow::HasMore() const {
    constexpr float Sliver = 12;  // rings and shadows reach beyond the last one
    if (!view || !view->IsActive() || view->Fits()) return false;
    const float spare = view->Bounds().Size().x - view->Object().Get<UIPanel>()->ClipSize().x, at = view->DragAmount().x;
    return (leadsBack ? at : 1 - at) * spare > Sliver;
}

void UIScrollArrow::OnLateUpdate() {
    if (const bool shown = HasMore(); button && button->Object().ActiveSelf() != shown) button->Object().SetActive(shown);
}

/// By as many entries as are in view, so that none is passed over or cut at its beginning.
void UIScrollArrow::Turn() {
    const Rect seen = view->Object().Get<UIPanel>()->ClipRect();
    const UIGrid* entries = view->Object().GetInChildren<UIGrid>();
    const float step = entries ? entries->cellWidth : seen.width * 0.8f;
    const float by = step * std::max(1.0f, std::floor(seen.width / step));
    view->CenterOn({seen.x + seen.width / 2 + (leadsBack ? -by : by), seen.y + seen.height / 2});
}

}  // namespace engine

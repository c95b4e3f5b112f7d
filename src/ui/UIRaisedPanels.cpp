#include "ui/UIRaisedPanels.h"

#include <algorithm>

#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/ui/UIPanel.h"

namespace game {

MEMBERS(UIRaisedPanels, by)

void UIRaisedPanels::OnStart() {
    Object().GetOrAdd<UIPanel>();
    std::vector<UIPanel*> panels;
    Object().GetAllInChildren(panels, true);
    // In a popup that is open already, whatever comes later would lie below its sheet.
    const UIPanel* around = Object().Parent() ? Object().Parent()->GetInParent<UIPanel>() : nullptr;
    for (UIPanel* panel : panels) {
        panel->SetDepth(panel->Depth() + by);
        if (around) panel->SetSortingOrder(std::max(panel->SortingOrder(), around->SortingOrder()));
    }
}

}  // namespace game

#include "ui/UIRaisedPanels.h"

#include <algorithm>

#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/ui/UIPanel.h"

namespace game {

MEMBERS(UIRaisedPanels, by)

void UIRaisedPanels::OnStart() {
    // In a popup that is open already, whatever comes later would lie below its sheet.
    const UIPanel* around = Object().Parent() ? Object().Parent()->GetInParent<UIPanel>() : nullptr;
    if (!Object().Get<UIPanel>()) Object().Add<UIPanel>().SetDepth(around ? around->Depth() : 0);
    std::vector<UIPanel*> panels;
    Object().GetAllInChildren(panels, true);
    for (UIPanel* panel : panels) {
        panel->SetDepth(panel->Depth() + by);
        if (around) panel->SetSortingOrder(std::max(panel->SortingOrder(), around->SortingOrder()));
    }
}

}  // namespace game

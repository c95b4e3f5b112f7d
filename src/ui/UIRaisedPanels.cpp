#include "ui/UIRaisedPanels.h"

#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/ui/UIPanel.h"

namespace game {

MEMBERS(UIRaisedPanels, by)

void UIRaisedPanels::OnStart() {
    Object().GetOrAdd<UIPanel>();
    std::vector<UIPanel*> panels;
    Object().GetAllInChildren(panels, true);
    for (UIPanel* panel : panels) panel->SetDepth(panel->Depth() + by);
}

}  // namespace game

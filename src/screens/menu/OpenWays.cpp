#include "screens/menu/OpenWays.h"

#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UILabel.h"
#include "screens/menu/UIQuickWay.h"
#include "text/Localizer.h"
#include "text/UILabelLocalString.h"

namespace game {

MEMBERS(OpenWays, later)
MAY_LACK(OpenWays, later)

void OpenWays::OnEnable() {
    String closed;
    for (const auto& child : Object().Children()) {
        const UIQuickWay* way = child->GetInChildren<UIQuickWay>(true);
        if (!way) continue;
        const bool isOpen = way->WhyClosed().IsNull();
        child->SetActive(isOpen);
        const UILabel* name = isOpen ? nullptr : way->Object().GetInChildren<UILabel>(true);
        if (!name) continue;
        // A button that is never shown doesn't put its own words into the player's language.
        if (UILabelLocalString* words = name->Object().Get<UILabelLocalString>()) words->Localize();
        closed = closed.empty() ? name->Text() : String(closed + ", " + name->Text());
    }
    if (UIGrid* grid = Object().Get<UIGrid>()) grid->RepositionLater();
    if (later) later->SetText(closed.empty() ? String(Empty) : Localizer::LTFormat("ui.quickmenu.later", closed));
}

}  // namespace game

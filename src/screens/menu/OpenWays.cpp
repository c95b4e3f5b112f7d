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
    String closed, reason;
    int count = 0;
    for (const auto& child : Object().Children()) {
        const UIQuickWay* way = child->GetInChildren<UIQuickWay>(true);
        if (!way) continue;
        const String whyClosed = way->WhyClosed();
        const bool isOpen = whyClosed.IsNull();
        child->SetActive(isOpen);
        const UILabel* name = isOpen ? nullptr : way->Object().GetInChildren<UILabel>(true);
        if (!name) continue;
        // A button that is never shown doesn't put its own words into the player's language.
        if (UILabelLocalString* words = name->Object().Get<UILabelLocalString>()) words->Localize();
        closed = closed.empty() ? name->Text() : String(closed + ", " + name->Text());
        reason = whyClosed;
        ++count;
    }
    if (UIGrid* grid = Object().Get<UIGrid>()) grid->RepositionLater();
    if (!later) return;
    // The last one may wait for something that no evening brings, as the house war does for a house.
    later->SetText(count == 0   ? String(Empty)
                   : count == 1 ? Format("{0}: {1}", closed, reason)
                                : Localizer::LTFormat("ui.quickmenu.later", closed));
}

}  // namespace game

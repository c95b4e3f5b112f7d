#include "battle/show/hud/HudRoot.h"
#include "engine/object/Members.h"
#include "engine/ui/UIWidget.h"

namespace game {

/// Has something to be read or touched: nobody speaks over its widget while it is there (HudRoot).
class HudCover : public Component {
    COMPONENT(HudCover, Component)
protected:
    void OnStart() override { HudRoot::AddCover(Object().Get<UIWidget>()); }
};
MEMBERS(HudCover)

}  // namespace game

#include "battle/show/panel/UIBattleSubUi.h"
#include "engine/object/Members.h"

namespace game {

/// Says that the player only watches from now on.
class UIBattleObserverMode : public UIBattleSubUi {
    COMPONENT(UIBattleObserverMode, UIBattleSubUi)
};
MEMBERS(UIBattleObserverMode)

}  // namespace game

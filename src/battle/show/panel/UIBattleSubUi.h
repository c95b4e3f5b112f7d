#pragma once

#include "battle/rules/stage/GameMode.h"
#include "engine/object/Component.h"

namespace game {

/// A panel that only some battles have. Its mode names it (GameMode::ShowPanel), the view makes it from "Ui/Prefab/BattleView/Sub/<class>"
/// and takes it away again. A class registers itself as every component does, so a new panel is a file in this folder and a layout.
class UIBattleSubUi : public Component {
    COMPONENT(UIBattleSubUi, Component)
public:
    /// Once it has been made, and whenever its mode names it again.
    virtual void Init(const BattleSubUi&) {}
    /// It tells how far the battle has come. There is room for one such panel: a mode without gets the plain one.
    virtual bool IsCourse() const { return false; }
};

}  // namespace game

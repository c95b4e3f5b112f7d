#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
class SceneCamera;
class UILabel;
}  // namespace engine

namespace game {

class Character;
struct SquadSlotSchema;

/// At the feet of a hero on the league's floor: whom he goes for.
class SquadTacticsBalloonWidget : public Component {
    COMPONENT(SquadTacticsBalloonWidget, Component)
public:
    /// Null without its template.
    static SquadTacticsBalloonWidget* Create(GameObject& parent, const Character& figure, SceneCamera* camera);
    void Set(Ptr<SquadSlotSchema> slot, bool selected);
    void Refresh();
    const Ptr<SquadSlotSchema>& Slot() const { return _slotSchema; }

private:
    Ref<UILabel> labelTargetTactics;
    Ref<GameObject> stateSelected, stateUnselected;
    Ptr<SquadSlotSchema> _slotSchema;
    bool _selected = false;
};

}  // namespace game

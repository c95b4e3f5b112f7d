#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
class SceneCamera;
class UILabel;
class UISprite;
}  // namespace engine

namespace game {

class Character;
struct SquadSlotSchema;

/// Beside a hero on the league's floor: whom he goes for, in a word at his feet or as a sign over his head.
class SquadTacticsBalloonWidget : public Component {
    COMPONENT(SquadTacticsBalloonWidget, Component)
public:
    enum class Place : uint8_t { Feet, Head };
    /// Null without its template.
    static SquadTacticsBalloonWidget* Create(GameObject& parent, const Character& figure, SceneCamera* camera, Place place = Place::Feet);
    void Set(Ptr<SquadSlotSchema> slot, bool selected);
    void Refresh();
    const Ptr<SquadSlotSchema>& Slot() const { return _slotSchema; }

private:
    Ref<UILabel> labelTargetTactics;
    Ref<UISprite> sprTargetTactics;
    Ref<GameObject> stateSelected, stateUnselected;
    Ptr<SquadSlotSchema> _slotSchema;
    bool _selected = false;
};

}  // namespace game

#pragma once

#include "core/Game.h"
#include "engine/input/InputEvent.h"
#include "engine/object/Component.h"

namespace game {

/// Cards that two arrows turn, a few at a time: the wheel over them presses the arrows, too, and so do the keys where no list takes them.
class UITurnedByArrows : public Component {
    COMPONENT(UITurnedByArrows, Component)
public:
    /// Left and Page Up turn back the cards of `page`, Right and Page Down turn them on. Other keys do nothing.
    static void Turn(GameObject& page, Key key);
    /// So Left and Right do before any list, where a page is about these cards and the list is a strip beside them. False: it has none.
    static bool TurnFirst(GameObject& page, Key key);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    bool Press(const Ref<GameObject>& arrow);
    void TurnWheel(const InputEvent& event);
    bool LiesUnder(Vec2 mouse) const;

    Ref<GameObject> back, on;
    bool beforeLists = false;
    float turned = 0;  // notches of the wheel: two fingers on a laptop turn it by small parts
    double pressedAt = -1;
};

}  // namespace game

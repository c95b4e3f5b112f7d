#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace game {

/// Keeps the sign before a button's caption beside it, and both in the middle, however long the words are in the player's language. Stands
/// on the caption.
class UISignedCaption : public Component {
    COMPONENT(UISignedCaption, Component)
protected:
    void OnEnable() override { OnLateUpdate(); }
    void OnLateUpdate() override;

private:
    Ref<GameObject> sign;
    float width = 0;  // of the words for which both were placed
    float shift = 0;
};

}  // namespace game

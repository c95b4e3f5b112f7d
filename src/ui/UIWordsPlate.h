#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace game {

/// The dark plate under words that stand over a bright scene: as large as what is said and shown beside it just now, and gone when nothing
/// is said. Layouts put it there by `"ground": "words"`.
class UIWordsPlate : public Component {
    COMPONENT(UIWordsPlate, Component)
protected:
    void OnEnable() override { OnLateUpdate(); }
    void OnLateUpdate() override;
};

/// Keeps what stands on a button in its middle, however long the words and the price are. Layouts ask for it by `"justify": "center"`.
class UIMiddledButton : public Component {
    COMPONENT(UIMiddledButton, Component)
protected:
    void OnEnable() override { OnLateUpdate(); }
    void OnLateUpdate() override;
};

}  // namespace game

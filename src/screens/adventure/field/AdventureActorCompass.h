#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace game {

/// An arrow at the feet of whoever leads, while the party walks somewhere by itself: where to.
class AdventureActorCompass : public Component {
    COMPONENT(AdventureActorCompass, Component)
protected:
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    Ref<GameObject> _arrow;
};

}  // namespace game

#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"

namespace engine {
class UISprite;
}

namespace game {

/// What the work takes comes to the thing, waits around it, and goes into it one after the other.
class UIEffectItemUpgradeResult : public Component {
    COMPONENT(UIEffectItemUpgradeResult, Component)
public:
    /// Gold doesn't fly. Of more than there are pictures for, the first are seen.
    void Run(const GameResources& costs);

private:
    Routine Ani(size_t count);

    List<Ref<UISprite>> materials;  // each in its place around the thing
    Ref<GameObject> itemRoot;
    float startMatMoveDuration = 0.4f, startMatMoveDelay = 0.08f;  // how long one is on its way, and when the next sets off
    float upgradeDelay = 0.2f, matRotationDelay = 0.22f, matRotationDuration = 0.35f;
};

}  // namespace game

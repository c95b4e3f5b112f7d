#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
class UISprite;
}

namespace game {

class IActor;

/// A sign over somebody's head: large and white while he is the one whom the player has pointed out, small and grey over others. Spawned by
/// whoever gives the order that it tells of.
class UITargetIcon : public Component {
    COMPONENT(UITargetIcon, Component)
public:
    void Init(IActor* owner) { _owner = owner; }
    /// Back to the store; so does it by itself once its owner has gone.
    void Destroy();

protected:
    void OnLateUpdate() override;

private:
    Ref<UISprite> spr;
    Ref<IActor> _owner;
};

/// He is to be struck.
class UIAttackTargetIcon : public UITargetIcon {
    COMPONENT(UIAttackTargetIcon, UITargetIcon)
public:
    static constexpr const char* Path = "ui/prefab/UIAttackTargetIcon";
};

/// To him one is to go.
class UIMoveTargetIcon : public UITargetIcon {
    COMPONENT(UIMoveTargetIcon, UITargetIcon)
public:
    static constexpr const char* Path = "ui/prefab/UIMoveTargetIcon";
};

}  // namespace game

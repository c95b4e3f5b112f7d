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
    /// `path`: which of the signs below.
    static void Show(const char* path, IActor& owner);
    /// Back to the store; so does it by itself once its owner has gone.
    void Destroy();

protected:
    void OnLateUpdate() override;
    virtual bool IsLarge() const;
    const IActor* Owner() const { return _owner.Get(); }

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

/// Of him a friend speaks: for a few seconds, or until he has fallen.
class UICalledTargetIcon : public UITargetIcon {
    COMPONENT(UICalledTargetIcon, UITargetIcon)
public:
    static constexpr const char* Path = "ui/prefab/UICalledTargetIcon";

protected:
    void OnEnable() override { _shown = 0; }
    void OnLateUpdate() override;
    bool IsLarge() const override { return true; }

private:
    float _shown = 0;  // seconds
};

}  // namespace game

#pragma once

#include "core/Singleton.h"
#include "engine/object/Component.h"

namespace engine {
class SceneCamera;
}

namespace game {

/// Darkens the battle, and shows in front of the dark whoever stands on the layer of the great moment.
class ActorFocusingFade : public Component, public Singleton<ActorFocusingFade> {
    COMPONENT(ActorFocusingFade, Component)
public:
    static constexpr const char* ObjectName = "~ActorFocusingFade";
    static constexpr bool DiesWithItsScene = true;

    enum class Type : int32_t { In, Out };  // back to light, into the dark
    static void Begin(Type type);

protected:
    void OnLateUpdate() override;

private:
    Ref<SceneCamera> cam;
    bool isDark = false;
};

}  // namespace game

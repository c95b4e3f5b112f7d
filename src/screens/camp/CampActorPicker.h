#pragma once

#include "battle/rules/actor/Character.h"
#include "engine/base/Func.h"

namespace engine {
class SceneCamera;
}

namespace game {

/// Finds which hero on show a click means, without hitting anybody exactly: the one whose middle is nearest on the screen.
class CampActorPicker : public Component {
    COMPONENT(CampActorPicker, Component)
public:
    Func<void(Character* picked)> onCampActorPicked;  // null: there was nobody to pick

    void ClearActors() { actors.clear(); }
    void AddActor(Character& actor) { actors.push_back(&actor); }
    void SetCamera(SceneCamera& value) { camera = &value; }
    void OnClick();

private:
    List<Ref<Character>> actors;
    Ref<SceneCamera> camera;
};

}  // namespace game

#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"
#include "engine/object/Ease.h"
#include "engine/object/Routine.h"

namespace game {

/// An effect that travels from one to another, wherever both go meanwhile, and ends when it has arrived.
class ChainEffect : public Component {
    COMPONENT(ChainEffect, Component)
public:
    /// The curves bend its way: aside and up, by the share of it that is done. A duration above 0 ends it in any case.
    struct Way {
        float pathSpeed = 5, followSpeed = 5;  // units a second
        Curve aside, up;
        float duration = 0;
    };
    void Play(GameObject& from, GameObject& to, Way how);

protected:
    void OnUpdate() override;

private:
    Vec3 PathPoint() const;
    void End();
    Routine Stop();

    Way way;
    Ref<GameObject> source, goal;
    float elapsed = 0;
    bool plays = false;
};

}  // namespace game

#pragma once

#include "core/Game.h"
#include "engine/object/GameObject.h"

namespace game {

/// What stands around a scene of the story: the curtain drawn aside, the way out, and the tail of the words, which points at whoever
/// speaks.
class UICutsceneFrame : public Component {
    COMPONENT(UICutsceneFrame, Component)
public:
    /// Null without its template: the scene plays all the same.
    static UICutsceneFrame* Create(Func<void()> skip);
    static UICutsceneFrame* Instance() { return instance && !instance->IsDying() ? instance.Get() : nullptr; }

    /// Null: nobody speaks. Also before the frame is there.
    static void PointAt(const GameObject* speaker);
    void Skip() { skip(); }

protected:
    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    Ref<GameObject> tail, skipButton;
    float skipDelay = 3;  // seconds before the way out is offered

    static inline PerWorld<Ref<UICutsceneFrame>> instance;
    static inline PerWorld<Ref<GameObject>> speaker;
    Func<void()> skip;
};

}  // namespace game

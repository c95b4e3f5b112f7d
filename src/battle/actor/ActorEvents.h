#pragma once

#include "battle/actor/AnimationState.h"
#include "engine/object/Event.h"

namespace game {

class IActor;

/// Everything that happens to one actor. Its systems do their share of each tick here; the screen, the opponents' minds and the
/// statistics listen.
struct ActorEvents {
    Event<> Update;                                      // every tick, before any time passes
    Event<float, bool> TimeUpdate;                       // seconds, and whether time passes for this actor
    Event<> BeginLateUpdate, LateUpdate, EndLateUpdate;  // each for all actors before the next

    Event<IActor&, AnimationStateType, AnimationStateType> AnimationStateChanged;  // from, to
    Event<IActor&, IActor*> Died;                                                  // by whom
    Event<IActor&> Revived, Destroyed, Showed, Hided, HpChanged;
    Event<IActor&, IActor&> Kill;  // whom
    Event<IActor&, int> LayerChanged;
};

}  // namespace game

#pragma once

#include <vector>

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"

namespace game {

class IActor;

enum class StageObjectType : int32_t { Coin, Chest, Potion };

/// Something that has fallen from somebody and lies there until a hero touches it. It comes into view, waits, is taken and goes.
class StageObject : public Component {
    COMPONENT(StageObject, Component)
public:
    enum class Phase : int32_t { Init, Appear, Waiting, Activating, Done };
    using Callback = Func<void(StageObject& object, IActor* invoker)>;  // null: nobody touched it

    String modelName;
    float appearTime = 1, waitingTime = 3, activatingTime = 3;
    bool keepDone = false;        // stays there, empty
    bool autoActivating = false;  // waits for nobody
    float touchRadius = 0.6f;     // around it, beside the hero's own
    float bouncePower = 0;        // how fast it leaps up before it lies still
    int32_t bounceCount = 0;      // each lower than the last
    float gravity = 9.8f;

    virtual StageObjectType Type() const { return StageObjectType::Coin; }
    /// It flies from one place to the other.
    void Drop(Vec3 from, Vec3 to, Callback onActivated);
    Phase CurPhase() const { return _phase; }
    bool IsActivated() const { return _activated; }

    Event<Phase> PhaseChanged;

private:
    void Step(float seconds);
    void Change(Phase phase);
    float HeightNow() const;

    Phase _phase = Phase::Init;
    float _phaseTimer = 0, _age = 0;
    bool _activated = false;
    Ref<IActor> _invoker;
    Callback _onActivated;
    Vec3 _from, _to;
};

class Coin : public StageObject {
    COMPONENT(Coin, StageObject)
};
class Chest : public StageObject {
    COMPONENT(Chest, StageObject)
public:
    StageObjectType Type() const override { return StageObjectType::Chest; }
};
/// Heals the whole squad.
class Potion : public StageObject {
    COMPONENT(Potion, StageObject)
public:
    StageObjectType Type() const override { return StageObjectType::Potion; }
};

}  // namespace game

#pragma once

#include <memory>
#include <vector>

#include "battle/rules/skill/ActionArg.h"
#include "engine/object/Event.h"
#include "engine/object/Ref.h"

namespace game {

class Skill;

/// What an animation goes on doing to others for as long as it plays.
class ActorBehavior {
public:
    virtual ~ActorBehavior() = default;
    virtual const String& Key() const = 0;
    /// False when it is over.
    virtual bool Update(float seconds) = 0;
    virtual void Stop() = 0;
    /// Another animation has begun.
    virtual void Interrupt() = 0;
};

/// Holds some, and works on each again and again.
class AbsorbBehavior : public ActorBehavior {
public:
    /// Null when there is nobody, and the actor goes on.
    static std::unique_ptr<AbsorbBehavior> Create(IActor& actor, const ActionArg::Absorb& arg);
    /// For whoever looks: who draws, and on whom, each time.
    static inline Event<IActor&, IActor&, const ActionArg::Absorb&> Absorbed;
    static inline Event<IActor&, IActor&, const ActionArg::Absorb&, bool> Held;  // from now on, and no longer
    const String& Key() const override { return _arg->key; }
    bool Update(float seconds) override;
    void Stop() override;
    void Interrupt() override;

private:
    struct Grip {
        Ref<IActor> target;
        float interval;
    };
    void Pulse(Grip& held);
    void Release(Grip& held);

    Ref<IActor> _actor;
    const ActionArg::Absorb* _arg = nullptr;
    Skill* _skill = nullptr;
    std::vector<Grip> _held;
    float _elapsed = 0;
};

/// Draws some into the actor, where they die.
class SwallowBehavior : public ActorBehavior {
public:
    static std::unique_ptr<SwallowBehavior> Create(IActor& actor, const ActionArg::Swallow& arg);
    const String& Key() const override { return _arg->key; }
    bool Update(float seconds) override;
    void Stop() override;
    void Interrupt() override;

private:
    struct Drawn {
        Ref<IActor> target;
        Vec3 from;
        float size = 1;
        float elapsed = 0, duration = 0;
    };
    void Draw(const Drawn& drawn, float seconds) const;
    void Finish(Drawn& drawn);
    Vec3 Mouth() const;

    Ref<IActor> _actor;
    const ActionArg::Swallow* _arg = nullptr;
    Curve _curve;  // of the share of the way; without keys it is even
    std::vector<Drawn> _drawn;
};

}  // namespace game

#pragma once

#include <optional>
#include <vector>

#include "battle/rules/actor/AnimationState.h"
#include "battle/rules/skill/ActionTask.h"
#include "engine/base/Math.h"
#include "engine/object/Ref.h"

namespace game {

class Skill;
struct HitInfo;
namespace ActionArg {
struct Flash;
struct Move;
}  // namespace ActionArg

// What skills and conditions do to an actor over time. See ActionTask.

/// A leap or a charge of his own. It strikes those whom it passes, and ends where somebody stops it.
class ActionMoveTask : public ActionTask {
public:
    void Play(IActor& body, const ActionArg::Move& arg, Vec3 dest, IActor* target);
    bool IsActive() const override { return _arg != nullptr; }
    /// It goes on through those whom it strikes, and takes them along.
    bool HasShoving() const;
    void Update(IActor& body, float seconds) override;
    void Stop() override { _arg = nullptr; }

private:
    std::optional<Vec3> Sweep(IActor& body, Vec3 from, Vec3 to);
    void HitAll(IActor& body, IActor* met);
    void Hit(IActor& body, IActor* met, const HitInfo& info, int32_t group);
    void Explode(IActor& body, IActor* met);
    void End(IActor& body);

    const ActionArg::Move* _arg = nullptr;
    Ref<IActor> _target;
    Vec3 _from, _to;
    float _elapsed = 0;
    int32_t _hitCount = 0;
    std::vector<Ref<IActor>> _met;  // each once
};

/// Thrown up, and down again.
class AirborneTask : public ActionTask {
public:
    void Play(float duration);
    bool IsActive() const override { return _duration > 0; }
    void Update(IActor& body, float seconds) override;
    void Stop() override { _ends = true; }  // the next step puts him down

private:
    float _elapsed = 0, _duration = 0;
    bool _ends = false;
};

/// Gathers strength, and then strikes.
class ChargeTask : public ActionTask {
public:
    void Play(AnimationStateType nextState, float maxTime);
    /// How much of the longest time, 0 to 1. It stays readable.
    float Gauge() const { return _maxTime > 0 ? _elapsed / _maxTime : 1; }
    bool IsActive() const override { return _enabled; }
    void Update(IActor& body, float seconds) override;
    void Stop() override { _enabled = false; }

private:
    AnimationStateType _nextState = AnimationStateType::None;
    float _maxTime = 0, _elapsed = 0;
    bool _enabled = false;
};

/// From one to the next, a blow at each, until the blows run out.
class FlashTask : public ActionTask {
public:
    void Play(IActor& body, const ActionArg::Flash& arg);
    bool IsActive() const override { return _enabled; }
    void Update(IActor&, float) override {}
    void Stop() override { _enabled = false; }

private:
    bool _enabled = false;
    size_t _count = 0;
};

}  // namespace game

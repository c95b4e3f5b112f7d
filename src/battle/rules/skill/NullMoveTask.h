#pragma once

#include "battle/rules/actor/ActionTarget.h"
#include "battle/rules/skill/ActionTask.h"
#include "engine/object/Ease.h"

namespace game {

/// Carries an actor somewhere without a step of his own: a leap, a rush, a shove.
class NullMoveTask : public ActionTask {
public:
    void Play(const IActor& body, IActor* invoker, Vec3 targetPos, float duration, Ease ease, NullMoveType type);
    NullMoveType Kind() const { return _type; }
    IActor* Invoker() const { return _invoker.Get(); }
    bool IsActive() const override { return _duration > 0; }
    void Update(IActor& body, float seconds) override;
    void Stop() override { _duration = 0; }

private:
    Ref<IActor> _invoker;
    NullMoveType _type = NullMoveType::Normal;
    Vec3 _from, _to;
    float _elapsed = 0, _duration = 0;
    Ease _ease = Ease::Linear;
};

}  // namespace game

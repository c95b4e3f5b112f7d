#pragma once

#include <vector>

#include "battle/actor/IActor.h"

namespace game {

/// Whom one actor means to fight, and by how many he is meant himself.
class Brain {
public:
    explicit Brain(IActor& body);
    virtual ~Brain() = default;

    /// Who it is now: the one whom the player pointed out, else the one chosen by itself.
    IActor* GetTarget(bool includeLockOnTarget) const;
    IActor* GetLockOnTarget() const { return Recognized(_lockOnTarget.Get()); }
    IActor* GetAutoTarget() const { return Recognized(_target.Get()); }
    /// False: he can't be meant. Null: no longer anybody.
    bool SetLockOnTarget(IActor* target);
    void ResetTarget(bool includeLockOnTarget);
    IActor* GetNearestTarget(Vec3 from) const;
    void UpdateByTime(float seconds);

    const std::vector<Ref<IActor>>& Targeters() const { return _targeters; }
    void AddTargeter(IActor& actor);
    void RemoveTargeter(IActor& actor);

    int GetAggroPoint(const IActor& actor) const;
    void AddAggroPoint(IActor& actor, int points);

protected:
    /// A new one to fight, or null.
    virtual IActor* Choose() = 0;
    IActor* Recognized(IActor* actor) const;
    std::vector<IActor*> Enemies() const;

    IActor& _body;

private:
    void Mean(IActor* target);

    Ref<IActor> _target, _lockOnTarget;
    std::vector<Ref<IActor>> _targeters;
    std::vector<std::pair<Ref<IActor>, int>> _aggro;
    float _switchDelay = 0;
};

/// Chooses the nearest, but spreads over them; one whom the player steers only takes who comes close.
class HeroBrain : public Brain {
    using Brain::Brain;
    IActor* Choose() override;
};

/// Goes for whoever hurt it most, else for the nearest that it sees.
class NpcBrain : public Brain {
    using Brain::Brain;
    IActor* Choose() override;
};

}  // namespace game

#pragma once

#include <memory>
#include <vector>

#include "battle/actor/IActor.h"

namespace game {

struct TreeVariables;

/// What a mind leaves alone. Bits.
enum AITargetFlag : int32_t { DontUseAutoTarget = 1, DontUseLockOnTarget = 2, DontUseAllTarget = 3 };

/// Whom one actor means to fight, and by how many he is meant himself.
class Brain {
public:
    explicit Brain(IActor& body);
    virtual ~Brain() = default;
    /// Tells a new mind what is particular to its kind.
    virtual void WriteHabits(TreeVariables&) const {}

    /// Who it is now: the one whom the player pointed out, else the one chosen by itself.
    IActor* GetTarget(bool includeLockOnTarget) const;
    IActor* GetLockOnTarget() const { return TargetFlag & DontUseLockOnTarget ? nullptr : Recognized(_lockOnTarget.Get()); }
    IActor* GetAutoTarget() const { return TargetFlag & DontUseAutoTarget ? nullptr : Recognized(_target.Get()); }
    int32_t TargetFlag = 0;  // AITargetFlag
    /// False: he can't be meant. Null: no longer anybody.
    bool SetLockOnTarget(IActor* target);
    void ResetTarget(bool includeLockOnTarget);
    IActor* GetNearestTarget(Vec3 from) const;
    void UpdateByTime(float seconds);

    /// Hurt so much that he had better step back, and somebody is there to step back to. Not again for a while afterwards.
    bool CanFallback() const;
    void SetFallbackDelay();
    int GetFriendCount() const;
    /// Nobody may mean him for so long, and he means nobody.
    void SetForbidTargeting(float seconds) { _forbidTargetingTime = seconds; }
    bool ForbidTargeting() const { return _forbidTargetingTime > 0; }

    const std::vector<Ref<IActor>>& Targeters() const { return _targeters; }
    void AddTargeter(IActor& actor);
    void RemoveTargeter(IActor& actor);

    /// How much he hurt this one of late: 1000 is a whole life. Forgotten 2 seconds after his last blow.
    int GetAggroPoint(const IActor& actor) const;
    void AddAggroPoint(IActor& actor, int points);
    void ClearAllAggros() { _aggros.clear(); }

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
    struct Aggro {
        Ref<IActor> actor;
        int point;
        float validTime;
    };
    std::vector<Aggro> _aggros;
    std::shared_ptr<void> _lives = std::make_shared<char>();  // handlers outlast a brain that was replaced
    float _switchDelay = 0, _fallbackDelayTime = 0, _forbidTargetingTime = 0;
};

/// Chooses the nearest, but spreads over them; one whom the player steers only takes who comes close.
class HeroBrain : public Brain {
    using Brain::Brain;
    IActor* Choose() override;
    IActor* Best() const;
};

/// Goes for the nearest that it sees, but who stands ahead seems nearer; of two as near, for the one whom fewer fight.
class NpcBrain : public Brain {
public:
    using Brain::Brain;
    void WriteHabits(TreeVariables& variables) const override;

private:
    IActor* Choose() override;
    float CalcDist(IActor& enemy) const;
};

}  // namespace game

#pragma once

#include <initializer_list>
#include <limits>
#include <memory>
#include <vector>

#include "battle/rules/actor/IActor.h"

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
    IActor* GetAutoTarget() const { return TargetFlag & DontUseAutoTarget ? nullptr : Recognized(_autoTarget.Get()); }
    int32_t TargetFlag = 0;  // AITargetFlag
    /// False: he can't be meant. Null: no longer anybody.
    bool SetLockOnTarget(IActor* target);
    /// It begins anew: who hurt it is forgotten as well.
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
    /// Those of them who fight hand to hand.
    int MeleeTargeterCount() const;

    /// How much he hurt this one of late: 1000 is a whole life. Forgotten 2 seconds after his last blow.
    int GetAggroPoint(const IActor& actor) const;
    void AddAggroPoint(IActor& actor, int points);
    void ClearAllAggros() { _aggros.clear(); }
    /// Who hurt it most of late; of two alike the nearer, then the first.
    IActor* GetAggroTarget() const;

    /// Below 0: `a` goes first; 0: the next sorter decides.
    using Sorter = int (*)(const IActor& body, const IActor& a, const IActor& b);
    static int SorterDist(const IActor& body, const IActor& a, const IActor& b);
    static int SorterNearDist(const IActor& body, const IActor& a, const IActor& b);
    static int SorterTargeter(const IActor& body, const IActor& a, const IActor& b);
    static int SorterTanker(const IActor& body, const IActor& a, const IActor& b);
    static int SorterDealer(const IActor& body, const IActor& a, const IActor& b);
    static int SorterHealer(const IActor& body, const IActor& a, const IActor& b);

    /// Whom one with these tactics goes for. Throws for those of battles that aren't played yet.
    IActor* GetEnemyByAITargetTactics(AITargetTacticsType tactics) const;

protected:
    /// Time passed: is somebody else to be fought now?
    virtual void UpdateAutoTarget(float seconds) = 0;
    /// How far it notices enemies.
    virtual float Sight() const { return std::numeric_limits<float>::max(); }
    void SetAutoTarget(IActor* target);
    IActor* Recognized(IActor* actor) const;
    /// Those whom it notices. Whom all sorters leave equal stay in the order of their distance.
    std::vector<IActor*> SortEnemies(std::initializer_list<Sorter> sorters) const;

    static constexpr float TargetSwitchDelay = 1;
    IActor& _body;
    float _targetSwitchDelayTime = 0;

private:
    std::vector<IActor*> Friends() const;
    void Sort(std::vector<IActor*>& actors, std::initializer_list<Sorter> sorters) const;
    void UpdateTargeter(IActor* target);

    Ref<IActor> _autoTarget, _lockOnTarget;
    Ref<IActor> _prevTarget;  // who knows that he is meant
    std::vector<Ref<IActor>> _targeters;
    struct Aggro {
        Ref<IActor> actor;
        int point;
        float validTime;
    };
    std::vector<Aggro> _aggros;
    std::shared_ptr<void> _lives = std::make_shared<char>();  // handlers outlast a brain that was replaced
    float _fallbackDelayTime = 0, _forbidTargetingTime = 0;
};

/// Chooses the nearest, but spreads over them; one whom the player steers only takes who comes close.
class HeroBrain : public Brain {
    using Brain::Brain;
    void UpdateAutoTarget(float seconds) override;
    IActor* Choose();
};

/// Goes for whom its tactics name. Left to itself, for the nearest that it sees, but who stands ahead seems nearer; of two as near, for
/// the one whom fewer fight.
class NpcBrain : public Brain {
public:
    using Brain::Brain;
    void WriteHabits(TreeVariables& variables) const override;

private:
    void UpdateAutoTarget(float seconds) override;
    float Sight() const override;
    IActor* Choose() const;
    float CalcDist(IActor& enemy) const;
};

}  // namespace game

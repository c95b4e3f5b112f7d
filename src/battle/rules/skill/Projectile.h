#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "battle/rules/actor/ActorSystem.h"
#include "battle/rules/skill/ActionArg.h"
#include "battle/rules/skill/Skill.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"

namespace engine {
class World;
}

namespace game {

class Projectile;

/// All that fly, in the order in which they were fired.
struct ProjectileManager {
    explicit ProjectileManager(World&) {}
    std::vector<Ref<Projectile>> Projectiles;
    int32_t LastId = 0;
};

/// Those that came of one shot by splitting, and how often they have struck: counted where their shooter is led.
struct ProjectileRicochetModule {
    int32_t id = 0;
    std::vector<Ref<Projectile>> projectiles;
    int32_t hitCount = 0;
};

/// A shooter's groups. He numbers them from 1 where he is led, and every machine knows them by that number.
class ProjectileRicochetSystem : public ActorSystem {
public:
    const std::shared_ptr<ProjectileRicochetModule>& Create();
    /// Of a group that nobody has heard of here, this is the beginning.
    const std::shared_ptr<ProjectileRicochetModule>& Get(int32_t id);

private:
    std::vector<std::shared_ptr<ProjectileRicochetModule>> modules;
    int32_t lastId = 0;
};

/// Something shot or thrown. It flies straight, along a curve or in an arc, strikes whom it meets, and then bursts, goes on to the next
/// one, or comes back. This is its course; whoever shows it hears of it by ActorEvents::ProjectileFired, and follows its object.
class Projectile : public Component {
    COMPONENT(Projectile, Component)
public:
    using Arg = ActionArg::FireProjectile;

    using Group = std::shared_ptr<ProjectileRicochetModule>;
    /// One for each shot of the action, towards what the shooter aims at. `group`: of an action whose shots split.
    static void Fire(IActor& shooter, const Arg& arg, const ActionTarget* target, Group group = nullptr);
    /// One that springs off somebody to the next, as part of a group.
    static void Spring(IActor& shooter, const Arg& arg, IActor& target, Group group, IActor& source);
    /// Whom shots that split are meant for when nobody is aimed at.
    static IActor* FindAhead(const IActor& shooter, const Arg& arg);
    void UpdateByTime(float seconds);

    const Arg& Action() const { return *_arg; }
    Event<IActor*, Vec3> Exploded;  // whom it met, if anybody, and where

    IActor* Shooter() const { return _shooter.Get(); }
    IActor* Target() const { return _target.Get(); }
    AnimationStateType FiredState() const { return _arg->State(); }
    bool IsWaitingForReturn() const { return _returnState == ReturnState::Waiting; }
    /// False unless it waits for that.
    bool StartReturn(Arg::ReturnTo type);

protected:
    void OnUpdate() override;
    void OnDestroy() override;

private:
    enum class ReturnState { None, Waiting, Returning };
    /// Whom and where it is meant for.
    struct Aim {
        IActor* target = nullptr;
        Vec3 point;
    };
    struct BounceState {
        Ref<IActor> target;
        int32_t count;
    };

    static Aim AimOf(const IActor& shooter, const Arg& arg, const ActionTarget* target);
    static void Create(IActor& shooter, const Arg& arg, const Aim& aim, float angle, Group ricochet, IActor* source);
    void Start(const Aim& aim, float angle, IActor* source);
    Vec3 DestinationOf(const Aim& aim, float angle) const;
    Vec3 AdjustHeight(Vec3 point) const;
    void BeginLeg(Vec3 dest, float maxDist, float speed);
    void BeginLeg(IActor& target, float maxDist, float speed);

    // ---- the flight ----
    bool IsGuided() const { return _arg->type == Arg::Kind::TargetingPosition && _arg->isGuided && _target; }
    bool IsFirstLeg() const { return _returnState != ReturnState::Returning && _bounceCount == 0; }
    Vec3 NextPoint(float seconds) const;
    Vec3 OnBezier(float share) const;
    Vec3 OnLoop(float share) const;
    void MoveTo(Vec3 next);
    bool HasArrived(bool& givesUp) const;
    void Arrive();

    // ---- hits ----
    bool MeetOnTheWay(Vec3 next);
    bool Meet(IActor& actor);
    void End(IActor* met, bool byWall);
    void Hit(IActor* met, bool isPenetrate);
    void Hit(IActor* met, const HitInfo& info, int32_t group, bool isExplosion);
    bool Bounce(IActor* from, bool byWall);
    IActor* FindBounceTarget(const IActor* from) const;
    bool Return(IActor* met, bool byWall);
    void Split(IActor& met);
    void Explode(IActor* met);

    int32_t _id = 0, _hitCount = 0, _bounceCount = 0, _skillType = 0;
    Ref<IActor> _shooter, _target;
    const Arg* _arg = nullptr;
    Group _ricochet;
    ReturnState _returnState = ReturnState::None;
    Vec3 _start, _dest, _dir, _control1, _control2;
    std::optional<Vec3> _turnAround;  // it flies there and back
    float _offsetY = 0, _speed = 0;
    float _elapsed = 0, _delay = 0, _returnDelay = 0;
    float _legTime = 0, _fullTime = 0;  // of this leg, and of one as long as may be
    bool _exploded = false;
    std::vector<Ref<GameObject>> _met;  // each once a leg
    std::vector<BounceState> _bounces;
};

}  // namespace game

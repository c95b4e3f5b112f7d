#pragma once

#include "battle/rules/skill/ActionArg.h"
#include "battle/rules/skill/Skill.h"
#include "engine/object/Component.h"

namespace engine {
class Collider;
}

namespace game {

class PoolingEffect;
class SoundHandle;

/// A place on the ground, or around somebody, where a skill goes on working: when it begins, in turns while it lasts, on whoever walks into
/// it, and when it ends.
class AreaOfEffect : public Component {
    COMPONENT(AreaOfEffect, Component)
public:
    static void Create(IActor& caster, const ActionArg::CreateAoE& arg);
    /// The one that an explosion leaves.
    static void Create(IActor& caster, const ActionArg::FireProjectile& arg, Vec3 position, IActor* attachTarget);
    /// Ends those that the caster made with the skill of that action; null: with any.
    static void DestroyAllOf(IActor& caster, const ActionArg::DestroyAoE* arg);

    void UpdateByTime(float seconds);
    /// `triggered`: by who came in, not by time. `forced`: the caster's animation stays.
    void End(bool forced, bool triggered);

protected:
    void OnUpdate() override;
    void OnDestroy() override;

private:
    /// What both kinds of actions say of it.
    struct Param {
        float range = 0, interval = 0, duration = 0;
        TargetType target = TargetType::Enemy;
        int32_t maxHitNo = 0;
        Vec3 colliderSize, colliderOffset;
        bool endOnLastTrigger = false, attachToTarget = false;
        AoeHeightType attachHeightType = AoeHeightType::Ground;
        const List<HitAreaData>* hitAreas = nullptr;  // null: a circle of `range`
        const List<AoEHitInfo>* hitInfos = nullptr;
        AnimationStateType startCasterState = AnimationStateType::None, endCasterState = AnimationStateType::None;
        String beginSound, progressLoopSound, endSound;
    };
    template <class Arg>
    static Param ParamOf(const Arg& arg);
    static void Create(IActor& caster, Param param, const Skill* skill, const String& look, Vec3 scale, Vec3 position,
                       IActor* attachTarget);

    void Begin(const String& look, Vec3 scale);
    std::vector<IActor*> FindTargets(TargetType target, const IActor* primary) const;
    void Follow();
    void RunHits(AoEHitExecuteType type);
    void RunHit(const AoEHitInfo& info, const IActor* primary);
    void MeetThoseWhoEnter();
    template <class Tell>
    void TellLook(const Tell& tell) const;

    Param _param;
    Ref<IActor> _caster, _attachTarget;
    int32_t _skillType = 0, _remainHitCount = 0;
    float _duration = 0, _interval = 0;
    bool _ended = false;
    Ref<PoolingEffect> _look;
    Ptr<SoundHandle> _progressLoop;
    std::vector<Ref<Collider>> _inside;
};

}  // namespace game

#pragma once

#include "battle/rules/skill/ActionArg.h"
#include "battle/rules/skill/Skill.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"

namespace engine {
class Collider;
class World;
}  // namespace engine

namespace game {

class AreaOfEffect;

/// All that are at work, in the order in which they were made.
struct AreaOfEffectManager {
    explicit AreaOfEffectManager(World&) {}
    AreaOfEffect* Find(int32_t id) const;
    std::vector<Ref<AreaOfEffect>> Areas;
    int32_t LastId = 0;
};

/// A place on the ground, or around somebody, where a skill goes on working: when it begins, in turns while it lasts, on whoever walks into
/// it, and when it ends. This is its course; whoever shows it hears of it by ActorEvents::AreaCreated.
class AreaOfEffect : public Component {
    COMPONENT(AreaOfEffect, Component)
public:
    /// `id`: as a server calls it; 0: this machine counts.
    static AreaOfEffect* Create(IActor& caster, const ActionArg::CreateAoE& arg, Vec3 position, IActor* attachTarget, int32_t id);
    static Vec3 PlaceOf(const IActor& caster, const ActionArg::CreateAoE& arg);
    /// The one that an explosion of that action leaves.
    static AreaOfEffect* Create(IActor& caster, const ActionArg::Header& arg, const AoeInfo& aoe, Vec3 position, IActor* attachTarget,
                                int32_t id);
    /// Ends those that the caster made with the skill of that action; null: with any.
    static void DestroyAllOf(IActor& caster, const ActionArg::DestroyAoE* arg);

    /// Takes away those of his own that go with him; they end without a last blow.
    static void DestroyAllAround(IActor& caster);

    void UpdateByTime(float seconds);
    int32_t Id() const { return _id; }
    /// How long it lasts from now on.
    void SetDuration(float seconds) { _duration = seconds; }
    /// From now on it goes with somebody.
    void AttachTo(IActor& target) { _attachTarget = &target; }
    /// `triggered`: by who came in, not by time. `forced`: the caster's animation stays.
    void End(bool forced, bool triggered);

    /// What its action says of how it is seen and heard.
    struct Look {
        String resourcePath = Empty;
        Vec3 scale{1, 1, 1};
        String modelName = Empty;
        AnimationStateType startState = AnimationStateType::None, endState = AnimationStateType::None;
        String beginSound = Empty, progressLoopSound = Empty, endSound = Empty;
    };
    const Look& GetLook() const { return _param.look; }
    float Range() const { return _param.range; }
    Event<> Progressed;
    Event<bool> Ended;  // by who came in, not by time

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
        Look look;
    };
    template <class Arg>
    static Param ParamOf(const Arg& arg);
    static AreaOfEffect* Create(IActor& caster, Param param, const Skill* skill, Vec3 position, IActor* attachTarget, int32_t id);

    void Begin();
    std::vector<IActor*> FindTargets(TargetType target, const IActor* primary) const;
    void Follow();
    void RunHits(AoEHitExecuteType type);
    void RunHit(const AoEHitInfo& info, const IActor* primary);
    void MeetThoseWhoEnter();

    Param _param;
    Ref<IActor> _caster, _attachTarget;
    int32_t _id = 0, _skillType = 0, _remainHitCount = 0;
    float _duration = 0, _interval = 0;
    bool _ended = false, _asksToAttach = false;
    std::vector<Ref<Collider>> _inside;
};

}  // namespace game

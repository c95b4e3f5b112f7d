#pragma once

#include <array>
#include <vector>

#include "data/SkillRecords.h"
#include "engine/object/Ref.h"

namespace game {

class IActor;
class Skill;

/// What has happened to one actor, and through him, since skills that act by themselves last asked.
///
/// They ask when all have acted. What happens meanwhile counts for the next time, so each event is seen once.
class SkillConstraintContext {
public:
    using Event = SkillConstraint_ConditionType;
    using Whom = SkillConstraint_HitPriortyType;

    void Reset();
    bool HasAnythingHappened() const { return _happened || _lastStarted; }
    int32_t Last(Event event) const { return _counters[size_t(event)].last; }
    /// Of one skill, or of one step of it: SkillTypeWithGrad.
    int32_t LastOfSkill(Event event, int32_t key) const;
    bool IsLast(Whom whom, const IActor& actor) const;
    /// `count` when so many normal hits have gathered, and they begin anew; else 0.
    int32_t ConsumeNormalHit(int32_t count);
    bool LastStarted() const { return _lastStarted; }
    float TimeElapsed() const { return _timeElapsed; }
    float NotAnyDamagedTime() const { return _notAnyDamagedTime; }

    // ---- what happens ----
    void OnHit(IActor& target, int32_t skillType, int32_t hitType, bool isCritical);
    void OnDamaged(IActor* attacker, int32_t hitType, bool isCritical, int32_t damageType);
    void OnEvaded() { Count(Event::Evaded); }
    void OnKill(const IActor& target);
    void OnDeadBroadcast(IActor& receiver, const IActor& dead);
    void OnSkillUsed(const Skill& skill) { CountSkill(Event::AnySkillUsed, Event::SkillUsed, skill); }
    void OnSkillDone(const Skill& skill) { CountSkill(Event::AnySkillDone, Event::SkillDone, skill); }
    void OnSummon(IActor& slave);
    void OnConditionGave(IActor& target, ActorConditionType type);
    void OnConditionAdded(const IActor* invoker, ActorConditionType type);
    void OnHeal(IActor& target, int32_t healCmdFlag);
    void OnUpdateByTime(float seconds);
    void OnBeginLateUpdate() { _inLateUpdate = true; }
    void OnEndLateUpdate();

    static constexpr int32_t SkillTypeWithGrad(int32_t skillType, int32_t gradIdx) { return skillType | (gradIdx + 1) << 24; }

private:
    struct Counter {
        int32_t last = 0, next = 0;
        int32_t consumableAccum = 0;
    };
    struct OfSkill {
        Event event;
        int32_t key, count;
    };
    struct Met {
        Whom whom;
        Ref<IActor> actor;
    };
    void Count(Event event);
    void CountOf(Event event, int32_t key);
    void CountSkill(Event all, Event one, const Skill& skill);
    void Meet(Whom whom, IActor& actor) { (_inLateUpdate ? _nextMet : _lastMet).push_back({whom, &actor}); }

    std::array<Counter, size_t(Event::CurAnimationState) + 1> _counters{};
    std::vector<OfSkill> _ofSkills;
    std::vector<Met> _lastMet, _nextMet;
    float _notAnyDamagedTime = 0, _timeElapsed = 0;
    bool _inLateUpdate = false, _lastStarted = false;
    bool _happened = false, _happensNext = false;  // whether there is anything in the counters
};

}  // namespace game

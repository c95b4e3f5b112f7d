#pragma once

#include <vector>

#include "data/SkillRecords.h"

namespace game {

class IActor;

/// An operation of a skill whose constraints have passed, and whom it is for.
struct SkillConstraintCheckResult {
    int32_t opIdx = 0;
    TargetType targetType = TargetType::Enemy;
    std::vector<IActor*> targets, condTargets;
    int32_t loopCnt = -1;  // how often it runs; -1: once
    bool dontCheckCooltime = false;
};

/// An operation's own waiting time, beside its skill's.
struct SkillConstraintDescr {
    explicit SkillConstraintDescr(const SkillConstraint& constraint)
        : opIdx(constraint.opIdx),
          cooltime(constraint.selfCooltime),
          cooltimeElapsed(constraint.startWithSelfCooltime ? 0 : constraint.selfCooltime),
          condType(SkillConstraint_SelfCooltimeUpdateCondType(constraint.selfCooltimeUpdateCondType)),
          condValue(constraint.selfCooltimeUpdateCondValue) {}
    int32_t opIdx;
    float cooltime, cooltimeElapsed;
    SkillConstraint_SelfCooltimeUpdateCondType condType;
    int32_t condValue;
};

struct SkillConstraintExtension {
    struct Found {
        int32_t value = 0;  // how it compares, or whether it has happened
        int32_t count = 0;  // how often
    };
    static Found CheckSkillConstraintCond(const SkillConstraint& constraint, IActor& target);
    /// Whether it is only met where something has just happened to the skill's owner.
    static bool WaitsForEvent(const SkillConstraint& constraint);
    static bool CheckSkillConstraintOp(const SkillConstraint& constraint, int32_t value);
    /// With a limit the best ones stay, without one only those that fit.
    static void ProcessHitTargets(const SkillConstraint& constraint, const IActor& body, std::vector<IActor*>& targets);
};

}  // namespace game

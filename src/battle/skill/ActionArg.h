#pragma once

#include "battle/actor/ActionTarget.h"
#include "battle/actor/AnimationState.h"
#include "battle/skill/HitArea.h"
#include "data/SkillRecords.h"
#include "engine/object/Ease.h"

namespace game {

class IActor;

enum class OriginType : int32_t { Target, Self, ReservedPosition };
enum class ShoveType : int32_t { Absolute, Relative };
enum class ShoveDirectionType : int32_t { Linear, Circular };
const EnumType* EnumNames(const OriginType*);
const EnumType* EnumNames(const ShoveType*);
const EnumType* EnumNames(const ShoveDirectionType*);

/// A value that stands in an object of its own.
struct ActionVariableFloat {
    float value = 0;
    static const RecordType Type;
};

/// One hit of something that flies or moves.
struct HitInfo {
    int32_t opIdx = 0;
    TargetType target = TargetType::None;  // None: as the action's own
    int32_t maxHitTargetNo = -1;
    List<HitAreaData> hitAreas = Empty;
    AnimationStateType targetState = AnimationStateType::None;
    float shoveDistance = 0, shoveDuration = 0;
    static const RecordType Type;
};

/// Timed steps of animations: a blow lands 0.29 s into "attack1". One object serves every actor of the model.
namespace ActionArg {

struct Condition {
    enum class Kind : int32_t { None, Charge, State, IntValue, StringValue };
    enum class Op : int32_t { None, Equal, NotEqual };
    Kind type = Kind::None;
    AnimationStateType stateVar = AnimationStateType::None;
    Op op = Op::None;
    String valueName, stringValue;
    int32_t intValue = 0;
    static const RecordType Type;
};
const EnumType* EnumNames(const Condition::Kind*);
const EnumType* EnumNames(const Condition::Op*);

struct Header {
    virtual ~Header() = default;
    String key;       // one in its action data
    String clipName;  // names the animation state
    bool disable = false;
    List<Condition> conditions = Empty;

    AnimationStateType State() const { return AnimationStateUtility::Parse(clipName.View()); }
    bool CanExecute(const IActor& body) const;
    void Execute(IActor& body) const;

    /// How far the actor reaches with it; 0 for what reaches nobody.
    virtual float GetActionRange() const { return 0; }
    virtual bool ExcludeActionRange() const { return false; }
    static const RecordType Type;

protected:
    virtual void OnExecute(IActor&) const {}
};

struct Hit : Header {
    int32_t opIdx = 0;
    int32_t applyGroupId = -1;  // who was hit in a group isn't hit in it again
    OriginType originType = OriginType::Self;
    float maxDist = 0;
    TargetType target = TargetType::Enemy;
    AnimationStateType targetState = AnimationStateType::None;
    int32_t maxTargetNo = -1;
    ShoveDirectionType shoveDirectionType = ShoveDirectionType::Circular;
    ShoveType shoveType = ShoveType::Absolute;
    float shoveDistance = 0, shoveDuration = 0;
    int32_t shoveTweenType = 0;
    List<HitAreaData> hitAreas = Empty;
    float shakeIntensity = 0, shakeDecay = 0, shakeDuration = 0;
    String effectPath;
    bool excludeActionRangeCalc = false;
    float GetActionRange() const override;
    bool ExcludeActionRange() const override { return excludeActionRangeCalc; }
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

/// Closes the last steps to the target before a blow.
struct Rush : Header {
    float maxDist = 0, speed = 10;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

struct Move : Header {
    enum class Kind : int32_t { Direction, TargetingPosition, ReservedPosition, SlavePosition, ProjectileWaitingForReturn };
    Kind type = Kind::Direction;
    float x = 0, y = 0, z = 0;
    float duration = 0, maxDist = 0;
    int32_t tweenType = 0;
    float GetActionRange() const override;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};
const EnumType* EnumNames(const Move::Kind*);

/// Looked up when an action begins, for the spot that it is aimed at.
struct ReservePosition : Header {
    TargetType target = TargetType::Enemy;
    bool useMaxDist = false;
    List<HitAreaData> targetAreas = Empty;
    float GetActionRange() const override { return HitAreaUtility::GetMaxRange(targetAreas); }
    static const RecordType Type;

protected:
    void OnExecute(IActor&) const override {}
};

struct FireProjectile : Header {
    enum class Kind : int32_t { Direction, Targeting, TargetingPosition, ReservedPosition };
    struct Shot {
        float angle = 0;
        static const RecordType Type;
    };
    Kind type = Kind::Direction;
    float speed = 10, maxDist = 0;
    int32_t applyGroupId = -1;
    String resourcePath, explosionSound;
    Vec3 localOffset, colliderSize;
    List<HitInfo> hitInfos = Empty;
    List<Shot> projectiles = Empty;
    float GetActionRange() const override { return maxDist; }
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};
const EnumType* EnumNames(const FireProjectile::Kind*);

/// Something on the ground that goes on hurting or helping whoever stands in it.
struct CreateAoE : Header {
    ActionVariableFloat range, interval, duration;
    float maxDist = 0;
    OriginType originType = OriginType::Self;
    String resourcePath;
    List<HitInfo> hitInfos = Empty;
    float GetActionRange() const override { return originType == OriginType::Self ? range.value : maxDist; }
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

struct Effect : Header {
    String resourcePath, boneName;
    bool loop = false;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

struct PlaySound : Header {
    struct Clip {
        String name;
        static const RecordType Type;
    };
    List<Clip> clips = Empty;  // one of them
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

struct ShakeCamera : Header {
    float intensity = 0, decay = 0, duration = 0;
    bool force = false;  // whoever does it
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

struct ChangeState : Header {
    String state;
    bool force = false;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

/// The end of a body that has fallen.
struct Destroy : Header {
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

/// Where an action happens: at its target, no further away than it reaches.
Vec3 GetTargetPosWithOriginType(const IActor& body, OriginType originType, float actionRange);

}  // namespace ActionArg
}  // namespace game

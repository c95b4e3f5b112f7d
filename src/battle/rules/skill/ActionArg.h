#pragma once

#include "battle/rules/actor/ActionTarget.h"
#include "battle/rules/actor/AnimationState.h"
#include "battle/rules/actor/HitArea.h"
#include "data/SkillRecords.h"
#include "data/tables/BattleTables.h"
#include "engine/object/Ease.h"
#include "engine/object/Event.h"

namespace engine {
class GameObject;
}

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

/// Another resource for some costumes.
struct CostumeResourcePathInfo {
    struct Unit {
        int32_t costumeType = 0;
        String resourcePath = Empty;
        static const RecordType Type;
    };
    List<Unit> units;
    String For(int32_t costumeType, const String& defaultResourcePath) const;
    static const RecordType Type;
};

namespace ActionArg {
struct ShowWarningMark;
}

/// A warning mark that is shown.
struct WarningInfo {
    const ActionArg::ShowWarningMark* arg = nullptr;
    Vec3 pos, dir;
    float radius = 0, length = 0, duration = 0;
};

/// One hit of something that flies or moves.
struct HitInfo {
    int32_t opIdx = 0;
    TargetType target = TargetType::None;  // None: as the action's own
    int32_t maxHitTargetNo = -1;
    List<HitAreaData> hitAreas = Empty;
    AnimationStateType targetState = AnimationStateType::None;
    float shoveDistance = 0, shoveDuration = 0;
    ShoveType shoveType = ShoveType::Absolute;
    int32_t shoveTweenType = 0;
    static const RecordType Type;
};

/// What happens to those whom something passes on its way.
struct PenetrateInfo {
    bool enabed = false;  // so in the data
    int32_t maxNo = -1, applyGroupId = -1;
    List<HitInfo> hitInfos = Empty;
    /// Of the hit with that number; the last one goes on.
    const HitInfo* HitAt(int32_t hitCount) const;
    static const RecordType Type;
};

struct ShakeInfo {
    bool disabled = false;
    float intensity = 0.1f, decay = 0.001f, duration = 0.1f;
    bool force = false;  // whoever does it
    static const RecordType Type;
};

enum class AoEHitExecuteType : int32_t { Begin, Progress, End, Trigger };
const EnumType* EnumNames(const AoEHitExecuteType*);
enum class AoeHeightType : int32_t { Ground, Center };
const EnumType* EnumNames(const AoeHeightType*);
struct AoEHitInfo {
    AoEHitExecuteType executeOption = AoEHitExecuteType::Begin;
    int32_t opIdx = 0;
    TargetType target = TargetType::Enemy;
    int32_t maxTargetNo = -1;
    AnimationStateType damageStateType = AnimationStateType::None;
    float shoveDistance = 0, shoveDuration = 0;
    int32_t shoveTweenType = 0;
    bool shakeEnable = false;
    float shakeIntensity = 0.1f, shakeDecay = 0.001f, shakeDuration = 0.1f;
    bool shakeForce = false;
    static const RecordType Type;
};
/// What follows once somebody was hit: an operation of the skill, done to whoever stands in its areas.
struct HitSuccessInfo {
    bool useHitSuccessInfo = false;
    int32_t opIdx = 0, applyGroupId = -1;
    TargetType target = TargetType::Enemy;
    int32_t maxTargetNo = -1;
    List<HitAreaData> targetAreas = Empty;
    static const RecordType Type;
};

enum class ColorCorrectionCameraType : int32_t { Main, Focus };
const EnumType* EnumNames(const ColorCorrectionCameraType*);
/// Other colours for the whole picture where something bursts.
struct ColorCorrectionInfo {
    bool enabled = false;
    int32_t lutTextureIndex = 0, maskTextureIndex = -1;  // in the ShaderConfigTable
    float blendAmount = 0;                               // what is left of the picture's own colours
    float fadeInDuration = 0.5f, fadeOutDuration = 0.5f, duration = 1;
    ColorCorrectionCameraType targetCameraType = ColorCorrectionCameraType::Main;
    static const RecordType Type;

    /// For whoever shows it.
    static inline Event<const ColorCorrectionInfo&> Burst;
};

/// A curve as authors write it.
struct CustomKeyFrame {
    float time = 0, value = 0, inTangent = 0, outTangent = 0;
    static const RecordType Type;
};
Curve ConvertToAnimationCurve(const List<CustomKeyFrame>& keyFrames);

/// Lights somebody's edges for a moment. Types beyond 1 light nothing.
void ShowRim(IActor& actor, int32_t rimType, Color color, float duration);

/// The area that an explosion leaves.
struct AoeInfo {
    bool enabled = false;
    ActionVariableFloat range{1}, interval{1}, duration{1};
    String resourcePath = Empty;
    Vec3 resourceScale{1, 1, 1};
    List<AoEHitInfo> hitInfos = Empty;
    TargetType target = TargetType::Enemy;
    bool attachToTarget = false;
    AoeHeightType attachHeightType = AoeHeightType::Ground;
    Vec3 colliderSize{1, 0, 1}, colliderOffset;
    int32_t maxHitNo = 0;
    bool endOnLastTrigger = false;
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

enum class ExplosionHeight : int32_t { Default, Ground };
const EnumType* EnumNames(const ExplosionHeight*);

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
    HitSuccessInfo hitSuccessInfo;
    String effectPath;
    Vec3 effectScale{1, 1, 1};
    ActorStackType selfEffectReqStackType = ActorStackType::None;  // without so many of these nothing is seen at himself
    int32_t selfEffectReqStackNum = 0;
    String selfEffectPath;
    Vec3 selfEffectScale{1, 1, 1};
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
    bool lookTargetPos = false;  // he turns to where he goes; always where that is somebody's or something's place
    float lookRotation = 0;      // degrees to the side of it
    Vec3 targetOffset;           // from a place that he goes to, seen from where he stands
    int32_t tweenType = 0;
    TargetType target = TargetType::Enemy;
    int32_t applyGroupId = -1;
    List<HitInfo> hitInfos = Empty;     // where it ends
    Vec3 colliderSize, colliderOffset;  // of what strikes on the way; zero: nobody is touched
    PenetrateInfo penetrate;
    bool ignoreTargetActorRadius = false;  // into the one whom he follows, not up to him
    AnimationStateType endStateType = AnimationStateType::None;
    AoeInfo aoe;  // this and the rest where it ends, or where he strikes somebody
    String explosionResourcePath = Empty, explosionSound = Empty;
    ExplosionHeight explosionEffectHeightType = ExplosionHeight::Default;
    ShakeInfo shake;
    ColorCorrectionInfo colorCorrection;
    float GetActionRange() const override;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};
const EnumType* EnumNames(const Move::Kind*);

/// Gathers strength before a blow.
struct Charge : Header {
    AnimationStateType nextState = AnimationStateType::None;
    float maxTime = 0;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

/// From one enemy to the next, a blow at each.
struct Flash : Header {
    enum class Kind : int32_t { Sequential, OneShot };
    Kind flashType = Kind::Sequential;
    TargetType target = TargetType::Enemy;
    List<HitAreaData> targetAreas = Empty;
    List<AnimationStateType> attackStateTypes = Empty;
    AnimationStateType failStateType = AnimationStateType::Stay1;
    String resourcePath = Empty;  // seen where he was, when it is a single leap
    float GetActionRange() const override { return HitAreaUtility::GetMaxRange(targetAreas); }
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};
const EnumType* EnumNames(const Flash::Kind*);

/// Holds some, and works on them again and again as long as the animation lasts.
struct Absorb : Header {
    int32_t opIdx = 0;
    float delay = 0;
    ActionVariableFloat duration{2};
    AnimationStateType nextState = AnimationStateType::None;
    String boneName = Empty, resourcePath = Empty;        // what is drawn from them, and where to
    float pathSpeed = 0, followSpeed = 0;                 // units a second
    List<CustomKeyFrame> xCurve = Empty, yCurve = Empty;  // how its way bends, aside and up
    int32_t rimType = 0;
    float rimDuration = 0;
    Color rimColor{0, 0, 0, 0};               // in which they light up each time
    String targetEffectResourcePath = Empty;  // on each for as long as he is held
    float targetEffectOffset = 0;             // from his middle towards who draws
    TargetType target = TargetType::Enemy;
    int32_t maxTargetNo = 1;
    List<HitAreaData> targetAreas = Empty;
    float GetActionRange() const override { return HitAreaUtility::GetMaxRange(targetAreas); }
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};
/// Draws some into himself, and they are gone.
struct Swallow : Header {
    int32_t opIdx = 0;
    TargetType target = TargetType::Enemy;
    int32_t maxTargetNo = 1;
    ActionVariableFloat speed{5};
    List<HitAreaData> targetAreas = Empty;
    AnimationStateType nextState = AnimationStateType::None;
    String boneName = Empty;
    float spinRange = 0.1f, spinSpeed = 360, rotateSpeed = 360;  // they whirl on their way, degrees a second
    List<CustomKeyFrame> curve = Empty;                          // the share of the way by the share of the time; evenly without
    float minScale = 0.8f;                                       // the share of their size that they lose
    float GetActionRange() const override { return HitAreaUtility::GetMaxRange(targetAreas); }
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

/// Looked up when an action begins, for the spot that it is aimed at.
struct ReservePosition : Header {
    TargetType target = TargetType::Enemy;
    bool useMaxDist = false;        // as far as it reaches, in that direction
    bool adjustMovablePos = false;  // no further than one can go there
    List<HitAreaData> targetAreas = Empty;
    float GetActionRange() const override { return HitAreaUtility::GetMaxRange(targetAreas); }
    static const RecordType Type;

protected:
    void OnExecute(IActor&) const override {}
};

struct FireProjectile : Header {
    enum class Kind : int32_t { Targeting, Direction, TargetingPosition, ReservedPosition };
    enum class Path : int32_t { Linear, Bezier, Parabola };
    enum class DestHeight : int32_t { Center, Ground, Fixed };
    enum class PostArrive : int32_t { Explosion, Bounce, Return };
    enum class BouncePriority : int32_t { NearTarget, FarTarget };
    enum class ReturnTo : int32_t { None = -1, StartPos, Shooter, TargetWithStack, Disappear };
    struct Shot {
        float angle = 0;
        static const RecordType Type;
    };
    /// Splits towards others wherever it hits.
    struct RicochetInfo {
        bool enabled = false;
        int32_t maxHitNo = 0, maxProjectileNo = 0, splitNo = 0;
        static const RecordType Type;
    };
    struct BounceInfo {
        int32_t maxBounceNo = 1, bounceNoPerTarget = 1;
        float bounceRange = 5, bounceSpeed = 5;
        BouncePriority priorityType = BouncePriority::NearTarget;
        static const RecordType Type;
    };
    struct ReturnInfo {
        ReturnTo type = ReturnTo::StartPos, subType = ReturnTo::None;
        float maxDist = 0, speed = 0, delay = 0;
        int32_t intValue = 0;
        static const RecordType Type;
    };
    struct SummonInfo {
        bool enabled = false;
        int32_t opIdx = 0, selfOpIdx = -1;
        float range = 0;
        bool allowOverlap = false;
        AnimationStateType startState = AnimationStateType::None;
        String effectPath = Empty;
        int32_t rimType = 0;
        float rimDuration = 0;
        Color rimColor{0, 0, 0, 0};  // in which they shine as they come
        static const RecordType Type;
    };
    Kind type = Kind::Direction;
    PostArrive postArriveType = PostArrive::Explosion;
    int32_t applyGroupId = 0;
    TargetType target = TargetType::Enemy;
    bool isGuided = false;
    float guideFinishWeight = 0;  // share of its planned time after which it gives up; 0: never
    float maxDist = 5, delay = 0, speed = 5, angle = 0;
    List<Shot> projectiles = Empty;
    List<HitInfo> hitInfos = Empty;
    String resourcePath = Empty;
    CostumeResourcePathInfo costumeResourcePathInfo;
    String boneName = Empty;
    Vec3 localOffset;
    Path movementType = Path::Linear;
    DestHeight destHeightType = DestHeight::Fixed;
    Vec3 controlPoint1, controlPoint2;
    float parabolaHeight = 4;
    bool lookParabolaMoveDirection = false;
    bool alignToShooterDir = false;  // its particles lie the way it is fired
    Vec3 colliderSize{1, 0, 1}, colliderOffset;
    ExplosionHeight explosionEffectHeightType = ExplosionHeight::Default;
    String explosionSound = Empty;
    ShakeInfo shake;
    ColorCorrectionInfo colorCorrection;
    HitSuccessInfo hitSuccessInfo;
    PenetrateInfo penetrate;
    RicochetInfo ricochet;
    AoeInfo aoe;
    SummonInfo summon;  // who comes where it bursts
    BounceInfo bounceInfo;
    ReturnInfo returnInfo;
    float GetActionRange() const override { return maxDist; }
    Vec3 GetStartPosition(const GameObject& launcher) const;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};
const EnumType* EnumNames(const FireProjectile::Kind*);
const EnumType* EnumNames(const FireProjectile::Path*);
const EnumType* EnumNames(const FireProjectile::DestHeight*);
const EnumType* EnumNames(const FireProjectile::PostArrive*);
const EnumType* EnumNames(const FireProjectile::BouncePriority*);
const EnumType* EnumNames(const FireProjectile::ReturnTo*);

/// Calls back what waits where it has flown.
struct ReturnProjectile : Header {
    AnimationStateType firedState = AnimationStateType::None;
    FireProjectile::ReturnTo returnType = FireProjectile::ReturnTo::None;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

/// Something on the ground that goes on hurting or helping whoever stands in it.
struct CreateAoE : Header {
    float maxDist = 0;
    ActionVariableFloat range{1}, interval{1}, duration{1};
    String resourcePath = Empty;
    Vec3 resourceScale{1, 1, 1};
    String modelName = Empty;  // a figure stands there in place of an effect
    AnimationStateType startStateType = AnimationStateType::None, endStateType = AnimationStateType::None;
    AnimationStateType endCasterState = AnimationStateType::None;
    OriginType originType = OriginType::Target;
    Vec3 offset;
    bool useCustomHitAreas = false;
    List<HitAreaData> hitAreas = Empty;
    List<AoEHitInfo> hitInfos = Empty;
    String beginSound = Empty, progressLoopSound = Empty, endSound = Empty;
    TargetType target = TargetType::Enemy;
    bool attachToTarget = false;
    AoeHeightType attachHeightType = AoeHeightType::Ground;
    Vec3 colliderSize{1, 0, 1}, colliderOffset;
    int32_t maxHitNo = 0;
    bool endOnLastTrigger = false;
    float GetActionRange() const override;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

/// Takes areas away that the actor has made: those of the same skill, or all.
struct DestroyAoE : Header {
    bool checkAll = false;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

/// Shows where a blow is about to land.
struct ShowWarningMark : Header {
    enum class Shape : int32_t { Circle, Line };
    enum class Origin : int32_t { Self, ReservedPosition };
    Shape type = Shape::Circle;
    WarningMarkEffectType eftType = WarningMarkEffectType::Default;
    Origin originType = Origin::Self;
    float range = 1;  // radius of a circle, width of a line
    float length = 0;
    Vec3 offset;
    float rot = 0;       // degrees
    float duration = 2;  // to which the skill's charge time is added
    bool centerAligned = false, dontRemoveOnSkillDone = false, dontRender = false;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};
const EnumType* EnumNames(const ShowWarningMark::Shape*);
const EnumType* EnumNames(const ShowWarningMark::Origin*);

/// His great moment begins, for as long as the animation lasts or until EndFocusTime.
struct BeginFocusTime : Header {
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};
struct EndFocusTime : Header {
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

struct ChangeState : Header {
    String state;
    ActionVariableFloat delay;  // seconds into the present state
    bool force = false;
    // ---- where the skill needs a stack that he has too few of ----
    int32_t reqStackCount = 0;
    String stateIfNoReqStack;
    bool ignoreIfNoReqStack = false;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;

private:
    /// Of the stack that the skill asks for; 0 where it asks for none.
    int32_t GetStackCount(const IActor& body) const;
};

/// Draws a number on which conditions of later steps depend.
struct Random : Header {
    int32_t min = 0, max = 0;  // without max
    String storeResult;        // its name on the actor's blackboard
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

/// Brings others who fight for him.
struct Summon : Header {
    int32_t opIdx = 0, selfOpIdx = -1;
    float maxDist = 1;
    float range = 0;  // of the circle on which they stand
    AnimationStateType startState = AnimationStateType::None;
    String effectPath = Empty;
    int32_t rimType = 0;
    float rimDuration = 0;
    Color rimColor{0, 0, 0, 0};  // in which they shine as they come
    float GetActionRange() const override { return maxDist; }
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};
/// Has all whom he has summoned do something at once.
struct ExecuteSlave : Header {
    AnimationStateType skillState = AnimationStateType::None;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};
struct DestructSlave : Header {
    bool noEffectOnDie = false;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};
struct SelfDestruct : Header {
    bool noEffectOnDie = false;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

/// From here on the skill can be broken off.
struct Cancelable : Header {
    String endState;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};
/// Makes a step of another skill ready.
struct SetGradation : Header {
    String targetState;
    int32_t gradationIdx = 0;  // from 1; 0: from the beginning; -1: the one after that which would come now
    bool invalidateCooltime = false;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

/// The end of a body that has fallen.
struct Destroy : Header {
    String dissolve = "die";
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override;
};

/// Where an action happens: at its target, no further away than it reaches.
Vec3 GetTargetPosWithOriginType(const IActor& body, OriginType originType, float actionRange);

}  // namespace ActionArg
}  // namespace game

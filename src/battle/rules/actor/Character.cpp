/*
 * Moves, turns and ends an actor. UpdateByTime carries on a turn begun by LookAt and counts down a
 * delayed removal. Dead marks him and tells the others, which Revive can undo; DestroyActor is
 * final and leads to Leave, at once, after its delay, or earlier if the object is disabled or
 * destroyed. _didDead, _destroyed and _left keep repeated calls from doing this work twice.
 */
#include "battle/rules/actor/Character.h"

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/actor/StackCmds.h"
#include "battle/rules/ground/PathFinder.h"
#include "data/BalanceManager.h"
#include "data/StageRecords.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(Character)

namespace {

/// Between two directions on the ground, in degrees.
float AngleBetween(Quat rotation, Vec3 direction) {
    // Rounding can bring the product slightly above 1, where Acos has no result.
    return exact::Acos(Clamp(Dot(Rotate(rotation, {0, 0, 1}), direction), -1, 1)) * 180 / Pi;
}

}  // namespace

void Character::UpdateByTime(float seconds) {
    IActor::UpdateByTime(seconds);
    if (_doingLookAt) {
        const float angle = AngleBetween(Object().Rotation(), _lookDir);
        // The time limit ends a turn that doesn't get there, for instance because something else
        // keeps rotating him. Angles up to 0.5 also never reach the division below.
        if (_lookElapsed > 1.5f || angle <= 0.5f) {
            _doingLookAt = false;
        } else {
            // At 120 degrees a second, a step of 0.02 s covers 2.4 of 90 remaining degrees, a
            // share of about 0.027. The limit of 1 prevents turning too far.
            Object().SetRotation(Slerp(Object().Rotation(), LookRotation(_lookDir), std::min(1.0f, _lookRotSpeed * seconds / angle)));
            _lookElapsed += seconds;
        }
    }
    // Counts only from 0 upwards, so -1 stays untouched. A delay of 0.03 s ends in the second step
    // of 0.02 s.
    if (_destroyDelay >= 0 && (_destroyDelay -= seconds) <= 0) Leave();
}

void Character::OnCreate() { ModelData().SetupColliders(); }

void Character::SetPosition(Vec3 position) {
    Object().SetPosition({position.x, PathFinder::GetBottomHeight(position) + _flyHeight, position.z});
}
void Character::SetFlyHeight(float height) {
    _flyHeight = height;
    SetPosition(Position());
}

Vec3 Character::CenterPos() const {
    const GameObject* spine = ModelData().Spine();
    return spine ? spine->Position() : Position() + Vec3{0, Object().LocalScale().x * Height() * 0.5f, 0};
}

// With a turnSpeed of 360 and an animation speed of 1, 90 degrees are turned at 540 a second and
// 180 at 1080: a sixth of a second for both.
void Character::LookAt(Vec3 position, bool force) {
    const Vec3 way = (position - Position()) * Vec3{1, 0, 1};
    // Too near to give a direction; a turn already under way goes on.
    if (Length(way) <= 0.001f) return;
    _doingLookAt = false;
    const Vec3 direction = Normalized(way);
    if (force) {
        Object().SetRotation(LookRotation(direction));
    } else if (Object().IsActive()) {
        // The same time whatever the angle.
        _lookRotSpeed = ModelData().turnSpeed * AnimationSystem().Speed() * AngleBetween(Object().Rotation(), direction) / 180 * 3;
        _lookDir = direction;
        _lookElapsed = 0;
        _doingLookAt = true;
    }
}
void Character::SetAngle(float degrees) {
    _doingLookAt = false;
    Object().SetLocalAngles({0, degrees, 0});
}
bool Character::HasState(AnimationStateType type) const { return ModelData().HasState(type); }

/// A rate of the actor within the game's limits, in percent.
static float RateOf(const Character& actor, ActorAbilityType type, float BattleBalanceData::* least, float BattleBalanceData::* most) {
    const BattleBalanceData* data = BalanceManager::GetBattleBalanceData();
    // Without balance data the rate is 0, which leaves the callers' speed and delay unchanged.
    return data ? Clamp(actor.Parameter().GetFinalAbility(type), data->*least, data->*most) : 0;
}
float Character::MoveSpeed() const {
    const float rate = RateOf(*this, ActorAbilityType::MoveSpdRate, &BattleBalanceData::minMoveSpdRate, &BattleBalanceData::maxMoveSpdRate);
    const float speed = ModelData().moveSpeed * (1 + rate / 100);
    return AnimationSystem().WalkingState() == AnimationWalkingState::Walking ? speed * 0.5f : speed;
}
float Character::GetAttackDelay(AnimationStateType state) const {
    float delay = ModelData().attackDelay;
    // Others than heroes don't strike again before their animation has had its length.
    if (!Parameter().IsHero()) delay = std::max(delay, ModelData().GetAnimationLength(state));
    const float rate = RateOf(*this, ActorAbilityType::AtkSpdRate, &BattleBalanceData::minAtkSpdRate, &BattleBalanceData::maxAtkSpdRate);
    // A rate of 100 halves the delay and -50 makes it half as long again. Dividing keeps it above
    // 0 however high the rate.
    return rate > 0 ? delay / (rate / 100 + 1) : delay - delay * rate / 100;
}

/// Some grow stronger with each whom they have beaten.
static void CountKill(IActor& killer, const IActor& victim) {
    constexpr int32_t NoLimit = -1;
    constexpr float Endless = -1;
    const ActorStackType type = victim.ActorType == ActorType::Hero  ? ActorStackType::HeroKillStack
                                : victim.ActorType == ActorType::Npc ? ActorStackType::MonsterKillStack
                                                                     : ActorStackType::None;
    if (type != ActorStackType::None) killer.Exec(&AddStackCmd::Create(killer, killer, type, ActorStackTag::None, 1, NoLimit, Endless));
}
void Character::Dead(IActor* killer) {
    if (_didDead || AINoDead) return;
    if (killer && !IsFixture()) CountKill(*killer, *this);
    // Set before anybody is told, so that a listener who calls Dead again changes nothing.
    _didDead = true;
    Events().Died(*this, killer);
    ActorManager::Instance().ActorDied(*this);
    if (killer) killer->Events().Kill(*killer, *this);
}
void Character::Revive(float hp) {
    if (!_didDead || _destroyed) return;
    _didDead = false;
    SetCurHp(hp);
    Events().Revived(*this);
    ActorManager::Instance().ActorRevived(*this);
}

void Character::DestroyActor(float delay) {
    // While a removal is counting down, another delay is ignored, but a call without delay still
    // removes him at once.
    if (_destroyed && (delay > 0 || _destroyDelay < 0)) return;
    _destroyed = _didDead = true;
    if (delay > 0) _destroyDelay = delay;
    else Leave();
}
void Character::Leave() {
    _destroyDelay = -1;
    if (_left) return;
    _left = true;
    ActorManager::RemoveActor(*this);
    Events().Destroyed(*this);
    // OnDestroy comes here too, when the object is already going. Cutscene actors leave the battle
    // but keep their object.
    if (!Object().IsDying() && !HasTag(CutsceneActor)) Object().Destroy();
}

void Character::OnDisable() {
    if (_destroyDelay >= 0) Leave();
}
void Character::OnDestroy() {
    _destroyed = _didDead = true;
    Leave();
}

}  // namespace game

#include "battle/show/camera/GameCameraStrategy.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/fog/FogOfWar.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraArea.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/CameraTarget.h"
#include "battle/show/screen/ModeLook.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace game {

void GameCameraStrategy::Reset() {
    _eyeGlide.running = _targetGlide.running = false;
    _follows = false;
    _last.eye = camera.Eye().Object().Position();
}

void GameCameraStrategy::SetEase(float easeDuration, int32_t easeType, float targetEaseDuration, int32_t targetEaseType) {
    _eyeGlide = {true, 0, easeDuration, easeType, {}};
    _targetGlide = {true, 0, targetEaseDuration, targetEaseType, {}};
}

void GameCameraStrategy::ChangeCameraArea(const CameraConfig& config) {
    if (const CameraConfig* left = Context().Config()) {
        const CameraConfig& how = left->isStartCamera ? *left : config;
        SetEase(how.easeDuration, how.easeType, how.targetEaseDuration, how.targetEaseType);
    }
    Context().SetCameraConfig(&config);
}

Vec3 GameCameraStrategy::FollowedPoint() {
    const GameObject* forced = camera.ForcedCameraTarget.Get();
    const CameraTarget* followed = forced ? nullptr : Context().Followed();
    if (forced || followed) camera.Center = (forced ? *forced : followed->Object()).Position();
    IActor* fighter = followed ? WhoFightsWithout(followed->Object().Get<IActor>()) : nullptr;
    if (fighter != _watched.Get()) {
        _watched = fighter;
        _targetGlide = {true, 0, fighter ? 1.2f : 0.4f, int32_t(CameraEaseType::easeInOutQuad), {}};
    }
    const IActor* leader = followed ? followed->Object().Get<IActor>() : nullptr;
    _wide = 1;
    if (!leader) return camera.Center;
    const bool hasOwnFrame = Stage::CurrentMode().Type == GameModeType::WorldBoss;  // RoomForBoss
    if (!hasOwnFrame && !CameraController::isPlayerAiming())
        _clear.Update(camera.Eye(), fighter ? *fighter : *leader, camera.GetWorld().Clock().delta);
    if (fighter) return BesideLeader(*fighter, *leader) + _clear.Aside();
    const Vec3 looked = camera.Center + RoomForFoes(*leader) + RoomForBoss(*leader);
    return looked + RoomForNamed(*leader, looked) + _clear.Aside();
}

/// The picture has its room on the side from where foes come. Those who got behind the leader would stand under the buttons, and those at
/// whom an archer shoots from afar under the list.
Vec3 GameCameraStrategy::RoomForFoes(const IActor& leader) const {
    constexpr float Near = 7, Far = 9, Behind = 0.5f, Share = 0.7f, Most = 2, FreeAhead = 4.2f, MostAhead = 3;
    const Vec3 right = Normalized(Rotate(camera.Eye().Object().Rotation(), {1, 0, 0}) * Vec3{1, 0, 1});
    float behind = 0, ahead = 0, nearest = Far;
    for (const Ref<IActor>& foe : ActorManager::Instance().Actors()) {
        if (!foe || foe->IsDead() || !foe->IsEnemyOf(leader) || ActorTypeUtil::IsNonCharacterType(foe->ActorType)) continue;
        if (!FogOfWar::VisibleManager::ShowsToPlayer(*foe)) continue;  // the picture would tell where he hides
        const Vec3 away = foe->Position() - leader.Position();
        const float distance = Length(away), aside = Dot(away, right);
        if (distance < Near) behind = std::max(behind, aside);
        if (distance < nearest) nearest = distance, ahead = -aside;
    }
    return right * (std::clamp((behind - Behind) * Share, 0.0f, Most) - std::clamp(ahead - FreeAhead, 0.0f, MostAhead));
}

static const IActor* GreatBoss() {
    if (Stage::CurrentMode().Type != GameModeType::WorldBoss || !ActorManager::HasInstance()) return nullptr;
    return ActorManager::Instance().FindActorByFilter([](const IActor& actor) { return actor.ActorName == "$boss"; });
}

/// A great boss is seen with his head, which would lie behind his life bar: the picture looks ahead of the leader, towards him.
Vec3 GameCameraStrategy::RoomForBoss(const IActor& leader) const {
    constexpr float Share = 0.6f, Most = 4;
    const IActor* boss = GreatBoss();
    if (!boss || boss->IsDead()) return {};
    const Vec3 ahead = Normalized(Rotate(camera.Eye().Object().Rotation(), {0, 0, -1}) * Vec3{1, 0, 1});
    const float away = Dot(boss->Position() - leader.Position(), ahead);
    return ahead * std::clamp((away + boss->Height() / 2) * Share, 0.0f, Most);
}

/// A named foe is in the picture, whoever is led: it looks towards him as far as the leader stays in it, and shows more where both don't
/// fit.
Vec3 GameCameraStrategy::RoomForNamed(const IActor& leader, Vec3 looked) {
    // Shares of the picture: around lie the list, his life and the buttons. What is near lies lower than its share.
    constexpr float Left = 0.66f, Right = 0.5f, Far = 0.5f, Near = 0.42f, Widest = 1.35f;
    const IActor* foe = CameraContext::NamedFoeOf(leader);
    const CameraConfig* config = Context().Config();
    if (!foe || !config || foe == GreatBoss()) return {};
    const SceneCamera& eye = camera.Eye();
    const Vec3 middle = config->GetCameraTargetPos(looked), back = Context().GetCameraPos({});
    const float half = config->GetFov(CameraDistanceModeType::Default) * Pi / 360;
    const float high = Length(back) * exact::Sin(half) / exact::Cos(half);
    struct Way {
        Vec3 axis;
        float room, back;  // to either end of it
    };
    const auto along = [&eye](Vec3 axis) { return Normalized(Rotate(eye.Object().Rotation(), axis) * Vec3{1, 0, 1}); };
    const float wide = high * eye.Aspect(), deep = high * Length(back) / back.y;
    const Way ways[] = {{along({1, 0, 0}), wide * Right, wide * Left}, {along({0, 0, -1}), deep * Far, deep * Near}};
    for (const Way& way : ways)
        _wide = std::clamp(std::abs(Dot(foe->Position() - leader.Position(), way.axis)) / (way.room + way.back), _wide, Widest);
    Vec3 moved;
    for (const Way& way : ways) {
        const float room = way.room * _wide, behind = way.back * _wide, foeAt = Dot(foe->Position() - middle, way.axis);
        const float leaderAt = Dot(leader.Position() - middle, way.axis), beyond = foeAt - std::clamp(foeAt, -behind, room);
        if (beyond != 0) moved = moved + way.axis * std::clamp(beyond, leaderAt - room, leaderAt + behind);
    }
    return moved;
}

IActor* GameCameraStrategy::WhoFightsWithout(IActor* leader) {
    constexpr float Patience = 2, InReach = 12, Far = 6;
    constexpr float Newcomer = 10;  // seconds, in which he looks for the hero who is his
    const bool idle = leader && !leader->IsDead() && !CameraController::isPlayerAiming() && !leader->AnimationSystem().IsMoving() &&
                      leader->AnimationSystem().CurState() == AnimationStateType::Stay1;
    _idle = idle ? _idle + camera.GetWorld().Clock().delta : 0;
    _hasBeenLed = _hasBeenLed || (leader && leader->ControlSystem().HasUserCommand());
    if (_idle < (_hasBeenLed ? Patience : Newcomer) || !leader->HasGroup()) return nullptr;
    const auto fights = [&](const IActor* actor) {
        if (!actor || actor == leader || actor->IsDead()) return false;
        const IActor* foe = actor->AISystem().GetTarget(true);
        return foe && !foe->IsDead() && foe->IsEnemyOf(*actor) && Length(foe->Position() - actor->Position()) < InReach &&
               Length(foe->Position() - leader->Position()) > Far;
    };
    // Between two waves he is still the one to look at.
    _sinceFight = fights(_watched.Get()) ? 0 : _sinceFight + camera.GetWorld().Clock().delta;
    if (_watched && !_watched->IsDead() && _sinceFight < Patience) return _watched.Get();
    IActor* nearest = nullptr;
    for (const Ref<IActor>& one : leader->Group().Actors())
        if (fights(one.Get()) &&
            (!nearest || Length(one->Position() - leader->Position()) < Length(nearest->Position() - leader->Position())))
            nearest = one.Get();
    if (nearest) _sinceFight = 0;
    return nearest;
}

Vec3 GameCameraStrategy::BesideLeader(const IActor& fighter, const IActor& leader) {
    constexpr float Edge = 0.16f, Kept = 0.1f;  // shares of the picture, beyond which lie list and buttons; who is in it isn't lost at once
    const IActor* foe = fighter.AISystem().GetTarget(true);
    const Vec3 between = Lerp((foe ? *foe : fighter).Position(), leader.Position(), 0.5f);
    const Vec3 moves = Context().Config()->GetCameraTargetPos(between) - _last.target;
    const Vec2 seen = camera.Eye().FromWorld(leader.Position() - moves);
    const float edge = _seesLeader ? Kept : Edge;
    const bool fits = seen.x > edge && seen.x < 1 - edge && seen.y > edge && seen.y < 1 - edge;
    if (std::exchange(_seesLeader, fits) != fits) _targetGlide = {true, 0, 1.2f, int32_t(CameraEaseType::easeInOutQuad), {}};
    return fits ? between : fighter.Position();
}

/// Before a great boss one listens from close by: he is the one who is heard.
static Vec3 EarOf(Vec3 target) {
    constexpr float Share = 0.7f;
    const IActor* boss = GreatBoss();
    return boss ? Lerp(target, boss->Position(), Share) : target;
}

void GameCameraStrategy::UpdateCamera() { UpdateView(FollowedPoint()); }

/// In his great moment one sees him and whom he means: the camera comes closer and looks ahead of him.
const IActor* GameCameraStrategy::WhoHasHisMoment() const {
    const IActor* actor = camera.ForcedCameraTarget ? camera.ForcedCameraTarget->Get<IActor>() : nullptr;
    return actor && ActorManager::Instance().IsInFocusTime(*actor) ? actor : nullptr;
}

/// Both fill the picture: the nearer they stand to each other, the closer it comes.
GameCameraStrategy::Moment GameCameraStrategy::FrameMoment(const IActor& star) {
    constexpr float Ahead = 1.5f, Near = 3, Far = 9, Closest = 0.66f, Widest = 0.86f;
    const IActor* foe = star.AISystem().GetTarget(true);
    const Vec3 way = foe ? (foe->Position() - star.Position()) * Vec3{1, 0, 1} : star.Forward() * (2 * Ahead);
    const float apart = Length(way), share = std::clamp((apart - Near) / (Far - Near), 0.0f, 1.0f);
    return {way * (apart > Far ? Far / apart / 2 : 0.5f), Lerp(Closest, Widest, share)};
}

std::optional<float> GameCameraStrategy::Glide::Step(float seconds, Vec3 last) {
    if (!running) return {};
    if (duration <= 0) {
        running = false;
        return {};
    }
    if (time <= 0) from = last;
    time = std::min(time + seconds, duration);
    running = time < duration;
    return CameraConfig::Ease(time / duration, type);
}

Vec3 GameCameraStrategy::CalcCameraTargetPos(Vec3 last, Vec3 wanted, float seconds) const {
    return Lerp(last, wanted, std::clamp(CameraConfig::FollowTargetSpeed * seconds, 0.0f, 1.0f));
}

void GameCameraStrategy::UpdateView(Vec3 followed) {
    const CameraConfig* config = Context().Config();
    if (!config) return;
    const WorldClock& clock = camera.GetWorld().Clock();
    const float seconds = ModeLook::Current().ignoreTimeScaleForCameraAnimation ? clock.unscaledDelta : clock.delta;
    constexpr float ZoomSpeed = 5, Wide = 1.15f;  // a great boss takes more room than a hero
    const IActor* star = WhoHasHisMoment();
    const Moment moment = star ? FrameMoment(*star) : Moment{{}, GreatBoss() ? Wide : std::max(_wide, _clear.Wide())};
    _zoom = Lerp(_zoom, moment.zoom, std::min(1.0f, ZoomSpeed * clock.unscaledDelta));
    if (camera.ShouldUpdateFov()) camera.Eye().fieldOfView = config->GetFov(CameraDistanceModeType::Default) * _zoom;

    Vec3 target = _override ? _override->target : config->GetCameraTargetPos(followed);
    if (star && !_override) target = followed + moment.ahead + Vec3{0, target.y - followed.y, target.z - followed.z};
    if (const auto share = _targetGlide.Step(seconds, _last.target)) target = Lerp(_targetGlide.from, target, *share);
    if (_follows) target = CalcCameraTargetPos(_last.target, target, seconds);
    const Vec3 moved = target - _last.target;

    Vec3 eye = _override ? _override->eye : Context().GetCameraPos(target) - config->targetOffset;
    const auto share = _eyeGlide.Step(seconds, _last.eye);
    if (share) {
        _eyeGlide.from = _eyeGlide.from + moved;  // the start travels with what is looked at
        eye = target + Swing(_eyeGlide.from - target, eye - target, *share);
    }

    const Vec3 kept = CameraAreaConstraint::MakePositionInContraints(target, int32_t(CameraType::Game));
    camera.Place(eye + (kept - target), kept);
    _last = {eye, target};
    _follows = true;
    Context().UpdateWall(eye + (kept - target), clock.delta);
    camera.PlaceListener(EarOf(target));
    if (!share && _moveEndCallback) {
        const Func<void()> told = _moveEndCallback;  // it may take itself away
        told();
    }
}

}  // namespace game

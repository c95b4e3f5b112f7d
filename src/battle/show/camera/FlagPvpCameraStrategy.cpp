/*
 * Films a battle so that the living heroes stay in view. UpdateCamera picks one of three ways: the
 * opening flight until it is over, then a look at those in the queue of the fallen, and otherwise
 * the slow walk around everybody. Frame works out the point and distance that they share, and the
 * opening and the look at the fallen leave _curDist and _desiredDist behind so that the walk can
 * take over. The ActorDied event fills the queue, once Reset has subscribed to it.
 */
#include "battle/show/camera/FlagPvpCameraStrategy.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/screen/ModeLook.h"
#include "core/TimeController.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/scene/SceneCamera.h"

namespace game {

using Config = FlagPvpCameraStrategyConfig;
RECORD_IN(FlagPvpCameraStrategyConfig, NormalConfig, minDist, distWeight, smoothTime, zoomStartThreshold, zoomEndThreshold, rotSpeed,
          offsetMinY, offsetMaxY)
RECORD_IN(FlagPvpCameraStrategyConfig, DeadConfig, enableCamera, applyToFriend, applyToEnemy, duration, shortDuration, smoothTime, zoomDist,
          enableEffect, effectDelay)
RECORD(FlagPvpCameraStrategyConfig, normal, dead)

namespace {

constexpr float Degrees = Pi / 180, AnySpeed = std::numeric_limits<float>::max();
constexpr const char* DeathEffect = "Effect/Common/Effect_Common_HeroDeath_01";

struct Axes {
    Vec3 right, up, forward;
};
Axes AxesOf(const GameObject& eye) {
    const Quat turn = eye.Rotation();
    return {Rotate(turn, {1, 0, 0}), Rotate(turn, {0, 1, 0}), Rotate(turn, {0, 0, -1})};
}
template <class See>
void EachHero(See see) {
    // The dead are left out, so a fallen hero no longer widens the picture.
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && actor->ActorType == ActorType::Hero && !actor->IsDead()) see(*actor);
}

}  // namespace

void FlagPvpCameraStrategy::Reset() {
    // Only the first Reset subscribes; a second subscription would put each death into the queue
    // twice.
    if (std::exchange(_listens, true)) return;
    ActorManager::Instance().ActorDied.Add(&camera, [this](IActor& actor) { OnActorDied(actor); });
}

void FlagPvpCameraStrategy::ChangeCameraArea(const CameraConfig& config) {
    if (config.isStartCamera) _opening = {};
    // Stays set when later areas come in, so the flight from the start camera to the next area
    // still counts as the opening.
    _isOpening |= config.isStartCamera;
    // Zero tells UpdateOpening to start a new flight from where the camera was last placed.
    _opening.seconds = 0;
    ICameraStrategy::ChangeCameraArea(config);
}

void FlagPvpCameraStrategy::UpdateCamera() {
    // The steps below use unscaled time, so without this test the camera would go on moving in a
    // pause.
    if (TimeController::Instance().TimeScale() <= 0 || !Context().Config()) return;
    const float seconds = camera.GetWorld().Clock().unscaledDelta;
    camera.Eye().fieldOfView = Context().Config()->GetFov(CameraDistanceModeType::Default);
    if (_isOpening) return UpdateOpening(seconds);
    while (!_fallen.empty() && !_fallen.front().actor) _fallen.pop_front();
    if (_fallen.empty()) UpdateNormal(seconds);
    else UpdateFallen(seconds);
}

/// The point to look at, and from how far away everybody is seen.
FlagPvpCameraStrategy::Framing FlagPvpCameraStrategy::Frame() {
    const Config::NormalConfig& config = Config::Instance().normal;
    const Axes eye = AxesOf(camera.Eye().Object());
    constexpr float Far = std::numeric_limits<float>::max();
    // Starts inside out, so that the first hero sets both corners.
    Vec3 least{Far, Far, Far}, most{-Far, -Far, -Far};
    float tallest = 0;
    Framing framing;
    EachHero([&](const IActor& hero) {
        const Vec3 at = hero.Position();
        least = {std::min(least.x, at.x), std::min(least.y, at.y), std::min(least.z, at.z)};
        most = {std::max(most.x, at.x), std::max(most.y, at.y), std::max(most.z, at.z)};
        tallest = std::max(tallest, hero.Height());
        framing.hasAnybody = true;
    });
    if (!framing.hasAnybody) return framing;
    framing.point = (least + most) * 0.5f;
    // The angle between the view and straight down: 0 from right above, a right angle when level.
    // The clamp catches rounding beyond 1, for which acos has no answer.
    const float fromAbove = std::acos(std::clamp(-eye.forward.y, -1.0f, 1.0f));
    // Moves the point away from the viewer along the ground. With a tallest hero of 2 and a view
    // 45 degrees down, that is about 0.71.
    framing.point += Cross({0, 1, 0}, eye.right) * (tallest * std::sin(fromAbove) * 0.5f);  // their heads stand before what lies behind

    const float fov = camera.Eye().fieldOfView * Degrees;
    const float high = std::sin(fov) * 0.5f, wide = std::sin(fov * camera.Eye().Aspect()) * 0.5f;
    float low = Far, top = -Far, need = -Far;
    EachHero([&](const IActor& hero) {
        const Vec3 away = hero.Position() - framing.point;
        const float forward = Dot(eye.forward, away), up = Dot(eye.up, away), right = Dot(eye.right, away);
        low = std::min(low, up);
        top = std::max(top, up);
        // The distance at which this hero just fits, of which the greatest counts. One who is 2
        // up, with `high` at 0.4, needs 5; if he stands 1 farther off than the point, 4 is enough.
        need = std::max({need, std::abs(up) / high - forward, std::abs(right) / wide - forward});
    });
    // Centres the picture between the lowest and the highest: from -1 and 3 it goes up by 1.
    framing.point += eye.up * ((low + top) * 0.5f);
    // Only grows, so it remembers the widest spread so far as the measure for the share.
    _maxDist = std::max(_maxDist, need);
    const float share = _maxDist > 0 ? need / _maxDist : 0;
    // With minDist 8, distWeight 0.95, a greatest distance of 30 and a need of 15, the share is
    // 0.5 and the distance 0.95 * (8 + 11) = 18.05. `near` is then about 0.4, and the nearer the
    // picture, the more offsetMaxY counts.
    framing.distance = config.distWeight * (config.minDist + share * (_maxDist - config.minDist));
    const float near = _maxDist > 0 ? std::clamp(1 - framing.distance / _maxDist, 0.0f, 1.0f) : 0;
    framing.point += eye.up * Lerp(config.offsetMinY, config.offsetMaxY, near);
    return framing;
}

/// From the stage's first look to where everybody is seen.
void FlagPvpCameraStrategy::UpdateOpening(float seconds) {
    const CameraConfig& config = *Context().Config();
    const Framing framing = Frame();
    Vec3 eye = Context().GetCameraPos(framing.point), point = config.GetCameraTargetPos(framing.point);
    // A start camera is simply placed, without a flight, and is over at once.
    bool isOver = config.isStartCamera;
    if (!config.isStartCamera) {
        if (_opening.seconds <= 0) {
            _opening.fromEye = _opening.eye;
            _opening.fromPoint = _opening.point;
        }
        _opening.seconds += seconds;
        // A duration of 0 counts as done, which also avoids dividing by it.
        const auto share = [this](float duration) { return duration > 0 ? std::min(_opening.seconds / duration, 1.0f) : 1.0f; };
        const float move = share(config.easeDuration), turn = share(config.targetEaseDuration);
        const Vec3 from = _opening.fromEye - framing.point, to = Normalized(eye - framing.point);
        const float eased = CameraConfig::Ease(move, config.easeType);
        point = Lerp(_opening.fromPoint, framing.point, CameraConfig::Ease(turn, config.targetEaseType));
        // Direction and length are blended apart, so the eye swings around the point instead of
        // cutting straight across. The framing is fresh each time, so the goal moves along with
        // the heroes.
        eye = framing.point + Swing(Normalized(from), to, eased) * Lerp(Length(from), framing.distance, eased);
        // The two may take different times: with 2 and 3 seconds the flight ends after 3.
        isOver = move >= 1 && turn >= 1;
        if (isOver) {
            // Hands the distance over, so that UpdateNormal doesn't start with a zoom.
            _curDist = _desiredDist = framing.distance;
            _isOpening = false;
        }
    }
    camera.Place(eye, point);
    camera.PlaceListener(point);
    _opening.eye = eye;
    _opening.point = point;
    if (!isOver || !_moveEnded) return;
    // A copy, because replacing _moveEnded from inside would destroy the function that is running.
    const Func<void()> told = _moveEnded;  // it may ask for another one
    told();
}

void FlagPvpCameraStrategy::UpdateNormal(float seconds) {
    const Config::NormalConfig& config = Config::Instance().normal;
    GameObject& eye = camera.Eye().Object();
    if (config.rotSpeed != 0) {
        constexpr float Smooth = 0.1f, TopSpeed = 1;
        // The turning itself speeds up gently, by at most 1 a second, so a rotSpeed of 5 takes at
        // least five seconds to reach. It has to come before Frame, which measures along the eye's
        // axes.
        _rotSpeed = SmoothDamp(_rotSpeed, config.rotSpeed, _rotVelocity, Smooth, TopSpeed, seconds);
        eye.SetRotation(AxisAngle({0, 1, 0}, _rotSpeed * seconds) * eye.Rotation());
    }
    const Framing framing = Frame();
    if (!framing.hasAnybody) return;
    const float difference = std::abs(framing.distance - _curDist);
    // Goes back at once but comes nearer only past a threshold, so small steps don't make the
    // picture pump. With the defaults and a distance of 20, a wish for 21 is followed, 19 is
    // ignored, and 17.5 starts a zoom that follows until 0.5 or less is left.
    if (framing.distance > _curDist || _zooms) {
        _desiredDist = framing.distance;
        if (difference <= config.zoomEndThreshold) _zooms = false;
    } else if (difference >= config.zoomStartThreshold) {
        _zooms = true;
    }
    // Used up by one jump. It is read after the test for heroes, so with nobody to frame the
    // request waits.
    const bool snaps = std::exchange(_snaps, false);
    _curDist = snaps ? _desiredDist : SmoothDamp(_curDist, _desiredDist, _distVelocity, config.smoothTime, AnySpeed, seconds);
    const Vec3 wanted = framing.point - AxesOf(eye).forward * _curDist;
    eye.SetPosition(snaps ? wanted : SmoothDamp(eye.Position(), wanted, _velocity, config.smoothTime, AnySpeed, seconds));
    camera.PlaceListener(framing.point);
}

// ---- those who fall ----

void FlagPvpCameraStrategy::OnActorDied(IActor& actor) {
    if (!Enabled || !ModeLook::Current().watchesEverybody || actor.ActorType != ActorType::Hero) return;
    const Config::DeadConfig& config = Config::Instance().dead;
    // A side that gets no look has its effect now; for the others it waits until the camera turns
    // to them.
    if (!(actor.TeamFlag == TeamFlagType::Red ? config.applyToFriend : config.applyToEnemy)) return ShowDeath(actor);
    if (config.enableCamera) _fallen.push_back({.actor = &actor, .velocity = {}});
}
void FlagPvpCameraStrategy::ShowDeath(IActor& actor) {
    const Config::DeadConfig& config = Config::Instance().dead;
    if (!config.enableEffect) return;
    // Holds a Ref, as the actor may be gone when the delay is over.
    const auto show = [actor = Ref<IActor>(&actor)] {
        if (actor) actor->EffectSystem().PlayEffect(DeathEffect, true);
    };
    if (config.effectDelay <= 0) return show();
    TweenOptions options;
    options.seconds = config.effectDelay;
    options.clock = TweenClock::Unscaled;
    options.done = show;
    // The tween moves nothing and serves as a timer on unscaled time.
    camera.GetWorld().GetTweens().Run(&actor, 0, 1, options, [](float) {});
}

void FlagPvpCameraStrategy::UpdateFallen(float seconds) {
    const Config::DeadConfig& config = Config::Instance().dead;
    Fallen& fallen = _fallen.front();
    if (fallen.seconds <= 0) ShowDeath(*fallen.actor);  // now somebody looks
    fallen.seconds += seconds;
    GameObject& eye = camera.Eye().Object();
    const Vec3 focus = fallen.actor->Position() + Vec3{0, fallen.actor->Height() * 0.5f, 0}, forward = AxesOf(eye).forward;
    // Without a zoomDist it keeps its present depth along the view and only slides across.
    const float distance = config.zoomDist > 0 ? config.zoomDist : Dot(forward, focus - eye.Position());
    eye.SetPosition(SmoothDamp(eye.Position(), focus - forward * distance, fallen.velocity, config.smoothTime, AnySpeed, seconds));
    camera.PlaceListener(focus);
    // The size includes the one being watched. If another falls meanwhile, the shorter time counts
    // from then on.
    if (fallen.seconds < (_fallen.size() > 1 ? config.shortDuration : config.duration)) return;
    const Framing framing = Frame();
    // The real depth of the camera at this moment, so that UpdateNormal goes on from here without
    // a jump.
    _curDist = Dot(forward, framing.point - eye.Position());
    _desiredDist = framing.distance;
    _fallen.pop_front();
}

}  // namespace game

/*
 * Runs value changes over time in a list of reused slots. Run fills a slot and returns its index
 * with a fresh id; Update hands the live ones to Advance, which eases the value, calls the step
 * and then ends or repeats the tween. Once a tween has ended, its handle no longer matches the
 * slot's id and finds nothing. The damping functions at the end use none of this: their state is
 * the caller's velocity.
 */
#include "engine/object/Tween.h"

#include "engine/base/Guard.h"
#include "engine/object/GameObject.h"

namespace engine {

TweenHandle Tweens::Run(Living* owner, float from, float to, const TweenOptions& o, Func<void(float)> step) {
    uint32_t index;
    if (free.empty()) {
        index = uint32_t(tweens.size());
        tweens.emplace_back();
    } else {
        index = free.back();
        free.pop_back();
    }
    const uint32_t id = ++lastId;
    // Elapsed starts at minus the delay: with a delay of 0.5 it counts from -0.5, and Advance
    // calls nothing until it reaches 0.
    tweens[index] = {std::move(step), o.done,  o.curve,          owner,          from, to, std::max(o.seconds, 0.0f), -o.delay, o.times, id,
                     o.ease,          o.clock, owner != nullptr, o.thereAndBack, false};
    return {index, id};
}

TweenHandle Tweens::After(Living* owner, float seconds, Func<void()> call, TweenClock clock) {
    // With zero length and no step, the first Advance past the delay is also the last, so only the
    // callback runs.
    return Run(owner, 0, 1, {.seconds = 0, .delay = seconds, .clock = clock, .done = std::move(call)}, nullptr);
}

void Tweens::Cancel(TweenHandle handle) {
    if (!IsRunning(handle)) return;
    tweens[handle.index] = {};
    free.push_back(handle.index);
}

void Tweens::CancelAllOf(const Living* owner) {
    for (uint32_t i = 0; i < tweens.size(); ++i)
        if (tweens[i].id && tweens[i].owned && tweens[i].owner == owner) Cancel({i, tweens[i].id});
}

bool Tweens::IsRunning(TweenHandle handle) const {
    return handle.id && handle.index < tweens.size() && tweens[handle.index].id == handle.id;
}

bool Tweens::IsAnyRunning(const Living* owner) const {
    for (const Tween& tween : tweens)
        if (tween.id && tween.owned && tween.owner == owner) return true;
    return false;
}

void Tweens::Update(float scaledDelta, float unscaledDelta) {
    const uint32_t newest = lastId;  // those started by a callback begin with the next frame
    // The size is read anew each turn, as callbacks may add slots. A slot freed and filled again
    // during this pass has an id above `newest` and waits too.
    for (size_t i = 0; i < tweens.size(); ++i)
        if (tweens[i].id && tweens[i].id <= newest) Advance(i, tweens[i].clock == TweenClock::Scaled ? scaledDelta : unscaledDelta);
}

void Tweens::Advance(size_t index, float delta) {
    Tween& tween = tweens[index];
    const TweenHandle handle{uint32_t(index), tween.id};
    if (tween.owned && (!tween.owner || tween.owner->IsDying())) return Cancel(handle);
    // A paused clock repeats no step, but a tween at exactly 0 passes, so one without delay shows
    // its first value even then.
    if (delta <= 0 && tween.elapsed != 0) return;
    tween.elapsed += delta;
    if (tween.elapsed < 0) return;

    // Zero seconds are over at once, so the division below never sees them.
    const bool over = tween.elapsed >= tween.seconds;
    const float share = over ? 1 : tween.elapsed / tween.seconds;
    const bool backwards = tween.backwards;
    float value = Lerp(tween.from, tween.to, EaseAt(tween.ease, backwards ? 1 - share : share, tween.curve.get()));
    const bool last = over && tween.timesLeft == 1;
    // Lands exactly on the end despite rounding. That is `from` after a way back, as with times 2
    // and thereAndBack.
    if (last && tween.ease != Ease::Shake && tween.ease != Ease::Punch && tween.ease != Ease::Curve)
        value = backwards ? tween.from : tween.to;

    if (tween.step) {
        const Func<void(float)> step = tween.step;  // the callback may add tweens, which moves the list
        if (!Guarded("tween", [&] { step(value); })) return Cancel(handle);
    }
    // The step may have cancelled this tween, and a new one may hold the slot by now; the id
    // tells.
    if (!over || !IsRunning(handle)) return;

    Tween& now = tweens[index];
    if (last) {
        const Func<void()> done = now.done;
        Cancel(handle);
        if (done) Guarded("tween's end", [&] { done(); });
    } else {
        // The excess carries over: 0.35 of 0.3 seconds begins the next round at 0.05. However long
        // the frame, it counts as one round.
        now.elapsed = now.seconds > 0 ? std::fmod(now.elapsed, now.seconds) : 0;
        if (now.timesLeft > 1) --now.timesLeft;
        if (now.thereAndBack) now.backwards = !now.backwards;
    }
}

TweenHandle Tweens::Move(GameObject& object, Vec3 to, const TweenOptions& options) {
    const Vec3 from = object.LocalPosition();
    // The start is read at the call, not after the delay. The plain pointer holds because Advance
    // drops the tween before its step once the owner is gone.
    return Run(&object, 0, 1, options, [o = &object, from, to](float t) { o->SetLocalPosition(t == 1 ? to : Lerp(from, to, t)); });
}

TweenHandle Tweens::MoveInWorld(GameObject& object, Vec3 to, const TweenOptions& options) {
    const Vec3 from = object.Position();
    return Run(&object, 0, 1, options, [o = &object, from, to](float t) { o->SetPosition(t == 1 ? to : Lerp(from, to, t)); });
}

TweenHandle Tweens::Scale(GameObject& object, Vec3 to, const TweenOptions& options) {
    const Vec3 from = object.LocalScale();
    return Run(&object, 0, 1, options, [o = &object, from, to](float t) { o->SetLocalScale(t == 1 ? to : Lerp(from, to, t)); });
}

TweenHandle Tweens::Turn(GameObject& object, Vec3 to, const TweenOptions& options) {
    const Vec3 from = object.LocalAngles();
    // Each angle goes straight: 350 to 10 turns back through 180.
    return Run(&object, 0, 1, options, [o = &object, from, to](float t) { o->SetLocalAngles(t == 1 ? to : Lerp(from, to, t)); });
}

float SmoothDamp(float current, float goal, float& velocity, float smoothTime, float topSpeed, float delta) {
    if (delta <= 0) return current;
    // A critically damped spring, with the exponential as a polynomial so that any frame length is stable.
    smoothTime = std::max(smoothTime, 0.0001f);
    const float omega = 2 / smoothTime, x = omega * delta;
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    // A far goal counts as only this far away, which bounds the speed: 10 per second and 0.5
    // seconds give 5.
    const float reach = topSpeed * smoothTime;
    const float change = Clamp(current - goal, -reach, reach);
    const float temp = (velocity + omega * change) * delta;
    const float result = current - change + (change + temp) * decay;
    if ((goal > current) == (result > goal)) {  // never past the goal
        velocity = 0;
        return goal;
    }
    velocity = (velocity - omega * temp) * decay;
    return result;
}

float SmoothDampAngle(float current, float goal, float& velocity, float smoothTime, float topSpeed, float delta) {
    // Takes the shorter way: 350 to 10 gives -340, then 20, so the goal becomes 370.
    float way = std::fmod(goal - current, 360.0f);
    if (way > 180) way -= 360;
    if (way < -180) way += 360;
    return SmoothDamp(current, current + way, velocity, smoothTime, topSpeed, delta);
}

Vec3 SmoothDamp(Vec3 current, Vec3 goal, Vec3& velocity, float smoothTime, float topSpeed, float delta) {
    return {SmoothDamp(current.x, goal.x, velocity.x, smoothTime, topSpeed, delta),
            SmoothDamp(current.y, goal.y, velocity.y, smoothTime, topSpeed, delta),
            SmoothDamp(current.z, goal.z, velocity.z, smoothTime, topSpeed, delta)};
}

}  // namespace engine

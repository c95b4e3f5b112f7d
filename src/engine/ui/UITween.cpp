/*
 * Moves one property of an object between two values by a share from 0 (from) to 1 (to). Play
 * starts a run in the world's Tweens, which calls Show with each new share; Show eases it and
 * writes the result. The share outlives a cancelled run, so the next Play goes on from there.
 */
#include "engine/ui/UITween.h"

#include <cmath>

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UIPanel.h"

namespace engine {

RECORD_ENUM_NAMED(UITween::Property, "Property", Position, Scale, Turn, Alpha)
RECORD_ENUM_NAMED(UITween::Repeat, "Repeat", Once, Again, ThereAndBack)
MEMBERS(UITween, property, from, to, seconds, delay, ease, curve, repeat, unscaled, playOnEnable, Finished)
METHODS(UITween, PlayForward, PlayBackward, PlayFromStart, ResetToStart)

void UITween::OnEnable() {
    if (playOnEnable) PlayFromStart();
}
void UITween::OnDisable() { GetWorld().GetTweens().Cancel(running); }

void UITween::PlayFromStart() {
    ResetToStart();
    Play(1);
}
// Shows the from value at once, so it is already visible while a delay runs.
void UITween::ResetToStart() {
    GetWorld().GetTweens().Cancel(running);
    Show(0);
}

void UITween::Play(float goal) {
    Tweens& tweens = GetWorld().GetTweens();
    tweens.Cancel(running);
    // Time shrinks with the way left: from share 0.25 to 1 at 0.3 seconds, the run takes 0.225.
    const float way = std::abs(goal - share);
    // Already at the goal: nothing runs and Finished is not raised.
    if (way <= 0) return;
    running = tweens.Run(this, share, goal,
                         {.seconds = seconds * way,
                          .delay = delay,
                          .clock = unscaled ? TweenClock::Unscaled : TweenClock::Scaled,
                          .times = repeat == Repeat::Once ? 1 : 0,
                          .thereAndBack = repeat == Repeat::ThereAndBack,
                          .done = [this] { Finished(); }},
                         [this](float value) { Show(value); });
}

void UITween::Show(float newShare) {
    share = newShare;
    const Vec3 value = Lerp(from, to, EaseAt(curve ? Ease::Curve : ease, share, curve.get()));
    switch (property) {
        case Property::Position:
            return Object().SetLocalPosition(value);
        case Property::Scale:
            return Object().SetLocalScale(value);
        case Property::Turn:
            return Object().SetLocalAngles(value);
        case Property::Alpha:
            if (Object().panel) Object().panel->SetAlpha(value.x);
            else if (Object().widget) Object().widget->SetAlpha(value.x);
            return;
    }
}

}  // namespace engine

/*
 * Shows the short notices of the game. Show finds the world's alert in _instance and sets its
 * text, which restarts PlayAnim; there, scale, movement and fade run as separate tweens, and each
 * reports to Ended, which calls back once none is running.
 */
#include "ui/UIAlert.h"

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "ui/OptionalParts.h"
#include "ui/Refusals.h"

namespace game {
namespace {
PerWorld<Ref<UIAlert>> _instance;
constexpr int32_t SoundUnable = 506;
}  // namespace

MEMBERS(UIAlertBase, alphaPanel, duration)
MEMBERS(UIAlert, label)

void UIAlertBase::PlayAnim(Func<void()> callback) {
    Tweens& tweens = GetWorld().GetTweens();
    // Tweens of an earlier notice would otherwise go on pulling at the same object.
    for (TweenHandle* handle : {&_alphaDesc, &_moveDesc, &_scaleDesc}) tweens.Cancel(*handle);
    _callback = std::move(callback);
    alphaPanel->Object().SetActive(true);
    alphaPanel->SetAlpha(1);
    const auto real = [](float seconds, Ease ease, Func<void()> done) {
        return TweenOptions{.seconds = seconds, .ease = ease, .clock = TweenClock::Unscaled, .done = std::move(done)};
    };
    Object().SetLocalScale(0.5f);
    // With a duration of 2 the scale ends at 0.1 s, the drift at 2.1 s and the fade at 3 s, so it
    // is the fade that brings the callback.
    _scaleDesc = tweens.Scale(Object(), {1, 1, 1}, real(0.1f, Ease::Linear, [this] { Ended(); }));
    Object().SetLocalPosition({0, -100, 0});
    _moveDesc = tweens.Move(Object(), {0, -20, 0}, real(0.1f, Ease::Linear, [this, real] {
        _moveDesc = GetWorld().GetTweens().Move(Object(), {0, 0, 0}, real(duration, Ease::OutSine, [this] { Ended(); }));
    }));
    // The wait and the fade share one handle: cancelling it stops whichever is running, and
    // IsPlayingAnim counts the wait too.
    _alphaDesc = tweens.After(this, duration, [this, real] {
        _alphaDesc = GetWorld().GetTweens().Run(this, alphaPanel->Alpha(), 0,
                                                real(1, Ease::Linear,
                                                     [this] {
            alphaPanel->Object().SetActive(false);
            Ended();
        }),
                                                [this](float alpha) { alphaPanel->SetAlpha(alpha); });
    }, TweenClock::Unscaled);
}

bool UIAlertBase::IsPlayingAnim() const {
    const Tweens& tweens = GetWorld().GetTweens();
    return tweens.IsRunning(_alphaDesc) || tweens.IsRunning(_moveDesc) || tweens.IsRunning(_scaleDesc);
}

void UIAlertBase::Ended() {
    if (IsPlayingAnim()) return;
    // Emptied before the call, so a callback that starts PlayAnim again doesn't lose the new one.
    if (const Func<void()> callback = std::exchange(_callback, nullptr)) callback();
}

void UIAlertBase::HideImmediately() {
    // Only the fade is cancelled; a drift or scale still under way goes on unseen.
    GetWorld().GetTweens().Cancel(_alphaDesc);
    alphaPanel->Object().SetActive(false);
    alphaPanel->SetAlpha(0);
}

void UIAlert::OnCreate() {
    _instance = this;
    if (alphaPanel) alphaPanel->Object().SetActive(false);
}
void UIAlert::OnDestroy() {
    // Another alert may have registered since, and must stay.
    if (_instance == this) _instance = nullptr;
}

Event<const String&>& Refusals::onRefused() {
    static Event<const String&> event;
    return event;
}

void UIAlert::Show(const String& text, bool useSound) {
    // Without a live alert nothing happens at all: no sound, and no onRefused either.
    if (!_instance || _instance->IsDying()) return;
    if (useSound && UIButton::playSound) UIButton::playSound(SoundUnable);
    _instance->SetText(text);
    // Only refusals are announced; Tell comes without sound and so stays out.
    if (useSound) Refusals::onRefused()(text);
}
void UIAlert::Close() {
    if (_instance) _instance->HideImmediately();
}
void UIAlert::SetText(const String& text) {
    Write(label, text);
    PlayAnim();
}

}  // namespace game

/*
 * Moves a progress bar to a share between 0 and 1, by animation or in one jump. Each fill first
 * clears what the last one set, then stores the value to sweep to, the value to rest on and the
 * kind of sweep, and a routine runs one tween per leg. Callbacks are chained after the fill call,
 * since the fill drops those set before it.
 */
#include "ui/UIProgressBarFiller.h"

#include <cmath>

#include "data/BalanceManager.h"
#include "data/CommonRecords.h"
#include "data/ExpRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/RewardRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(UIProgressBarFiller, bar, baseSpeed, speedInc, maxSpeed, canRepeat, durationFactor, mixDuration)

/// Nothing of nothing is nothing; more than that is full.
static float Share(double part, double whole) { return whole > 0 ? Clamp01(float(part / whole)) : part > 0 ? 1.0f : 0.0f; }

UIProgressBarFiller& UIProgressBarFiller::Fill(float targetVal, FillType fillType, bool instant) {
    Reset();
    _targetVal = _finalVal = Clamp01(targetVal);
    _fillType = fillType;
    Begin(instant);
    return *this;
}
UIProgressBarFiller& UIProgressBarFiller::Fill(const ActorSchema& hero, FillType fillType, bool instant) {
    const auto& levels = ActorRows().expTableData;
    return Fill(hero.level >= hero.MaxLevel() ? 1 : Share(hero.exp, double(levels->CalcMaxExp(hero.level))), fillType, instant);
}
UIProgressBarFiller& UIProgressBarFiller::Fill(const ItemSchema& oldItem, const ItemSchema& newItem, FillType fillType, bool instant) {
    const ItemBalanceData& items = ItemRows();
    if (items.IsMaxEnchant(oldItem, newItem)) return Fill(1, fillType, instant);
    const int32_t needed = items.CalcRequiredEnchantExpAmount(newItem.type, newItem.grade, newItem.rarity, newItem.level);
    return Fill(Share(newItem.exp, needed), fillType, instant);
}

UIProgressBarFiller& UIProgressBarFiller::Fill(const Config& c, bool instant) {
    Reset();
    const float share = Share(c.newExp, c.maxExp);
    // The two values part when the top level has just been reached: going from 59 to 60 of 60 with
    // 0 of 400 exp, the target is 0 but the bar runs to full and rests on 1.
    _targetVal = c.newLevel == c.maxLevel && c.oldLevel == c.maxLevel ? 1 : share;
    _finalVal = c.newLevel < c.maxLevel ? share : 1;
    if (c.newLevel > c.oldLevel) _fillType = FillType::FullAtFirst;
    // One below the top, the bar comes down from resting on full, so it sinks straight to its
    // share.
    if (c.newLevel < c.oldLevel && c.newLevel != c.maxLevel - 1) _fillType = FillType::EmptyAtFirst;
    Begin(instant);
    return *this;
}

UIProgressBarFiller& UIProgressBarFiller::OnUpdated(Func<void(float)> callback) {
    _onUpdate = std::move(callback);
    return *this;
}
UIProgressBarFiller& UIProgressBarFiller::OnComplete(Func<void()> callback) {
    _onComplete = std::move(callback);
    return *this;
}

// Leaves _isPlaying and the tweens alone: that is how the next fill knows it interrupts one.
void UIProgressBarFiller::Reset() {
    _targetVal = _finalVal = 0;
    _fillType = FillType::None;
    _onUpdate = nullptr;
    _onComplete = nullptr;
    _routine.Stop();
}
void UIProgressBarFiller::Refresh() {
    GetWorld().GetTweens().CancelAllOf(this);  // a long sweep of an earlier fill, too, or it would have the last word
    _isPlaying = false;
    _repeatCnt = 0;
    Show(_finalVal);
}
void UIProgressBarFiller::Show(float value) {
    _currentVal = value;
    if (bar) bar->Set(value);
}

void UIProgressBarFiller::Begin(bool instant) {
    if (instant || !IsActive()) Refresh();
    else _routine = GetWorld().Start(*this, FillUp());
}

Routine UIProgressBarFiller::FillUp() {
    Tweens& tweens = GetWorld().GetTweens();
    if (std::exchange(_isPlaying, true)) ++_repeatCnt;
    else _repeatCnt = 0;
    if (!canRepeat) tweens.Cancel(_tween);
    // By default 10, then 30, 50 and at most 70 for fills that interrupt each other.
    const float speed = std::min(baseSpeed + float(_repeatCnt) * speedInc, maxSpeed);
    while (_fillType != FillType::None || _currentVal != _targetVal) {
        const float goal = _fillType == FillType::FullAtFirst ? 1 : _fillType == FillType::EmptyAtFirst ? 0 : _targetVal;
        // At speed 10 a whole sweep takes 5 / 10 = 0.5 s, half of one 0.1 + 0.4 * 0.5 = 0.3 s.
        const float seconds = mixDuration + (durationFactor / speed - mixDuration) * Clamp01(std::abs(goal - _currentVal));
        const TweenHandle step = _tween = tweens.Run(this, _currentVal, goal, {.seconds = seconds}, [this](float value) {
            Show(value);
            if (_onUpdate) _onUpdate(value);
        });
        co_await Until([&tweens, step] { return !tweens.IsRunning(step); });
        _currentVal = goal;
        // Goes on from the opposite end: after full, a target of 0.3 is filled from 0. A target at
        // that very end needs no second leg.
        if (_fillType != FillType::None && _targetVal != goal) _currentVal = 1 - goal;
        _fillType = FillType::None;
    }
    // Comes before the callback, which thus finds the resting value shown and the repeat count
    // cleared.
    Refresh();
    if (_onComplete) _onComplete();
}

}  // namespace game

/*
 * Runs a number through a list of stretches, each with its own delay, range and duration, and
 * shows it on a label and a progress bar. Play starts the routine Count, which moves the value on
 * frame by frame, draws it with Show and after each stretch may wait for the callback to let it go
 * on. The helper at the end builds the stretches for a change of level.
 */
#include "ui/UINumberCounter.h"

#include <algorithm>
#include <cmath>

#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "ui/OptionalParts.h"

namespace game {

RECORD_IN(UINumberCounter, Sequence, delay, start, end, max, format, duration)
MEMBERS(UINumberCounter, sequences, label, progressBar, soundType, soundInterval, playOnEnable)
MAY_LACK(UINumberCounter, label, progressBar)

void UINumberCounter::Reset() {
    if (sequences.empty()) return;
    _elapsed = _soundTimer = 0;
    _cur = sequences[0].start;
    _finishCallback = nullptr;
    Show(sequences[0]);
}

void UINumberCounter::Play(FinishCallback callback) {
    // Stopped before the callback is replaced, so that the old count can't report to the new
    // listener.
    counting.Stop();
    _finishCallback = std::move(callback);
    counting = GetWorld().Start(*this, Count());
}

void UINumberCounter::OnEnable() {
    if (!playOnEnable) return;
    Reset();
    Play();
}

void UINumberCounter::Show(const Sequence& s) {
    Write(label, Format(s.format.View(), _cur, s.max));
    if (!progressBar) return;
    // The bar follows the time, not the whole number: from 0 to 3, halfway through, the label says
    // 1 while the bar stands at 1.5.
    const float value = s.duration > 0 ? float(s.start) + _elapsed / s.duration * float(s.end - s.start) : float(_cur);
    progressBar->Set(s.max ? value / float(s.max) : 0);
}

void UINumberCounter::PlaySound() const {
    if (soundType && UIButton::playSound) UIButton::playSound(soundType);
}

Routine UINumberCounter::Count() {
    // A copy, since the public list may be changed while the routine waits and `s` refers into it.
    const List<Sequence> stretches = sequences;
    for (size_t i = 0; i < stretches.size(); ++i) {
        const Sequence& s = stretches[i];
        _elapsed = 0;
        _cur = s.start;
        if (s.delay > 0) co_await Seconds(s.delay);
        if (i == 0) PlaySound();
        if (s.duration <= 0) {
            _cur = s.end;
            Show(s);
        }
        while (_elapsed < s.duration) {
            const float delta = GetWorld().Clock().delta;
            // Held at the duration, so the last step has a share of exactly 1 and lands on `end`.
            _elapsed = std::min(_elapsed + delta, s.duration);
            // Rounded down: from 0 to 10 the 10 appears only at the end, while from 10 to 0 the 9
            // appears with the first movement.
            _cur = s.start + int32_t(std::floor(double(_elapsed) / double(s.duration) * (double(s.end) - s.start)));
            Show(s);
            _soundTimer += delta;
            if (soundType && _soundTimer >= soundInterval) {
                // Keeps the remainder, so the sounds hold their rhythm when frames don't match the
                // interval.
                _soundTimer -= soundInterval;
                PlaySound();
            }
            co_await NextFrame();
        }
        // A copy again: the callback may call Reset, which clears the field.
        if (const FinishCallback callback = _finishCallback) {
            // Shared with `goOn`, which may be called much later, even after this routine has
            // ended.
            const auto goesOn = std::make_shared<bool>(false);
            callback(int(i), [goesOn] { *goesOn = true; });
            co_await Until([goesOn] { return *goesOn; });
        }
    }
    _finishCallback = nullptr;
}

List<UINumberCounter::Sequence> UINumberCounterUtil::BuildLevelChangeSequences(int32_t oldLevel, int32_t oldExp, int32_t oldMaxExp,
                                                                               int32_t newLevel, int32_t newExp, int32_t newMaxExp,
                                                                               float delay, const String& fmt, float duration) {
    if (oldLevel == newLevel) return {{delay, oldExp, newExp, newMaxExp, fmt, duration}};
    const bool up = newLevel > oldLevel;
    const auto share = [](int32_t way, int32_t whole) { return whole > 0 ? float(way) / float(whole) : 0; };
    // Time is split by how much of each bar is crossed. From 80 of 100 up to 50 of 200 in one
    // second: 0.2 and 0.25 of a bar, so about 0.44 and 0.56 seconds.
    const float first = share(up ? oldMaxExp - oldExp : oldExp, oldMaxExp), second = share(up ? newExp : newMaxExp - newExp, newMaxExp);
    const float total = first + second > 0 ? first + second : 1;  // from a full bar to an empty one there is nothing to move
    return {{delay, oldExp, up ? oldMaxExp : 0, oldMaxExp, fmt, duration * first / total},
            {0, up ? 0 : newMaxExp, newExp, newMaxExp, fmt, duration * second / total}};
}

}  // namespace game

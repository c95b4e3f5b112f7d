#pragma once

#include "core/Game.h"
#include "engine/object/Routine.h"
#include "engine/object/Tween.h"
#include "engine/ui/UIProgressBar.h"

namespace game {

struct ActorSchema;
struct ItemSchema;

/// Fills a gauge while the player looks on: experience that grows, with a full sweep for new levels. Fills that follow each other quickly
/// become faster.
///
///     barExp->Fill({.maxExp = 400, .newExp = 120, .newLevel = 4, .oldLevel = 3, .maxLevel = 60}).OnComplete([] { ... });
class UIProgressBarFiller : public Component {
    COMPONENT(UIProgressBarFiller, Component)
public:
    enum class FillType : int32_t { None, FullAtFirst, EmptyAtFirst };  // straight there, or over the end and from the other one
    struct Config {
        int32_t maxExp = 0, newExp = 0;
        int32_t newLevel = 0, oldLevel = 0, maxLevel = 0;
    };

    // At once when `instant`, or while it can't be seen: then nobody is called. Each fill forgets the callbacks of the last one.
    UIProgressBarFiller& Fill(float targetVal, FillType fillType = FillType::None, bool instant = false);
    UIProgressBarFiller& Fill(const ActorSchema& hero, FillType fillType = FillType::None, bool instant = false);
    UIProgressBarFiller& Fill(const ItemSchema& oldItem, const ItemSchema& newItem, FillType fillType = FillType::None,
                              bool instant = false);
    UIProgressBarFiller& Fill(const Config& config, bool instant = false);
    UIProgressBarFiller& OnUpdated(Func<void(float)> callback);
    UIProgressBarFiller& OnComplete(Func<void()> callback);
    void Reset();
    /// Jumps to where it was going.
    void Refresh();

protected:
    void OnDisable() override { Refresh(); }

private:
    void Begin(bool instant);
    Routine FillUp();
    void Show(float value);

    Ref<UIProgressBar> bar;
    float baseSpeed = 10, speedInc = 20, maxSpeed = 70;
    bool canRepeat = true;                         // what an earlier fill still moves may go on
    float durationFactor = 5, mixDuration = 0.1f;  // seconds of a whole sweep at speed 1, and of none

    Func<void(float)> _onUpdate;
    Func<void()> _onComplete;
    float _currentVal = 0, _targetVal = 0, _finalVal = 0;
    FillType _fillType = FillType::None;
    int _repeatCnt = 0;
    bool _isPlaying = false;
    TweenHandle _tween;
    RoutineHandle _routine;
};

}  // namespace game

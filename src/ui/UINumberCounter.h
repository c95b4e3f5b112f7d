#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"

namespace engine {
class UILabel;
class UIProgressBar;
struct RecordType;
}  // namespace engine

namespace game {

/// Counts a number from one value to another, stretch by stretch, on a label and a gauge.
class UINumberCounter : public Component {
    COMPONENT(UINumberCounter, Component)
public:
    struct Sequence {
        float delay = 0;
        int32_t start = 0, end = 0, max = 0;
        String format;  // {0} the value, {1} the maximum
        float duration = 0;
        static const RecordType Type;
    };
    /// After each stretch, with its index. The counter waits until `goOn` is called.
    using FinishCallback = Func<void(int index, Func<void()> goOn)>;

    List<Sequence> sequences;
    Ref<UILabel> label;
    Ref<UIProgressBar> progressBar;
    int32_t soundType = 0;  // as UIButton::playSound knows it; 0: none
    float soundInterval = 0;

    /// Shows where the first stretch begins.
    void Reset();
    /// From the first stretch; a count that still runs ends.
    void Play(FinishCallback callback = nullptr);

protected:
    void OnEnable() override;

private:
    Routine Count();
    void Show(const Sequence& sequence);
    void PlaySound() const;

    bool playOnEnable = false;
    float _elapsed = 0, _soundTimer = 0;
    int32_t _cur = 0;
    FinishCallback _finishCallback;
    RoutineHandle counting;
};

struct UINumberCounterUtil {
    /// An experience bar's way to another level: to the end of the old one, then on in the new one, in the time that `duration` gives both.
    /// Levels between are left out.
    static List<UINumberCounter::Sequence> BuildLevelChangeSequences(int32_t oldLevel, int32_t oldExp, int32_t oldMaxExp, int32_t newLevel,
                                                                     int32_t newExp, int32_t newMaxExp, float delay, const String& fmt,
                                                                     float duration);
};

}  // namespace game

#pragma once

#include <cstdint>
#include <vector>

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/object/Ref.h"

namespace game {

/// Who may slow the game down, the strongest first. `Base` always asks for normal speed.
enum class TimeLayerType : int32_t { Editor, Cutscene, System, BreakInto, Die, Action, Dev, Base, Max };

/// Decides how fast game time runs when several want to slow or stop it at once: the strongest layer that asks has its way.
class TimeController {
public:
    struct TimeLayer {
        bool enabled = false;
        float time = 1;

    private:
        friend class TimeController;
        struct Fade {  // from 1 to value, hold, back to 1; in real time
            float value = 1, fadeIn = 0, hold = 0, fadeOut = 0, elapsed = 0;
            bool running = false;
            Func<void()> end;
        } fade;
    };

    TimeController();
    static TimeController& Instance();

    /// What the frame loop gives to the game's world. Decided once a frame, by Update.
    float TimeScale() const { return scale; }
    float GetTimeScale(TimeLayerType layer) const;
    const TimeLayer* GetTimeLayer(TimeLayerType layer) const;

    /// 1 withdraws the layer. A fade of the layer ends without its callback.
    void SetTimeScale(TimeLayerType layer, float value);
    /// Slows down, stays so for `duration`, and comes back by itself. Another one on the same layer replaces it. None begins while somebody
    /// has stopped the layer: a pause would end with it.
    void SetTimeScale(TimeLayerType layer, float value, float fadeInDuration, float fadeOutDuration, float duration,
                      Func<void()> endCallback = nullptr);
    /// As long as `owner` lives, or until it asks for 1. The last of several owners of a layer has its way.
    void SetTimeScaleFor(const Living& owner, TimeLayerType layer, float value);

    /// Once a frame, with real seconds. Returns the new scale.
    float Update(float unscaledDelta);

private:
    struct Hold {
        Ref<Living> owner;
        TimeLayerType layer;
        float value;
    };
    TimeLayer* Settable(TimeLayerType layer);
    void ApplyHolds(TimeLayerType layer);

    TimeLayer timeLayer[int(TimeLayerType::Max)];
    std::vector<Hold> holds;
    float scale = 1;
};

}  // namespace game

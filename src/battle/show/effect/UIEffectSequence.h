#pragma once

#include "battle/show/effect/EffectSequence.h"
#include "engine/base/Func.h"

namespace game {

/// "Ready", "Go" over a screen. Then it goes, and tells.
class UIEffectSequence : public EffectSequenceBase {
    COMPONENT(UIEffectSequence, EffectSequenceBase)
public:
    void SetFinishCallback(Func<void()> callback) { finished = std::move(callback); }

    /// "Ready", "Go" over a screen; `done` hears when it may begin. Without a template, at once.
    static void PlayReadyGo(GameObject& screen, Func<void()> done);

protected:
    Routine RunSequence() override;

private:
    float lasts = 1;  // seconds in all
    Func<void()> finished;
};

}  // namespace game

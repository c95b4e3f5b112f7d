#pragma once

#include "core/Game.h"
#include "data/tables/SoundTables.h"
#include "engine/base/Func.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
class UIProgressBar;
}  // namespace engine

namespace game {

/// Picking something up takes a moment: a gauge with what it is.
class UIAdventureGatheringState : public Component {
    COMPONENT(UIAdventureGatheringState, Component)
public:
    /// Told once: true when it is done. False, and nobody is told: something else is under way.
    bool Begin(const String& text, float duration, Func<void(bool)> callback);
    void Cancel() { End(false); }
    bool IsProgressing() const { return _began; }

protected:
    void OnUpdate() override;
    void OnDisable() override { Cancel(); }

private:
    void End(bool success);

    Ref<UILabel> labelText, labelProgress;
    Ref<UIProgressBar> progress;
    bool _began = false;
    float _timer = 0, _duration = 0;
    Func<void(bool)> _callback;
};

}  // namespace game

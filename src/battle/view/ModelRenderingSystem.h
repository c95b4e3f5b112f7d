/*
 * Declares the state behind an actor's momentary look. Three small records hold the running tint,
 * rim and dissolve effects, each with its elapsed time and duration. Calls fill them, and Step
 * moves them on.
 */
#pragma once

#include "battle/actor/ActorSystem.h"
#include "engine/object/Ref.h"

namespace engine {
class Figure;
}

namespace game {

/// How an actor's figure looks for the moment: tinted, lit at its edges, dissolving.
class ModelRenderingSystem : public IRenderingSystem {
public:
    void Init(IActor& actor) override;
    bool Enabled() const override { return _enabled; }
    void SetEnabled(bool on) override;
    float Dissolve(const String& type) override;
    bool IsDissolved() const override { return _isDissolved; }
    void SetTintColor(Color color, float transitionTime = 0) override;
    // Only remembered here; it shows when Fade(false) next returns to it.
    void SetDefaultTintColor(Color color) override { _defaultTintColor = color; }
    void Fade(bool dark) override { SetTintColor(dark ? Color{0, 0, 0, 1} : _defaultTintColor, 0.5f); }
    void SetRimEffectColor(Color color, float duration) override;
    void SetShadowActive(bool active) override;

private:
    void Step(float seconds);

    Ref<Figure> _figure;
    bool _enabled = true, _isDissolved = false;
    Color _defaultTintColor{1, 1, 1, 1};
    // A duration of 0 means that no change is running.
    struct {
        Color from, to;
        float elapsed = 0, duration = 0;
    } _tint;
    // Off is -1 here, because a duration of 0 is valid and fades out at once.
    struct {
        Color color;
        float elapsed = 0, duration = -1;
    } _rim;
    struct {
        float elapsed = 0, duration = 0;
        bool appears = false;
    } _dissolve;
};

}  // namespace game

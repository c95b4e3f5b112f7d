#pragma once

#include "battle/rules/actor/ActorSystem.h"
#include "engine/object/Ref.h"
#include "engine/object/Tween.h"

namespace engine {
class Figure;
}

namespace game {

/// How an actor's figure looks for the moment: tinted, lit at its edges, dissolving. Elites shine at their edges as long as they are there,
/// and so do the player's hero and whom he means.
class ModelRenderingSystem : public IRenderingSystem {
public:
    void Init(IActor& actor) override;
    bool Enabled() const override { return _enabled; }
    void SetEnabled(bool on) override;
    float Dissolve(const String& type) override;
    bool IsDissolved() const override { return _isDissolved; }
    void SetTintColor(Color color, float transitionTime = 0) override;
    void SetDefaultTintColor(Color color) override { _defaultTintColor = color; }
    void Fade(bool dark) override { SetTintColor(dark ? Color{0, 0, 0, 1} : _defaultTintColor, 0.5f); }
    void SetRimEffectColor(Color color, float duration) override;
    void SetShadowActive(bool active) override;
    void PlayScale(float scale, float fadeIn, float duration, float fadeOut) override;
    void StartEmissionAnimation(const String& key, float from, float to, float duration, Ease ease, bool pingpong) override;
    /// There and gone, ten times a second of real time. Whoever isn't seen doesn't blink: `done` is called at once.
    void Blink(float duration, Func<void()> done) override;

private:
    void Step(float seconds);
    void StepScale(float seconds);
    void StepEmission(float seconds);
    void ShowOwnRim();
    void ShowHeld(float seconds);
    void Breathe();
    void EndBlinking();

    IActor* _body = nullptr;
    Ref<Figure> _figure;
    float _untilHeld = 0;  // seconds
    int32_t _weapon = 0;   // that he is shown with
    bool _enabled = true, _isDissolved = false;
    Color _defaultTintColor{1, 1, 1, 1};
    struct {
        Color from, to;
        float elapsed = 0, duration = 0;
    } _tint;
    struct {
        Color color;
        float elapsed = 0, duration = -1;
    } _rim;
    Color _eliteRim{0, 0, 0, 0};
    bool _isMeant = false;  // by the hero whom the player leads
    bool _isLed = false;    // he is that hero: one finds him at a glance
    struct {
        TweenHandle running;
        Func<void()> done;
    } _blink;
    struct {
        float from = 0, to = 0;
        float elapsed = 0, duration = 0;
        bool appears = false;
    } _dissolve;
    struct {
        float from = 1, to = 1;
        float fadeIn = 0, duration = 0, fadeOut = 0;
        float elapsed = 0;
        bool plays = false;
    } _scale;
    struct {
        String key = Empty;
        float from = 0, to = 0, duration = 0;
        Ease ease = Ease::Linear;
        bool pingpong = false;
        int legs = 0;  // done
        float legFrom = 0, legTo = 0, elapsed = 0;
        bool plays = false;
    } _emission;
};

}  // namespace game

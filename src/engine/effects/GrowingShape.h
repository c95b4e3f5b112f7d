#pragma once

#include "engine/effects/EffectSheet.h"
#include "engine/scene/SceneCamera.h"

namespace engine {

/// One shape that grows, turns and fades: a hit's star, a ring on the ground, a mark over somebody's head.
class GrowingShape : public Drawable {
    COMPONENT(GrowingShape, Drawable)
public:
    EffectShape shape = EffectShape::Star;
    Color color, endColor;  // it ends in the second one; clear: it fades away
    bool shines = false;
    bool lies = false;                        // flat on the ground; else it faces the camera
    Vec2 size{0.5f, 1};                       // at the beginning and the end of its time
    float tall = 1;                           // height by width
    float delay = 0, time = 0.3f, stays = 0;  // after growing it stays, then fades in the last fifth
    float overshoot = 0;                      // by which it is too large for a moment
    float angle = 0, spin = 0;                // degrees, degrees a second
    bool loops = false;

    void Play() { _age = 0, _fade = 1, _fadeSpeed = 0; }
    float LifeTime() const { return delay + time + stays; }
    void FadeOut(float seconds) { _fadeSpeed = 1 / seconds; }
    void Collect(SceneItems& items) override;

protected:
    void OnEnable() override;
    void OnLateUpdate() override;

private:
    double _age = 0;  // seconds: one that loops may go on for days
    float _fade = 1, _fadeSpeed = 0;
};

}  // namespace engine

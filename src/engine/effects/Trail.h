#pragma once

#include "engine/effects/EffectSheet.h"
#include "engine/scene/SceneCamera.h"

namespace engine {

/// The ribbon that a moving line leaves behind: a blade's sweep, the way of something thrown.
class Trail : public Drawable {
    COMPONENT(Trail, Drawable)
public:
    Vec3 from, to{0, 0.2f, 0};  // the line, as seen from the object
    bool facesCamera = false;   // the line stands across the way instead, `width` wide
    float width = 0.1f;
    float lasts = 0.1f;  // seconds until a part has faded
    float time = 0;      // seconds in which it is drawn; 0: until it is stopped
    Color color;
    bool shines = true;

    void Play();
    void StopEmitting() { _emits = false; }
    bool HasSegments() const { return _lines.size() > 1; }
    void Collect(SceneItems& items) override;

protected:
    void OnEnable() override;
    void OnLateUpdate() override;

private:
    struct Line {
        Vec3 from, to, pivot;
        float age;
    };
    Line Between(const Line& a, const Line& b, float share) const;

    std::vector<Line> _lines;  // the latest last
    float _age = 0;
    bool _emits = false, _swings = false;
};

}  // namespace engine

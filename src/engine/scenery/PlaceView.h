#pragma once

#include <memory>

#include "engine/base/Ptr.h"
#include "engine/scene/SceneCamera.h"
#include "engine/scenery/Scenery.h"

namespace engine {

class Json;

/// Shows a place of the table around the world's origin, with its light and grading.
class PlaceView : public Drawable {
    COMPONENT(PlaceView, Drawable)
public:
    String place;             // "camp", "forest" ...
    Ref<SceneCamera> camera;  // looks as the place is meant to be seen

    void Show(const String& value);
    // As the scenery's own; nothing until the place has been drawn.
    void Shade(const Func<Color(Vec3)>& tintAt);
    void Reveal(Vec3 eye, std::span<const Vec3> points, float least, float step);
    bool Hides(Vec3 eye, Vec3 point) const { return scenery && scenery->IsBuilt() && scenery->Hides(eye, point); }
    void Collect(SceneItems& items) override;

    /// The tables of places and of things. Set once when the program starts.
    static inline Ptr<const Json> table, things;

protected:
    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDestroy() override { scenery = nullptr; }

private:
    void Prepare();

    bool endsInHaze = false;  // what lies beyond its ground has the haze's colour

    std::unique_ptr<Scenery> scenery;  // built from when it is first drawn
};

}  // namespace engine

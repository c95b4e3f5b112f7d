#pragma once

#include <vector>

#include "engine/render/Renderer.h"

namespace engine {

class Json;

/// How a place is lit, graded and meant to be seen, from its entry in the table of places.
class PlaceLook {
public:
    explicit PlaceLook(const Json& place);

    Vec3 eye, target;
    float fieldOfView;
    Color clearColor{0, 0, 0, 1};
    CameraView Camera(float aspect) const;

    SceneLight light;  // without its lamps
    std::vector<Lamp> lamps;
    SceneLight Light() const;  // with them, as long as this lives
    Grade grade;

private:
    void ReadLight(const Json& place);
    void ReadGrade(const Json& json, bool dark);
};

/// One light on its way to another: 0 is all of the first, 1 all of the second. Where it comes from is the second's from the beginning.
SceneLight Between(const SceneLight& from, const SceneLight& to, float share);

}  // namespace engine

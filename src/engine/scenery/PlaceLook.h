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

}  // namespace engine

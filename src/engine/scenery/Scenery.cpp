#include "engine/scenery/Scenery.h"

#include "engine/scenery/PlaceBuilder.h"

namespace engine {

Scenery::Scenery(Renderer& renderer, const Json& place) : renderer(renderer) { PlaceBuilder(*this, renderer, place).Build(); }

Scenery::~Scenery() {
    for (const DrawItem& item : items) renderer.Release(item.mesh);
    for (const Texture texture : textures) renderer.Release(texture);
}

SceneLight Scenery::Light() const {
    SceneLight result = light;
    result.lamps = lamps;
    return result;
}

CameraView Scenery::Camera(float aspect) const {
    CameraView camera;
    camera.view = Mat4::LookAt(eye, target, {0, 1, 0});
    camera.projection = Mat4::Perspective(fieldOfView, aspect, 0.5f, 200);
    camera.clearColor = clearColor;
    return camera;
}

}  // namespace engine

#include "engine/scenery/Scenery.h"

#include "engine/scenery/PlaceBuilder.h"

namespace engine {

Scenery::Scenery(Renderer& renderer, const Json& place, const Json& things) : renderer(renderer) {
    PlaceBuilder(*this, renderer, place, things).Build();
}

Scenery::~Scenery() {
    for (const DrawItem& item : items) renderer.Release(item.mesh);
    for (const Texture texture : textures) renderer.Release(texture);
}

void Scenery::Drift(float seconds) {
    for (size_t i = 0; i < swarms.size(); ++i) renderer.UpdateMesh(items[i].mesh, swarms[i].At(seconds));
}

}  // namespace engine

#pragma once

#include <deque>

#include "engine/render/Renderer.h"
#include "engine/scenery/Swarm.h"

namespace engine {

class Json;

/// A place built of paper, ready to be drawn: camp, road, forest, harbour ... What moves in it is added by whoever draws.
///
/// Sheets that share a material become one mesh: a place is a dozen draw calls.
class Scenery {
public:
    /// `place` is one entry of the table of places, content/look/places.json; the things that stand there are built from the
    /// shapes of content/look/figures.json.
    Scenery(Renderer& renderer, const Json& place, const Json& things);
    ~Scenery();
    Scenery(const Scenery&) = delete;

    const std::vector<DrawItem>& Items() const { return items; }
    /// Lets motes drift and snow fall: where they are after so many seconds.
    void Drift(float seconds);

private:
    friend class PlaceBuilder;

    Renderer& renderer;
    std::vector<DrawItem> items;
    std::deque<Material> materials;
    std::vector<Texture> textures;
    std::vector<Swarm> swarms;  // their meshes are those of the first items
};

}  // namespace engine

#pragma once

#include "engine/scenery/PlaceLook.h"
#include "engine/scenery/Scenery.h"
#include "tools/content/scenery/Cast.h"

namespace content {

/// A place with its cast before a camera, in the same light as in the game.
class PlaceShot {
public:
    PlaceShot(engine::Renderer& renderer, const ModelMaker& maker, const engine::Json& place, const engine::Json& things);

    /// Figures go on with what they do, motes drift.
    void Step(float seconds);
    /// `aside`: how far the camera stands from its usual place. `more` stands there, too.
    engine::Pixels Take(engine::Target target, float aspect, engine::Vec3 aside = {}, std::span<const engine::DrawItem> more = {}) const;

private:
    engine::Renderer& renderer;
    engine::Scenery scenery;
    engine::PlaceLook look;
    Cast cast;
    float time = 0;
};

}  // namespace content

/*
 * Holds a place with its scenery and cast, lets time pass for them and photographs them through a
 * renderer. The scenery gets the summed-up time, the cast only the latest step.
 */
#include "tools/content/scenery/PlaceShot.h"

#include "engine/render/Renderer.h"

namespace content {
using namespace engine;

PlaceShot::PlaceShot(Renderer& renderer, const ModelMaker& maker, const Json& place, const Json& things)
    : renderer(renderer), scenery(renderer, place, things), look(place), cast(renderer, maker, place["cast"]) {}

void PlaceShot::Step(float seconds) {
    time += seconds;
    scenery.Drift(time);
    cast.Step(seconds);
}

Pixels PlaceShot::Take(Target target, float aspect, Vec3 aside, std::span<const DrawItem> more) const {
    PlaceLook from = look;
    // Eye and target move by the same offset, so the direction of view stays as it was.
    from.eye = from.eye + aside;
    from.target = from.target + aside;
    SceneView view;
    view.camera = from.Camera(aspect);
    view.light = look.Light();
    std::vector<DrawItem> items = scenery.Items();
    items.insert(items.end(), cast.Items().begin(), cast.Items().end());
    items.insert(items.end(), more.begin(), more.end());
    view.items = items;
    renderer.DrawScene(target, view, look.grade);
    return renderer.Capture(target);
}

}  // namespace content

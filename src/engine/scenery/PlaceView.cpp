/*
 * Puts a place on screen in two steps. Prepare hands its light, grade and view to the scene as
 * soon as the view is enabled or the place changes, while the scenery itself waits for Collect,
 * which has the renderer. Collect makes the scenery, builds it over one or more calls and adds its
 * items once it is complete.
 */
#include "engine/scenery/PlaceView.h"

#include "engine/json/Json.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/scenery/PlaceLook.h"

namespace engine {

MEMBERS(PlaceView, place, camera)
MAY_LACK(PlaceView, camera)

void PlaceView::OnEnable() {
    Drawable::OnEnable();
    Prepare();
}

// The same name again keeps the scenery already built. While inactive only the name is stored, and
// OnEnable prepares it later.
void PlaceView::Show(const String& value) {
    if (value == place) return;
    place = value;
    scenery = nullptr;
    if (IsActive()) Prepare();
}

void PlaceView::Prepare() {
    if (place.empty() || !table) return;  // without the table there is no picture
    if (!table->Has(place)) return LogError("there is no place \"" + place + "\"");
    const PlaceLook look((*table)[place]);
    SceneLighting& lighting = Object().GetOrAdd<SceneLighting>();
    // Light and lamps are passed on separately because look ends with this call, and the result of
    // its Light() holds no longer than look does.
    lighting.light = look.light;
    lighting.lamps = look.lamps;
    lighting.grade = look.grade;
    if (!camera) return;
    camera->fieldOfView = look.fieldOfView;
    camera->clearColor = look.clearColor;
    endsInHaze = look.clearColor == look.light.fog;
    camera->farthest = 200;  // the sky stands at 150
    camera->Object().SetPosition(look.eye);
    camera->Object().SetRotation(LookRotation(look.eye - look.target));
}

/// The haze changes with the light: by night no day shines in from beyond.
void PlaceView::OnLateUpdate() {
    const SceneLighting* now = endsInHaze && camera ? GetWorld().Service<SceneSystem>().Lighting() : nullptr;
    if (now) camera->clearColor = now->light.fog;
}

void PlaceView::Reveal(Vec3 eye, std::span<const Vec3> points, float least, float step) {
    if (scenery && scenery->IsBuilt()) scenery->Reveal(eye, points, least, step);
}

void PlaceView::Shade(const Func<Color(Vec3)>& tintAt) {
    if (scenery && scenery->IsBuilt()) scenery->Shade(tintAt);
}

void PlaceView::Collect(SceneItems& items) {
    if (!table || !things || !table->Has(place)) return;
    if (!scenery) scenery = std::make_unique<Scenery>(items.GetRenderer(), table, place, things);
    constexpr double Slice = 0.01, AtOnce = 60;  // seconds
    auto& scenes = GetWorld().Service<SceneSystem>();
    // Behind a cover each call builds for about 0.01 seconds, so frames keep coming; in the open
    // it may take up to 60 to finish at once. Until Build returns true no items are added.
    if (!scenery->Build(scenes.isCovered ? Slice : AtOnce)) return scenes.TellUnfinished();
    scenery->Drift(GetWorld().Clock().time);
    for (const DrawItem& item : scenery->Items()) items.Add(item);
}

}  // namespace engine

#include "screens/adventure/field/FieldLight.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "battle/rules/actor/IActor.h"
#include "battle/rules/stage/Stage.h"
#include "engine/json/Json.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/scenery/PlaceLook.h"
#include "engine/scenery/PlaceView.h"
#include "screens/adventure/field/AdventureEntityObject.h"

namespace game {

MEMBERS(FieldLight)

namespace {

constexpr size_t MostLamps = 10;  // of a picture, the company's own among them
constexpr Vec3 Flat{1, 0, 1};

}  // namespace

void FieldLight::OnCreate() {
    const PlaceView* place = GetWorld().Find<PlaceView>();
    if (!place || !PlaceView::table || !PlaceView::table->Has(place->place)) return;
    const Json& look = (*PlaceView::table)[place->place];
    const SceneLighting* own = place->Object().Get<SceneLighting>();
    if (!own || !look["play"].Has("dark")) return;
    _lighting = &Object().Add<SceneLighting>();
    _lighting->grade = own->grade;
    _day = own->light;
    _dark = PlaceLook(look["play"]["dark"]).light;
}

void FieldLight::OnLateUpdate() {
    const IActor* leader = Stage::PlayerActor();
    if (!_lighting || !leader) return;
    const Vec3 party = leader->Position() * Flat;
    ShowLamps(party);

    constexpr float Near = 5, Far = 11, PerSecond = 1.2f;
    float nearest = Far;
    for (const Lamp& lamp : std::span(_lighting->lamps).subspan(1)) nearest = std::min(nearest, Length(lamp.position * Flat - party));
    // The first lamp makes a warm spot in the dark; the more there are, the more of the day comes back.
    constexpr float First = 0.2f;
    const float brought = First + (1 - First) * float(_lighting->lamps.size() - 1) / (MostLamps - 1);
    const float wanted = std::clamp((Far - nearest) / (Far - Near), 0.0f, 1.0f) * brought, step = PerSecond * GetWorld().Clock().delta;
    _share = _share < 0 ? wanted : std::clamp(wanted, _share - step, _share + step);

    SceneLight& light = _lighting->light;
    light = Between(_dark, _day, _share);
    // Shadows move with the party, in steps: otherwise those that stand still were drawn anew in every frame.
    constexpr float Step = 4;
    light.shadowCenter = {std::round(party.x / Step) * Step, 0, std::round(party.z / Step) * Step};
}

/// The company's own first, then the nearest that burn.
void FieldLight::ShowLamps(Vec3 party) {
    constexpr Color Lantern{1, 0.77f, 0.53f, 0.95f}, Burning{1, 0.82f, 0.6f, 1.3f};
    std::array<std::pair<float, Vec3>, MostLamps> nearest;
    size_t count = 0;
    AdventureEntityObject::ForEachEntityObject([&](const AdventureEntityObject& object) {
        if (!object.Burns()) return;
        const Vec3 place = object.Object().Position();
        const float distance = Length(place * Flat - party);
        if (count == MostLamps - 1 && distance >= nearest[count - 1].first) return;
        if (count < MostLamps - 1) ++count;
        size_t at = count - 1;
        for (; at > 0 && nearest[at - 1].first > distance; --at) nearest[at] = nearest[at - 1];
        nearest[at] = {distance, place};
    });
    auto& lamps = _lighting->lamps;
    lamps.clear();
    const auto add = [&](Vec3 place, float reach, Color color) {
        color.a *= 1 - 0.8f * std::max(_share, 0.0f);  // by day nobody sees them
        lamps.push_back({place, reach, color});
    };
    add(party + Vec3{0, 2, 0}, 7.5f, Lantern);
    for (size_t i = 0; i < count; ++i) add(nearest[i].second + Vec3{0, 2.6f, 0}, 9, Burning);
}

}  // namespace game

/*
 * Reads a place's entry in the table into plain values for viewpoint, light, lamps and grade. The
 * constructor does all the reading, mostly with a fallback where a key is left out, and Camera and
 * Light then put results together from what it stored. Between stands apart and mixes two finished
 * lights.
 */
#include "engine/scenery/PlaceLook.h"

#include <algorithm>

#include "engine/json/Json.h"
#include "engine/render/Renderer.h"
#include "engine/scenery/SceneryParts.h"

namespace engine {

PlaceLook::PlaceLook(const Json& place)
    : eye(place.Has("eye") ? Vec3Of(place["eye"]) : Vec3{0, 4.3f, 11.6f}),
      target(place.Has("target") ? Vec3Of(place["target"]) : Vec3{0, 1.75f, -0.4f}),
      fieldOfView(place["fov"].Float(30)) {
    if (place.Has("plain")) clearColor = ColorOf(place["plain"].Text());
    ReadLight(place);
    ReadGrade(place["grade"], place["dark"].Int() != 0);
}

CameraView PlaceLook::Camera(float aspect) const {
    CameraView camera;
    camera.view = Mat4::LookAt(eye, target, {0, 1, 0});
    // With the default eye and target, away is about 12.3, so the planes are the floors 0.5 and
    // 200. From 400 away they become 300 and 500, which keeps the depth range narrow around the
    // target.
    const float away = Length(target - eye);  // maps are taken from so far that everything on them has one scale
    camera.projection = Mat4::Perspective(fieldOfView, aspect, std::max(0.5f, away - 100), std::max(200.0f, away + 100));
    camera.clearColor = clearColor;
    return camera;
}

SceneLight PlaceLook::Light() const {
    SceneLight result = light;
    result.lamps = lamps;
    return result;
}

void PlaceLook::ReadLight(const Json& place) {
    const Json& main = place["light"];
    // Whether "dir" is there decides both the kind of light and which key fills position, so
    // position holds a sun's "dir" or else a "lamp".
    light.sun = main.Has("dir");
    light.position = Vec3Of(main[light.sun ? "dir" : "lamp"]);
    light.range = main["range"].Float(15);
    light.strength = main["k"].Float(1);
    light.color = ColorOf(main["c"].Text());
    light.high = ColorOf(place["shade"][0].Text());
    light.low = ColorOf(place["shade"][1].Text());
    light.rim = ColorOf(place["rim"].Text());
    if (place.Has("rimFrom")) light.rimFrom = Vec3Of(place["rimFrom"]);
    light.fog = ColorOf(place["fog"][0].Text());
    light.fogFrom = place["fog"][1].Float();
    light.fogTo = place["fog"][2].Float();
    const Json& shadow = place["shadow"];
    light.shadowCenter = {shadow[0].Float(), 0, shadow[1].Float(-1)};
    light.shadowSize = shadow[2].Float(10.5f);
    for (const Json& lamp : place["lamps"]) {
        // The colour's alpha is overwritten by the sixth value of the lamp's list, whatever the
        // text gave.
        Color color = ColorOf(lamp[4].Text());
        color.a = lamp[5].Float();
        lamps.push_back({Vec3Of(lamp), lamp[3].Float(), color});
    }
}

void PlaceLook::ReadGrade(const Json& json, bool dark) {
    const auto color = [&](const char* name, Color otherwise) {
        // A list of three numbers gets alpha 1. For the vignette that alpha becomes the strength,
        // so three numbers there mean strength 1, not the fallback's 0.6 or 0.8.
        const Json& v = json[name];
        return v.IsList() ? Color{v[0].Float(), v[1].Float(), v[2].Float(), v[3].Float(1)} : otherwise;
    };
    grade.lo = color("lo", {0.016f, 0.01f, 0.042f, 1});
    grade.hi = color("hi", {1.02f, 1, 0.97f, 1});
    grade.vignette = color("vignette", dark ? Color{0.35f, 0.32f, 0.55f, 0.8f} : Color{0.45f, 0.42f, 0.66f, 0.6f});
    grade.vignetteStrength = grade.vignette.a;
    if (json.Has("center")) grade.vignetteCenter = {json["center"][0].Float(), json["center"][1].Float()};
    grade.saturation = json["saturation"].Float(1.05f);
    grade.curve = json["curve"].Float(0.1f);
}

SceneLight Between(const SceneLight& from, const SceneLight& to, float share) {
    // Starting from a copy of the second light means that whatever the two loops don't name, such
    // as position, sun and shadow, jumps to it at once. A field that should glide must be added to
    // a loop: fogTo going from 20 to 40 is 25 at share 0.25.
    SceneLight light = to;
    for (float SceneLight::* value : {&SceneLight::strength, &SceneLight::range, &SceneLight::fogFrom, &SceneLight::fogTo})
        light.*value = Lerp(from.*value, to.*value, share);
    for (Color SceneLight::* color : {&SceneLight::color, &SceneLight::high, &SceneLight::low, &SceneLight::rim, &SceneLight::fog})
        light.*color = Lerp(from.*color, to.*color, share);
    return light;
}

}  // namespace engine

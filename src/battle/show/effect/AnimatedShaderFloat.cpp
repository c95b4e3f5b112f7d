/*
 * Two components that write a curve's value into a number picked by name, one in the Material of
 * their own figure, the other in the light of the scene. The FloatOf overloads turn the name into
 * a pointer to the field; OnStart checks the name through the same overloads, and OnUpdate writes
 * through the pointer in each frame.
 */
#include "battle/show/effect/AnimatedShaderFloat.h"

#include "engine/base/Log.h"
#include "engine/model/Figure.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/scene/SceneCamera.h"

namespace game {

MEMBERS(AnimatedShaderFloat, parameterName, anim)
MEMBERS(AnimatedGlobalShaderFloat, parameterName, anim)

namespace {

// A new name needs a line here only: Check and OnUpdate both ask this function.
float* FloatOf(Material& look, const String& name) {
    return name == "_AdditionPower"   ? &look.glow
           : name == "_RimIntensity"  ? &look.rim.a
           : name == "_DissolvePower" ? &look.dissolve
                                      : nullptr;
}
float* FloatOf(SceneLight& light, const String& name) {
    return name == "_LightStrength" ? &light.strength : name == "_FogFrom" ? &light.fogFrom : name == "_FogTo" ? &light.fogTo : nullptr;
}

/// Whatever `look` is, it has no such number: said once, for whoever wrote the template.
template <class Look>
void Check(const String& name) {
    // Made just to have something to look the name up in; no figure or scene has to exist yet.
    Look look;
    if (!FloatOf(look, name)) LogWarning("nothing that is drawn has a number called " + std::string(name.View()));
}

}  // namespace

void AnimatedShaderFloat::OnStart() { Check<Material>(parameterName); }
void AnimatedShaderFloat::OnUpdate() {
    // Counts even without a figure, so one that comes later joins the curve at the present time,
    // not at its beginning.
    _elapsed += GetWorld().Clock().delta;
    Figure* figure = Object().Get<Figure>();
    if (float* number = figure ? FloatOf(figure->look, parameterName) : nullptr) *number = anim.At(_elapsed);
}

void AnimatedGlobalShaderFloat::OnStart() { Check<SceneLight>(parameterName); }
void AnimatedGlobalShaderFloat::OnUpdate() {
    _elapsed += GetWorld().Clock().delta;
    SceneLighting* lighting = GetWorld().Service<SceneSystem>().Lighting();
    if (float* number = lighting ? FloatOf(lighting->light, parameterName) : nullptr) *number = anim.At(_elapsed);
}

}  // namespace game

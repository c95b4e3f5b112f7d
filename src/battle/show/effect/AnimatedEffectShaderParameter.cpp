/*
 * Drives numbers of a figure's Material from a list of configs, each with its own clock and curve.
 * OnUpdate and OnEnable both go through Apply, which hands the figure's look to each config's
 * Update; that advances the time, asks Value for the curve's number and writes it to the field its
 * type selects. Of two configs with the same type, the later one in the list wins.
 */
#include "battle/show/effect/AnimatedEffectShaderParameter.h"

#include <cmath>

#include "engine/model/Figure.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/render/Renderer.h"

namespace game {

using Animated = AnimatedEffectShaderParameter;

const EnumType* EnumNames(const Animated::ParameterType*);
const EnumType* EnumNames(const Animated::LoopType*);
const EnumType* EnumNames(const Animated::ResetType*);
RECORD_ENUM_NAMED(Animated::ParameterType, "AnimatedEffectShaderParameter.ParameterType", None, AdditionPower, RimColor, RimPower,
                  DissolvePower)
RECORD_ENUM_NAMED(Animated::LoopType, "AnimatedEffectShaderParameter.LoopType", Once, Repeat, PingPong)
RECORD_ENUM_NAMED(Animated::ResetType, "AnimatedEffectShaderParameter.ResetType", NoReset, OnEnable)
RECORD_IN(AnimatedEffectShaderParameter, Config, type, startDelay, duration, loopType, resetType, floatCurve, startColor, endColor)
MEMBERS(AnimatedEffectShaderParameter, configs)

float Animated::Config::Value() const {
    // Needs at least one key, which Update makes sure of. A duration of 0 counts as one finished
    // pass.
    const float begins = floatCurve.keys.front().time, passes = duration > 0 ? elapsed / duration : 1;
    float share = 0;
    // Past the delay, with a duration of 2 and 2.5 elapsed, passes is 1.25: Once gives 1, Repeat
    // 0.25 and PingPong 0.75.
    if (elapsed >= startDelay)
        share = loopType == LoopType::Once     ? std::min(passes, 1.0f)
                : loopType == LoopType::Repeat ? passes - std::floor(passes)
                                               : 1 - std::abs(std::fmod(passes, 2.0f) - 1);
    return floatCurve.At(begins + (floatCurve.LastTime() - begins) * share);
}

void Animated::Config::Update(float seconds, Material& look) {
    // With fewer than two keys nothing is written and the time stands still.
    if (floatCurve.keys.size() < 2) return;
    elapsed += seconds;
    const float value = Value();
    if (type == ParameterType::AdditionPower) look.glow = value;
    if (type == ParameterType::RimPower) look.rim.a = value;
    if (type == ParameterType::DissolvePower) look.dissolve = value;
    if (type != ParameterType::RimColor) return;
    const Color color = Lerp(startColor, endColor, Clamp01(value));
    // Keeps the alpha, which belongs to RimPower.
    look.rim = {color.r, color.g, color.b, look.rim.a};
}

void Animated::Apply(float seconds) {
    Figure* figure = Object().Get<Figure>();
    for (const auto& config : configs)
        if (config && figure) config->Update(seconds, figure->look);
}
void Animated::OnEnable() {
    for (const auto& config : configs)
        if (config) config->ResetOn(ResetType::OnEnable);
    // Writes the values at once, without moving the time on, so that the figure doesn't show old
    // ones until the first update.
    Apply(0);
}
void Animated::OnUpdate() { Apply(GetWorld().Clock().delta); }

}  // namespace game

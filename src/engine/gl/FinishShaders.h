#pragma once

namespace engine::shaders {

/// Four pixels by four become one, of which only what is brighter than the threshold is left.
inline constexpr const char* BrightFragment = R"(
precision highp float;
uniform sampler2D picture;
uniform vec2 pixel;
uniform vec2 bloom;  // threshold, exposure
in vec2 vUv;
out vec4 result;
void main() {
    vec3 c = 0.25 * (texture(picture, vUv + pixel).rgb + texture(picture, vUv - pixel).rgb +
                     texture(picture, vUv + vec2(pixel.x, -pixel.y)).rgb + texture(picture, vUv + vec2(-pixel.x, pixel.y)).rgb);
    float most = max(c.r, max(c.g, c.b));
    c *= max(most - bloom.x, 0.0) / max(most, 0.001);
    result = vec4(1.0 - exp(-bloom.y * c), 1.0);
})";

/// SPILLING  light from bright parts is added
/// LOOK_UP   colours are replaced by a look-up picture; MASKED: where its mask is bright
inline constexpr const char* GradeFragment = R"(
precision highp float;
uniform sampler2D picture, spilled, lookUp, mask;
uniform vec4 lo, hi, vignette;  // vignette.a: strength
uniform vec4 how;               // saturation, curve, centre of the vignette
uniform float upsideDown, spill, lookUpShare;
in vec2 vUv;
out vec4 result;

#ifdef LOOK_UP
vec3 Replaced(vec3 c) {
    vec3 at = clamp(c, 0.0, 1.0) * 15.0;
    float square = min(floor(at.b), 14.0);
    vec2 place = vec2(at.r + 0.5 + square * 16.0, at.g + 0.5) / vec2(256.0, 16.0);
    return mix(textureLod(lookUp, place, 0.0).rgb, textureLod(lookUp, place + vec2(1.0 / 16.0, 0.0), 0.0).rgb, at.b - square);
}
#endif

void main() {
    vec2 uv = vec2(vUv.x, mix(vUv.y, 1.0 - vUv.y, upsideDown));
    vec4 s = texture(picture, uv);
#ifdef SPILLING
    s.rgb += texture(spilled, uv).rgb * spill * (1.0 - s.rgb);
#endif
    vec3 c = lo.rgb * s.a + s.rgb * (hi.rgb - lo.rgb);
    c = clamp(mix(vec3(dot(c, vec3(0.3, 0.59, 0.11))), c, how.x), 0.0, 1.0);
    c = mix(c, c * c * (3.0 - 2.0 * c), how.y);
    float edge = smoothstep(0.32, 0.82, length((uv - how.zw) * vec2(1.0, 0.82)));
    c *= mix(vec3(1.0), vignette.rgb, edge * vignette.a);
#ifdef LOOK_UP
    float share = lookUpShare;
#ifdef MASKED
    share *= texture(mask, vec2(uv.x, 1.0 - uv.y)).g;
#endif
    c = mix(c, Replaced(c) * s.a, share);
#endif
    result = vec4(c, s.a);
})";

}  // namespace engine::shaders

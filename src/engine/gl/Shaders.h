/*
 * GLSL sources for flat drawing: coloured, clipped pictures for the interface, and passes that
 * cover a whole target. `FullVertex` hands on `vUv`, the one input that `BlurFragment` needs.
 */
#pragma once

namespace engine::shaders {

// Textures are kept premultiplied, so that soft edges stay clean when pictures are scaled.

inline constexpr const char* UiVertex = R"(
layout(location=0) in vec2 position;
layout(location=1) in vec2 uv;
layout(location=2) in vec4 color;
uniform vec4 frame;  // from units to the picture: scale, shift
out vec2 vUv;
out vec4 vColor;
out vec2 vPlace;
void main() {
    vUv = uv;
    vColor = vec4(color.rgb * color.a, color.a);
    vPlace = position;
    gl_Position = vec4(position * frame.xy + frame.zw, 0.0, 1.0);
})";

// Colours are premultiplied, so fading scales all four channels at once, and alpha 0 in mode 2
// makes a premultiplied blend purely additive. With `clipSoft.x` at 10, a point 3 units inside the
// edge keeps 0.3.
inline constexpr const char* UiFragment = R"(
precision highp float;
uniform sampler2D picture;
uniform vec4 clip;       // centre, half size; half size 0: none
uniform vec2 clipSoft;
uniform int mode;        // 0 picture, 1 gray, 2 additive, 3 alpha only
in vec2 vUv;
in vec4 vColor;
in vec2 vPlace;
out vec4 result;
void main() {
    vec4 c = texture(picture, vUv);
    c = mode == 3 ? vColor * c.a : c * vColor;
    if (mode == 1) c.rgb = vec3(dot(c.rgb, vec3(0.3, 0.59, 0.11))) * 0.85;
    if (clip.z > 0.0) {
        vec2 inside = clip.zw - abs(vPlace - clip.xy);
        if (inside.x < 0.0 || inside.y < 0.0) discard;
        if (clipSoft.x > 0.0) c *= clamp(inside.x / clipSoft.x, 0.0, 1.0);
        if (clipSoft.y > 0.0) c *= clamp(inside.y / clipSoft.y, 0.0, 1.0);
    }
    if (mode == 2) c.a = 0.0;
    result = c;
})";

// Needs no vertex data: the numbers 0, 1 and 2 give the corners (-1,-1), (3,-1) and (-1,3), one
// triangle whose visible part fills the target with `vUv` from 0 to 1.
inline constexpr const char* FullVertex = R"(
out vec2 vUv;
void main() {
    vec2 p = vec2(float((gl_VertexID << 1) & 2), float(gl_VertexID & 2));
    vUv = p;
    gl_Position = vec4(p * 2.0 - 1.0, 0.0, 1.0);
})";

// The weights add up to 1, which keeps the brightness. The broken offsets fall between texels, so
// that linear filtering reads two with each fetch.
inline constexpr const char* BlurFragment = R"(
precision highp float;
uniform sampler2D picture;
uniform vec2 way;
in vec2 vUv;
out vec4 result;
void main() {
    vec4 c = texture(picture, vUv) * 0.227027;
    c += (texture(picture, vUv + way * 1.384615) + texture(picture, vUv - way * 1.384615)) * 0.316216;
    c += (texture(picture, vUv + way * 3.230769) + texture(picture, vUv - way * 3.230769)) * 0.070270;
    result = c;
})";

}  // namespace engine::shaders

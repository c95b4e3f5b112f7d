#pragma once

namespace engine::shaders {

// Textures are kept premultiplied, so that soft edges stay clean when pictures are scaled.

inline constexpr const char* UiVertex = R"(#version 300 es
layout(location=0) in vec2 position;
layout(location=1) in vec2 uv;
layout(location=2) in vec4 color;
uniform vec2 size;
out vec2 vUv;
out vec4 vColor;
out vec2 vPlace;
void main() {
    vUv = uv;
    vColor = vec4(color.rgb * color.a, color.a);
    vPlace = position;
    gl_Position = vec4(position.x / size.x * 2.0 - 1.0, 1.0 - position.y / size.y * 2.0, 0.0, 1.0);
})";

inline constexpr const char* UiFragment = R"(#version 300 es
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

// Bones come as three rows each: a figure has up to 40.
inline constexpr const char* SceneVertex = R"(#version 300 es
layout(location=0) in vec3 position;
layout(location=1) in vec3 normal;
layout(location=2) in vec4 color;
layout(location=3) in vec2 uv;
layout(location=4) in vec4 bones;
layout(location=5) in vec4 weights;
uniform mat4 model, viewProjection;
uniform vec4 boneRows[120];
uniform bool skinned;
uniform vec3 eye, lightPlace;
uniform mat4 shadowMatrix;
uniform vec4 lamps[10];      // place, radius
uniform vec3 lampColors[10];
uniform int lampCount;
out vec3 vPlace, vNormal, vLocal, vLamps;
out vec4 vColor, vShadow;
out vec2 vUv;
void main() {
    vec4 p = vec4(position, 1.0);
    vec3 n = normal;
    if (skinned) {
        vec4 rows[3] = vec4[3](vec4(0.0), vec4(0.0), vec4(0.0));
        for (int i = 0; i < 4; ++i) {
            int b = int(bones[i] + 0.5) * 3;
            for (int r = 0; r < 3; ++r) rows[r] += boneRows[b + r] * weights[i];
        }
        p = vec4(dot(rows[0], p), dot(rows[1], p), dot(rows[2], p), 1.0);
        n = vec3(dot(rows[0].xyz, n), dot(rows[1].xyz, n), dot(rows[2].xyz, n));
    }
    vec4 world = model * p;
    vPlace = world.xyz;
    vNormal = normalize(mat3(model) * n);
    vLocal = position;
    vColor = color;
    vUv = uv;
    vShadow = shadowMatrix * vec4(world.xyz + vNormal * 0.02, 1.0);
    vLamps = vec3(0.0);
    for (int i = 0; i < lampCount; ++i) {
        vec3 to = lamps[i].xyz - world.xyz;
        float d = length(to);
        float near = max(1.0 - d / lamps[i].w, 0.0);
        vLamps += lampColors[i] * near * near * (0.45 + 0.55 * max(dot(vNormal, to / max(d, 0.001)), 0.0));
    }
    gl_Position = viewProjection * world;
})";

inline constexpr const char* SceneFragment = R"(#version 300 es
precision highp float;
precision highp sampler2DShadow;
uniform sampler2D picture;
uniform sampler2D grainPicture;
uniform sampler2DShadow shadowMap;
uniform bool lit, sun, takesShadow;
uniform vec3 eye, lightPlace, lightColor, low, high, rimColor, fogColor;
uniform float range, fogFrom, fogTo, fogShare, grain, shine, dissolve;
uniform vec4 tint, flash, ownRim;
uniform mat4 view;
in vec3 vPlace, vNormal, vLocal, vLamps;
in vec4 vColor, vShadow;
in vec2 vUv;
out vec4 result;

float Shadow() {
    if (!takesShadow) return 1.0;
    vec3 p = vShadow.xyz / vShadow.w * 0.5 + 0.5;
    if (vShadow.w <= 0.0 || p.z > 1.0 || p.x < 0.0 || p.x > 1.0 || p.y < 0.0 || p.y > 1.0) return 1.0;
    p.z -= 0.001;
    const float o = 0.6 / 2048.0;
    return 0.25 * (texture(shadowMap, p + vec3(o, o, 0.0)) + texture(shadowMap, p + vec3(-o, o, 0.0)) +
                   texture(shadowMap, p + vec3(o, -o, 0.0)) + texture(shadowMap, p + vec3(-o, -o, 0.0)));
}

void main() {
    vec4 base = texture(picture, vUv);
    if (base.a > 0.0) base.rgb /= base.a;
    base *= vColor * tint;
    float noise = 0.0;
    if (grain > 0.0 || dissolve > 0.0) {
        // Streaks run along the thing's height, as in wood and cloth.
        noise = texture(grainPicture, vec2(vLocal.x * 38.0 + vLocal.z * 23.0, vLocal.y * 5.0) / 64.0).r - 0.5;
        base.rgb *= 1.0 + 0.34 * noise * grain;
    }
    if (dissolve > 0.0 && noise + 0.5 < dissolve) discard;
    vec3 c = base.rgb;
    if (lit) {
        vec3 n = normalize(gl_FrontFacing ? vNormal : -vNormal);
        vec3 toLight = sun ? normalize(lightPlace) : lightPlace - vPlace;
        float d = length(toLight);
        toLight /= d;
        float near = sun ? 1.0 : pow(max(1.0 - d / range, 0.0), 1.6);
        float facing = dot(n, toLight);
        float step = smoothstep(0.10, 0.16, facing) * (near > 0.0 ? Shadow() : 0.0);
        vec3 light = mix(low, high, n.y * 0.5 + 0.5) + lightColor * near * step * (0.82 + 0.18 * max(facing, 0.0)) + vLamps;
        c = base.rgb * light;
        vec3 toEye = normalize(eye - vPlace);
        float edge = 1.0 - max(dot(n, toEye), 0.0);
        vec3 back = normalize(vec3(view[0][2], 0.25, view[2][2]) * -1.0);
        float rim = smoothstep(0.55, 0.8, edge) * (0.4 + 0.6 * max(dot(n, back), 0.0)) * (n.y > 0.9 ? 0.0 : 1.0);
        c += rim * (0.35 + base.rgb) * rimColor;
        if (shine > 0.0) {
            vec3 mirrored = reflect(-toEye, n);
            float band = dot(mirrored, normalize(vec3(-0.45, 0.62, 0.64)));
            c += shine * (smoothstep(0.86, 0.88, band) * 0.5 + smoothstep(0.6, 0.62, band) * (1.0 - smoothstep(0.7, 0.72, band)) * 0.18);
        }
        c += ownRim.rgb * ownRim.a * smoothstep(0.45, 0.8, edge);
    }
    float edgeNow = 1.0 - max(dot(normalize(vNormal), normalize(eye - vPlace)), 0.0);
    c = mix(c, flash.rgb, clamp(flash.a * (0.16 + 0.84 * edgeNow), 0.0, 1.0));
    float fog = clamp((length(eye - vPlace) - fogFrom) / max(fogTo - fogFrom, 0.001), 0.0, 1.0) * fogShare;
    c = mix(c, fogColor, fog);
    result = vec4(c * base.a, base.a);
})";

inline constexpr const char* ShadowFragment = R"(#version 300 es
precision mediump float;
void main() {}
)";

inline constexpr const char* FullVertex = R"(#version 300 es
out vec2 vUv;
void main() {
    vec2 p = vec2(float((gl_VertexID << 1) & 2), float(gl_VertexID & 2));
    vUv = p;
    gl_Position = vec4(p * 2.0 - 1.0, 0.0, 1.0);
})";

inline constexpr const char* GradeFragment = R"(#version 300 es
precision highp float;
uniform sampler2D picture;
uniform vec3 lo, hi, vignette;
uniform float saturation, curve, vignetteStrength, gray;
in vec2 vUv;
out vec4 result;
void main() {
    vec4 s = texture(picture, vUv);
    vec3 c = lo + s.rgb * (hi - lo);
    float g = dot(c, vec3(0.3, 0.59, 0.11));
    c = mix(vec3(g), c, saturation * (1.0 - gray));
    c = clamp(c, 0.0, 1.0);
    c = mix(c, c * c * (3.0 - 2.0 * c), curve);
    float edge = smoothstep(0.32, 0.82, length((vUv - 0.5) * vec2(1.0, 0.72)));
    c *= mix(vec3(1.0), vignette, edge * vignetteStrength);
    result = vec4(c, s.a);
})";

inline constexpr const char* BlurFragment = R"(#version 300 es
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

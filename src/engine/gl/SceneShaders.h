/*
 * GLSL sources for drawing a scene and its shadows, put together from pieces. `FrameBlock` brings
 * the default precisions and the values that `SceneVertex`, `SceneFragment` and `KeptFragment`
 * read, so it must stand before them, and `ShadowLookup` before each fragment shader that calls
 * `Lit`. The std140 block must be filled in exactly its declared order and padding. With KEEP,
 * `SceneFragment` writes two colours: lit with the shadows of still things alone, and wholly
 * shadowed. `ShrinkFragment` scales both down, and `KeptFragment` blends from the second to the
 * first wherever moving things throw shadows. `CastVertex` and `ShrinkFragment` need no other
 * piece.
 */
#pragma once

namespace engine::shaders {

// One program for all things of a scene. Switches leave out what a thing does not need: software rasterisers run
// both sides of every branch.
//   LIT          takes the scene's light; else the colour is final
//   SKINNED      moved by bones; ONE_BONE: each vertex by one alone
//   FACE_CAMERA  corners stand in the plane of the picture
//   PICTURE      has a texture
//   LAMPS        some lamp reaches it
//   SHADOWS      takes shadows; SOFT_SHADOWS: four samples instead of one
//   GRAIN, SHINE the vertices' surface
//   RIM          the light behind the scene runs along its edges
//   FOG
//   MARKED       flash, own rim or dissolving
//   KEEP         drawn for keeping: also tells the colour in the shadow of the main light

inline constexpr const char* FrameBlock = R"(
precision highp float;
precision highp sampler2DShadow;
layout(std140) uniform Frame {
    mat4 viewProjection, pictureToMoving;  // and from the picture to the light's picture of moving things
    mat4 stillShadows, movingShadows;     // from the world to the light's pictures
    vec4 eye, right, up;                  // eye.w: 1 in sunlight
    vec4 light;                           // place of the lantern, or direction of the sun; range
    vec4 lightColor, low, high, rimColor, rimFrom;
    vec4 fogColor, fog;                   // from, 1 / length, lamps, -
    vec4 lamps[10], lampColors[10];       // place, radius
};
)";

// Bones come as three rows each: a figure has up to 40.
inline constexpr const char* SceneVertex = R"(
layout(location=0) in vec3 position;
layout(location=1) in vec3 normal;
layout(location=2) in vec4 color;
layout(location=3) in vec2 uv;
layout(location=4) in vec4 bones;
layout(location=5) in vec4 weights;
layout(location=6) in vec4 surface;
uniform mat4 model;
#ifdef SKINNED
uniform vec4 boneRows[120];
#endif
out vec3 vPlace, vNormal, vLocal, vLamps, vSurface;
out vec4 vColor, vStillShadow, vMovingShadow;
out vec2 vUv;
void main() {
    vec4 p = vec4(position, 1.0);
    vec3 n = normal;
#ifdef ONE_BONE
    int bone = int(bones.x) * 3;
    p = vec4(dot(boneRows[bone], p), dot(boneRows[bone + 1], p), dot(boneRows[bone + 2], p), 1.0);
    n = vec3(dot(boneRows[bone].xyz, n), dot(boneRows[bone + 1].xyz, n), dot(boneRows[bone + 2].xyz, n));
#elif defined(SKINNED)
    vec4 rows[3] = vec4[3](vec4(0.0), vec4(0.0), vec4(0.0));
    for (int i = 0; i < 4; ++i) {
        int b = int(bones[i] + 0.5) * 3;
        for (int r = 0; r < 3; ++r) rows[r] += boneRows[b + r] * weights[i];
    }
    p = vec4(dot(rows[0], p), dot(rows[1], p), dot(rows[2], p), 1.0);
    n = vec3(dot(rows[0].xyz, n), dot(rows[1].xyz, n), dot(rows[2].xyz, n));
#endif
    vec4 world = model * p;
#ifdef FACE_CAMERA
    world.xyz += (right.xyz * n.x + up.xyz * n.y) * length(model[0].xyz);
#endif
    vColor = color;
    vUv = uv;
#ifdef LIT
    vNormal = normalize(mat3(model) * n);
    vLocal = position;
    vSurface = surface.xyz;
    vec4 shifted = vec4(world.xyz + vNormal * 0.02, 1.0);
    vStillShadow = stillShadows * shifted;
    vMovingShadow = movingShadows * shifted;
    vLamps = vec3(0.0);
#ifdef LAMPS
    for (int i = 0; i < int(fog.z); ++i) {
        vec3 to = lamps[i].xyz - world.xyz;
        float d = length(to);
        float near = max(1.0 - d / lamps[i].w, 0.0);
        vLamps += lampColors[i].rgb * near * near * (0.45 + 0.55 * max(dot(vNormal, to / max(d, 0.001)), 0.0));
    }
#endif
#endif
    vPlace = world.xyz;
    gl_Position = viewProjection * world;
#ifdef FACE_CAMERA
    // A glow near the ground is as deep as the ground there, which would cut it off in a hard line.
    if (world.y < 0.03 && world.y > -3.0 && eye.y > 1.0) {
        vec4 ground = viewProjection * vec4(mix(world.xyz, eye.xyz, (0.03 - world.y) / (eye.y - world.y)), 1.0);
        gl_Position.z = ground.z / ground.w * gl_Position.w;
    }
#endif
})";

// `place` comes in the light's clip space. Dividing by w and mapping -1..1 to 0..1 gives a texture
// position in xy and, in z, the depth that the shadow sampler compares with the stored one. Taking
// 0.001 off that depth keeps a surface from shadowing itself through rounding. The soft variant
// averages four comparisons, each 0.6 of a texel off in both directions; with two of them in the
// light the result is 0.5. Outside of 0..1 one factor of `inside` is 0, so the mix yields 1;
// points with w at or below 0 lie behind the light and count as lit too.
inline constexpr const char* ShadowLookup = R"(
// 1 in the light. `p` is in the light's picture; outside of it nothing stands in the way.
float Lit(sampler2DShadow map, vec4 place) {
    vec3 p = place.xyz / place.w * 0.5 + 0.5;
    p.z -= 0.001;
#ifdef SOFT_SHADOWS
    vec2 o = 0.6 / vec2(textureSize(map, 0));
    float s = 0.25 * (texture(map, p + vec3(o.x, o.y, 0.0)) + texture(map, p + vec3(-o.x, o.y, 0.0)) +
                      texture(map, p + vec3(o.x, -o.y, 0.0)) + texture(map, p + vec3(-o.x, -o.y, 0.0)));
#else
    float s = texture(map, p);
#endif
    vec2 inside = step(vec2(0.0), p.xy) * step(p.xy, vec2(1.0));
    return place.w <= 0.0 ? 1.0 : mix(1.0, s, inside.x * inside.y);
}
)";

// Textures come premultiplied: the colour is divided by alpha first, with 0.004 as the floor
// against division by zero, then lit and fogged, and multiplied again at the end. Without SUN,
// `light.xyz` is a place and the light fades to nothing at the distance `light.w`; at half of it
// 0.5^1.6, about 0.33, is left. The narrow smoothstep on `facing` makes a hard edge between light
// and shade. `vSurface.x` leads from the shaded colour (0) to the plain one (1). KEEP leaves out
// `movingMap`, because `KeptFragment` adds those shadows later; taking them here too would freeze
// them into the kept picture.
inline constexpr const char* SceneFragment = R"(
uniform sampler2D picture, grainPicture;
uniform sampler2DShadow stillMap, movingMap;
uniform float fogShare, rimShare, dissolve, ownGlow;
uniform vec4 tint, flash, ownRim;
in vec3 vPlace, vNormal, vLocal, vLamps, vSurface;
in vec4 vColor, vStillShadow, vMovingShadow;
in vec2 vUv;
layout(location=0) out vec4 result;
#ifdef KEEP
layout(location=1) out vec4 shaded;
#endif

void main() {
    vec4 base = vColor * tint;
#ifdef PICTURE
    vec4 texel = texture(picture, vUv);
    base *= vec4(texel.rgb / max(texel.a, 0.004), texel.a);
#endif
    vec3 c = base.rgb, dark = c;
#if defined(GRAIN) || defined(MARKED)
    // Streaks run along the thing's height, as in wood and cloth.
    float noise = texture(grainPicture, vec2(vLocal.x * 38.0 + vLocal.z * 23.0, vLocal.y * 5.0 + vLocal.z * 9.0) / 128.0).r;
#endif
#ifdef MARKED
    if (noise < dissolve) discard;
#endif
#ifdef LIT
    vec3 albedo = c;
#ifdef GRAIN
    albedo *= 1.0 + 0.34 * (noise - 0.5) * vSurface.y;
#endif
    vec3 n = normalize(gl_FrontFacing ? vNormal : -vNormal);
#if defined(RIM) || defined(SHINE) || defined(MARKED)
    vec3 toEye = normalize(eye.xyz - vPlace);
    float edge = 1.0 - max(dot(n, toEye), 0.0);
#endif
#ifdef SUN
    float facing = dot(n, light.xyz), near = 1.0;
#else
    vec3 toLight = light.xyz - vPlace;
    float d = length(toLight);
    float facing = dot(n, toLight) / d, near = pow(max(1.0 - d / light.w, 0.0), 1.6);
#endif
    float lit = smoothstep(0.10, 0.16, facing);
#ifdef SHADOWS
    lit *= Lit(stillMap, vStillShadow);
#ifndef KEEP
    lit *= Lit(movingMap, vMovingShadow);
#endif
#endif
    vec3 ambient = mix(low.rgb, high.rgb, n.y * 0.5 + 0.5) + vLamps;
    vec3 direct = lightColor.rgb * (near * lit * (0.82 + 0.18 * smoothstep(0.1, 1.0, facing)));
    vec3 rest = vec3(0.0);
#ifdef RIM
    float rim = smoothstep(0.55, 0.8, edge) * max(0.4 + 0.6 * dot(n, rimFrom.xyz), 0.0) * (1.0 - smoothstep(0.6, 0.92, n.y));
    rest = rimColor.rgb * (rim * rimShare) * (0.35 + albedo);
#endif
#ifdef SHINE
    // A window's reflection: two hard bands.
    vec3 mirrored = reflect(-toEye, n);
    float w = dot(mirrored, vec3(-0.451, 0.621, 0.641));
    float band = smoothstep(0.86, 0.885, w) + 0.55 * (smoothstep(0.60, 0.62, w) - smoothstep(0.70, 0.72, w));
    albedo *= 1.0 - 0.3 * vSurface.z * smoothstep(0.0, 0.3, -mirrored.y);
    rest += (albedo * 0.45 + vec3(0.5, 0.46, 0.38)) * (band * vSurface.z * (0.35 + 0.65 * lit));
#endif
    c = mix(albedo * (ambient + direct) + rest, base.rgb, vSurface.x);
    dark = mix(albedo * ambient + rest, base.rgb, vSurface.x);
#ifdef MARKED
    c += base.rgb * ownGlow;
    float eaten = dissolve > 0.0 ? step(noise, dissolve + 0.1) : 0.0;  // where it is about to go
    c += ownRim.rgb * ownRim.a * max(smoothstep(0.45, 0.8, edge), eaten);
    c = mix(c, flash.rgb, clamp(flash.a * (0.16 + 0.84 * smoothstep(0.5, 0.78, edge)), 0.0, 1.0));
#endif
#elif defined(MARKED)
    c = mix(c, flash.rgb, clamp(flash.a, 0.0, 1.0));
#endif
#ifdef FOG
    float far = clamp((distance(eye.xyz, vPlace) - fog.x) * fog.y, 0.0, 1.0) * fogShare;
#ifdef LIT
    far *= 1.0 - vSurface.x * 0.7;
#endif
    c = mix(c, fogColor.rgb, far);
    dark = mix(dark, fogColor.rgb, far);
#endif
    result = vec4(c * base.a, base.a);
#ifdef KEEP
    shaded = vec4(dark * base.a, base.a);
#endif
})";

/// For shadow maps.
inline constexpr const char* CastVertex = R"(
layout(location=0) in vec3 position;
layout(location=4) in vec4 bones;
layout(location=5) in vec4 weights;
uniform mat4 model, lightMatrix;
#ifdef SKINNED
uniform vec4 boneRows[120];
#endif
void main() {
    vec4 p = vec4(position, 1.0);
#ifdef ONE_BONE
    int bone = int(bones.x) * 3;
    p = vec4(dot(boneRows[bone], p), dot(boneRows[bone + 1], p), dot(boneRows[bone + 2], p), 1.0);
#elif defined(SKINNED)
    vec3 sum = vec3(0.0);
    for (int i = 0; i < 4; ++i) {
        int b = int(bones[i] + 0.5) * 3;
        sum += vec3(dot(boneRows[b], p), dot(boneRows[b + 1], p), dot(boneRows[b + 2], p)) * weights[i];
    }
    p.xyz = sum;
#endif
    gl_Position = lightMatrix * (model * p);
})";
// Only depth matters in a shadow map, and the rasteriser writes that from `gl_Position` without
// help, so there is neither an output nor a float that would need a precision. Nothing is
// discarded either: clear spots of a texture and the holes that `dissolve` eats into a thing in
// `SceneFragment` leave no gaps in the depth written here.
inline constexpr const char* CastFragment = R"(
void main() {})";

/// Brings a kept scene, drawn at twice the size, to the size of the picture.
inline constexpr const char* ShrinkFragment = R"(
precision highp float;
uniform sampler2D picture, second;
uniform highp sampler2D depths;
in vec2 vUv;
layout(location=0) out vec4 result;
layout(location=1) out vec4 shaded;
void main() {
    result = texture(picture, vUv);
    shaded = texture(second, vUv);
    gl_FragDepth = texelFetch(depths, ivec2(vUv * vec2(textureSize(depths, 0)) - 0.5), 0).r;
})";

/// A kept scene with the shadows that moving things throw on it.
inline constexpr const char* KeptFragment = R"(
uniform sampler2D picture, second;
uniform highp sampler2D depths;
uniform sampler2DShadow movingMap;
in vec2 vUv;
out vec4 result;
void main() {
    float depth = texture(depths, vUv).r;
    vec4 lit = texture(picture, vUv);
#ifdef SHADOWS
    lit = mix(texture(second, vUv), lit, Lit(movingMap, pictureToMoving * vec4(vec3(vUv, depth) * 2.0 - 1.0, 1.0)));
#endif
    result = lit;
    gl_FragDepth = depth;
})";

}  // namespace engine::shaders

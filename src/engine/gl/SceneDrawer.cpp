/*
 * Draws a view's items with OpenGL, first gathering them into one sorted list from which both the
 * shadow maps and the picture are drawn. What stands still is kept between frames: its shadow map
 * and, when the camera stands too, its finished picture, each found again by a hash of its
 * contents. What moves is cast and drawn anew and laid over that. Collect has to run first, as the
 * later steps read the list, the lamps and the flags it sets; Use has to run before DrawThings or
 * PutKept, as it binds the frame's values and shadow maps they read.
 */
#include "engine/gl/SceneDrawer.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/gl/SceneShaders.h"
#include "engine/gl/Shaders.h"
#include "engine/render/Renderer.h"

namespace engine {
namespace {

// Both are sizes of fixed arrays: SetBones sends at most 40 bones as 120 rows and Frame holds at
// most 10 lamps. What goes beyond is left out without a word.
constexpr size_t MostBones = 40, MostLamps = 10;
constexpr GLsizei MostMovingTriangles = 80'000;  // without a graphics card; some twenty figures

// Which lines a program has; see SceneShaders.h.
enum Switch : uint32_t {
    Lit = 1,
    Skinned = 2,
    FaceCamera = 4,
    Picture = 8,
    Shadows = 16,
    SoftShadows = 32,
    Grain = 64,
    Shine = 128,
    Fog = 256,
    Marked = 512,
    Keep = 1024,
    Sun = 2048,
    DepthOnly = 4096,
    PutBack = 8192,
    OneBone = 16384,
    Lamps = 32768,
    Rim = 65536,
};
// The place of a name is the number of its bit above, so both lists must grow together: Rim is
// 65536, bit 16, and "RIM" is the entry with index 16.
constexpr const char* SwitchNames[] = {"LIT",        "SKINNED",  "FACE_CAMERA", "PICTURE", "SHADOWS", "SOFT_SHADOWS",
                                       "GRAIN",      "SHINE",    "FOG",         "MARKED",  "KEEP",    "SUN",
                                       "DEPTH_ONLY", "PUT_BACK", "ONE_BONE",    "LAMPS",   "RIM"};

// Texture units.
enum Unit : int { PictureUnit, GrainUnit, StillUnit, MovingUnit, SecondUnit, DepthUnit };

// The plain material is static, so that Collect may keep its address in the list like that of an
// item's own.
const Material& MaterialOf(const DrawItem& item) {
    static const Material plain;
    return item.material ? *item.material : plain;
}

/// Glass too: a tree that fades keeps its shadow until it can't be seen at all. Who is more hole than figure yet throws none.
bool Casts(const Material& m) {
    return m.castsShadow && m.lit && (m.queue == Queue::Solid || m.queue == Queue::Glass) && m.dissolve < 0.5f && m.tint.a > 0;
}

/// How a thing's vertices follow bones.
uint32_t BoneSwitches(const DrawItem& item, const GlMesh& mesh) {
    // OneBone comes only together with Skinned. An item without bones gets neither, even if its
    // mesh is marked oneBone.
    return item.bones.empty() ? 0u : mesh.oneBone ? Skinned | OneBone : uint32_t(Skinned);
}

// Needs the depth mask to be on, since glClear leaves depth alone while it is off.
void Clear(const CameraView& camera) {
    const Color c = camera.clearColor;
    // Color is multiplied by alpha because DrawThings blends with GL_ONE for the source, which
    // expects that of all that lies in the target.
    glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, c.a);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

/// All corners beyond one side of the picture.
bool IsOutside(const Box& box, const Mat4& toPicture) {
    // Counts corners beyond the left, right, lower, upper and near side. Comparing with w instead
    // of dividing by it keeps corners behind the eye on their proper side. The far side isn't
    // tested, and a box that passes a corner of the picture diagonally may count as inside, which
    // costs only some drawing.
    int beyond[5] = {};
    for (int i = 0; i < 8; ++i) {
        const Vec3 corner = box.Corner(i);
        const Vec4 p = toPicture.Transform({corner.x, corner.y, corner.z, 1});
        beyond[0] += p.x < -p.w;
        beyond[1] += p.x > p.w;
        beyond[2] += p.y < -p.w;
        beyond[3] += p.y > p.w;
        beyond[4] += p.z < -p.w;
    }
    // Only 8 of 8 corners beyond the same side prove that nothing shows; 4 to the left and 4 above
    // prove nothing.
    return std::find(beyond, beyond + 5, 8) != beyond + 5;
}

/// A number that tells different contents apart.
class Key {
public:
    // Values are mixed in one after another, so the same values in another order give another key.
    template <class... T>
    Key& Add(const T&... values) {
        (One(values), ...);
        return *this;
    }
    // The lowest bit is always set, so a key is never 0. SetQuality relies on that when it writes
    // 0 for "matches nothing".
    uint64_t Value() const { return hash | 1; }

private:
    void One(uint32_t v) { hash = (hash ^ v) * 0x9E3779B97F4A7C15ull, hash ^= hash >> 29; }
    void One(int v) { One(uint32_t(v)); }
    void One(bool v) { One(uint32_t(v)); }
    void One(float v) {
        // Floats count by their bits, so even the smallest change gives other input, and 0 and -0
        // differ.
        uint32_t bits;
        std::memcpy(&bits, &v, 4);
        One(bits);
    }
    void One(Vec3 v) { Add(v.x, v.y, v.z); }
    void One(const Color& c) { Add(c.r, c.g, c.b, c.a); }
    void One(const Mat4& m) {
        for (const float v : m.m) One(v);
    }
    uint64_t hash = 0x243F6A8885A308D3ull;
};

// From the world to the light's picture. The same matrix has to be used for casting a map and for
// looking things up in it.
Mat4 LightMatrix(const SceneLight& light) {
    if (light.sun) {
        // For the sun, position is only a direction. The eye is put 25 towards it from the center,
        // so depths 1 to 50 reach from 24 before the center to 25 behind it. The slight tilt in
        // the up direction keeps LookAt working when the sun stands straight overhead.
        const Vec3 to = Normalized(light.position);
        const float s = light.shadowSize;
        return Mat4::Orthographic(-s, s, -s, s, 1, 50) * Mat4::LookAt(light.shadowCenter + to * 25, light.shadowCenter, {0, 1, 0.01f});
    }
    // Any other light looks straight down from where it is. Up is along z here, because y would be
    // parallel to the line of sight.
    return Mat4::Perspective(150, 1, 0.25f, light.range * 1.2f) * Mat4::LookAt(light.position, light.position - Vec3{0, 1, 0}, {0, 0, 1});
}

/// The part of a picture in which some points lie, both ways from -1 to 1.
struct Part {
    // Starts inside out, so that the first point sets both ends. With no points at all, Share
    // gives a width and height of -1, which PutKept takes as nothing to shade.
    float low[2] = {1, 1}, high[2] = {-1, -1};
    bool whole = false;

    void Add(const Mat4& toPicture, Vec3 point) {
        const Vec4 p = toPicture.Transform({point.x, point.y, point.z, 1});
        // Dividing by a w near or below zero would throw the point far off or to the wrong side.
        // The part counts as whole from then on, whatever else is added.
        if (p.w <= 0.01f) {  // beside or behind the eye
            whole = true;
            return;
        }
        for (int i = 0; i < 2; ++i) {
            const float v = (i ? p.y : p.x) / p.w;
            low[i] = std::min(low[i], v);
            high[i] = std::max(high[i], v);
        }
    }
    /// As shares of the picture, from its lower left corner.
    Rect Share() const {
        if (whole) return {0, 0, 1, 1};
        // Clamping cuts off what lies beyond the picture: from -0.5 to 3 becomes a start of 0.25
        // and a width of 0.75.
        const auto share = [](float v) { return Clamp01(v * 0.5f + 0.5f); };
        const float x = share(low[0]), y = share(low[1]);
        return {x, y, share(high[0]) - x, share(high[1]) - y};
    }
    /// Brings the part to the full size, so that shadows in it are sharp.
    Mat4 Matrix() const {
        Mat4 m;
        if (whole) return m;
        for (int i = 0; i < 2; ++i) {
            // In coarse steps: shadows would crawl if the part changed with every breath.
            const float from = std::max(std::floor(low[i] * 16 - 0.5f) / 16, -1.0f),
                        to = std::min(std::ceil(high[i] * 16 + 0.5f) / 16, 1.0f);
            // Without points, from is 0.9375 and to is -0.9375. The axis is then left as it was.
            if (to <= from) continue;
            // A part from 0.1 to 0.3 is widened to 0.0625 and 0.375. The scale is then 2 / 0.3125
            // = 6.4 and the shift -1.4, which brings 0.0625 to -1 and 0.375 to 1.
            m.m[i * 5] = 2 / (to - from);
            m.m[12 + i] = -(to + from) / (to - from);
        }
        return m;
    }
};

}  // namespace

/// The block "Frame" of the shaders.
struct SceneDrawer::Frame {
    // Use copies this struct to the graphics memory as it is, so the order and types of the
    // members must agree with the shaders' block. With nothing but matrices and vectors of four
    // there are no gaps to care about.
    Mat4 viewProjection, pictureToMoving, stillShadows, movingShadows;
    Vec4 eye, right, up, light, lightColor, low, high, rimColor, rimFrom, fogColor, fog;
    Vec4 lamps[MostLamps], lampColors[MostLamps];

    explicit Frame(const SceneView& view) {
        const auto rgb = [](const Color& c, float strength = 1) { return Vec4{c.r * strength, c.g * strength, c.b * strength, 0}; };
        const auto with = [](Vec3 v, float w) { return Vec4{v.x, v.y, v.z, w}; };
        const SceneLight& l = view.light;
        const Mat4& v = view.camera.view;
        // The last column of the inverted view is the eye's place in the world. The eye's w tells
        // the shaders whether the light is a sun.
        const Mat4 world = v.Inverted();
        viewProjection = view.camera.projection * v;
        // Both start with the light's full view; Draw narrows the moving one to what moves.
        stillShadows = movingShadows = LightMatrix(l);
        eye = {world.m[12], world.m[13], world.m[14], l.sun ? 1.0f : 0.0f};
        // The first two rows of the view are the camera's right and up directions in the world.
        right = {v.m[0], v.m[4], v.m[8], 0};
        up = {v.m[1], v.m[5], v.m[9], 0};
        light = with(l.sun ? Normalized(l.position) : l.position, l.range);
        lightColor = rgb(l.color, l.strength);
        low = rgb(l.low);
        high = rgb(l.high);
        rimColor = rgb(l.rim);
        rimFrom = with(Normalized(l.rimFrom), 0);
        fogColor = rgb(l.fog);
        const size_t count = std::min(l.lamps.size(), MostLamps);
        // Holds the start, one over the length, and the number of lamps. Fog from 10 to 30 gives
        // 0.05 per unit; if it ends where it starts or before, the length counts as 0.001 rather
        // than dividing by zero.
        fog = {l.fogFrom, 1 / std::max(l.fogTo - l.fogFrom, 0.001f), float(count), 0};
        for (size_t i = 0; i < count; ++i) {
            lamps[i] = with(l.lamps[i].position, l.lamps[i].radius);
            // A lamp's strength is the alpha of its color.
            lampColors[i] = rgb(l.lamps[i].color, l.lamps[i].color.a);
        }
    }
};

// Creates GL objects, so a context must be current by then.
SceneDrawer::SceneDrawer(const std::unordered_map<uint32_t, GlMesh>& meshes) : meshes(meshes) {
    glGenVertexArrays(1, &emptyArray);
    glGenBuffers(1, &frameBuffer);
    shrinking = std::make_unique<GlProgram>(shaders::FullVertex, shaders::ShrinkFragment);

    constexpr int Side = 128;
    std::vector<uint8_t> noise(Side * Side * 4);
    uint32_t seed = 7;
    // The seed is fixed, so the grain is the same at each start. The top eight bits are taken
    // because the low bits of such a generator repeat after few steps.
    for (uint8_t& v : noise) v = uint8_t((seed = seed * 1664525u + 1013904223u) >> 24);
    glGenTextures(1, &grain);
    glBindTexture(GL_TEXTURE_2D, grain);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, Side, Side, 0, GL_RGBA, GL_UNSIGNED_BYTE, noise.data());
    glGenerateMipmap(GL_TEXTURE_2D);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    // Use binds this map of one pixel wherever there is no real one. The list is still empty here,
    // so the map holds only the cleared, farthest depth.
    Cast(none, 1, {}, Which::Moving);  // nothing in it: everything is in the light
}

void SceneDrawer::SetQuality(const RenderQuality& value) {
    quality = value;
    // A key of 0 matches nothing, so maps and pictures are made again under the new settings,
    // while their memory stays for reuse.
    for (KeptShadows& k : keptShadows) k.key = 0;
    for (KeptPicture& k : keptPictures) k.key = 0;
}

void SceneDrawer::DrawFull() {
    // No vertex data is read, but core GL still wants a vertex array bound. Program, viewport,
    // scissor and blending are up to the caller.
    glBindVertexArray(emptyArray);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

// ---- one frame ----

void SceneDrawer::Draw(const GlTarget& to, const SceneView& view, const Grade& grade) {
    ++frames;
    const Rect& part = view.camera.viewport;
    // The viewport counts from the top, GL rows from the bottom unless the target has its top row
    // first. A part with y 0 and height 0.25 in 800 rows starts at row 600, or at 0 when the top
    // comes first.
    const int x = int(part.x * float(to.width)), y = int((to.TopFirst() ? part.y : 1 - part.y - part.height) * float(to.height));
    const int fullWidth = std::max(int(part.width * float(to.width)), 1), fullHeight = std::max(int(part.height * float(to.height)), 1);
    // The scene is drawn at this size, and the finisher brings it to the full one. At least one
    // pixel is left each way.
    const int width = std::max(int(float(fullWidth) * quality.sharpness), 1),
              height = std::max(int(float(fullHeight) * quality.sharpness), 1);

    Collect(view);
    Frame frame(view);
    const bool shadows = quality.shadows, castsMoving = shadows && Any(Which::Moving, true);
    // Null when nothing stands; Use then falls back on the empty map.
    const KeptShadows* standing = Any(Which::Still, false) ? &KeepShadows(view.light) : nullptr;
    if (castsMoving) {
        Part part;
        for (const Thing& t : things)
            for (int corner = 0; corner < 8 && !t.item->still && Casts(*t.material); ++corner)
                part.Add(frame.stillShadows, t.box.Corner(corner));
        // The light's view is zoomed to the boxes of the moving things that cast, so half the map
        // size goes a long way. Cast and the shaders get the same zoomed matrix, or shadows would
        // land in the wrong place.
        frame.movingShadows = part.Matrix() * frame.stillShadows;
        // Leads from a place in the camera's picture straight to the moving map, by way of the
        // world.
        frame.pictureToMoving = frame.movingShadows * frame.viewProjection.Inverted();
        Cast(moving, quality.shadowSize / 2, frame.movingShadows, Which::Moving);
    }
    // Has to come before the raw target is bound, as it binds framebuffers, a viewport and Frame
    // values of its own. Null means there is no finished picture, and then all is drawn anew.
    const GlTarget* kept = standing && view.stillCamera ? KeepPicture(*standing, view, frame, width, height) : nullptr;

    // Without smoothWhileMoving, edges are smoothed only if the camera stands and the scenery
    // needn't be drawn in this frame. DrawThings and the soft shadows read this flag, so it is set
    // before them.
    smooth = quality.smoothEdges && !crowded && (quality.smoothWhileMoving || (view.stillCamera && (kept || !standing)));
    const GlTarget raw = scratch.Take(width, height, smooth ? GlTarget::With::Samples : GlTarget::With::Depth);
    glBindFramebuffer(GL_FRAMEBUFFER, raw.frame);
    glViewport(0, 0, width, height);
    // Both ways below write depth: one clears it, the other puts back the kept one.
    glDepthMask(GL_TRUE);
    Use(frame, standing ? standing->map.depth : 0, castsMoving ? moving.depth : 0);
    if (kept) {
        // This covers every pixel of the raw target, so nothing is cleared on this path, and only
        // what moves is still to be drawn.
        PutKept(*kept, castsMoving ? ShadedPart(view, frame) : Rect());
        DrawThings(Which::Moving, false, shadows);
    } else {
        Clear(view.camera);
        DrawThings(Which::All, false, shadows);
    }

    // The finisher gets a plain texture, so a picture with several samples per pixel is brought
    // down first.
    const GLuint finished = smooth ? Resolved(raw, {0, 0, width, height}) : raw.texture;
    finisher.Draw(to, {x, y, fullWidth, fullHeight}, {finished, width, height}, view.camera, grade);
}

GLuint SceneDrawer::Resolved(const GlTarget& raw, const Finisher::Place& part) {
    const GlTarget plain = scratch.Take(raw.width, raw.height, GlTarget::With::Nothing);
    const int right = part.x + part.width, upper = part.y + part.height;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, raw.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, plain.frame);
    // Source and destination are the same rectangle because GL can't move or stretch while it
    // resolves samples. Outside of it the plain target holds nothing of use.
    glBlitFramebuffer(part.x, part.y, right, upper, part.x, part.y, right, upper, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    return plain.texture;
}

// Casts the standing shadows ahead of the frame that needs them. True only if this call did cast a
// map: the counter stays as it is when the map was known, nothing stands or shadows are off.
bool SceneDrawer::Prepare(const SceneView& view) {
    Collect(view);
    if (!Any(Which::Still, false)) return false;
    const uint64_t before = shadowsCast;
    KeepShadows(view.light);
    return shadowsCast != before;
}

void SceneDrawer::DrawOver(const GlTarget& to, const Finisher::Place& place, const SceneView& view) {
    Collect(view);
    Frame frame(view);
    glEnable(GL_SCISSOR_TEST);
    // The scissor also holds glClear back, so depth outside the place stays untouched.
    glScissor(place.x, place.y, place.width, place.height);
    // When this returns false it has changed no GL state, so the target the caller has bound is
    // still bound for the plain way below, which binds none itself.
    if (!DrawSmoothlyOver(to, place, frame)) {
        glViewport(place.x, place.y, place.width, place.height);
        if (to.TopFirst()) {
            Mat4 turned;
            // Turning the picture upside down also reverses the winding of each triangle. Front
            // faces are therefore clockwise until the drawing is done, or culling would remove the
            // wrong sides.
            turned.m[5] = -1;
            frame.viewProjection = turned * frame.viewProjection;
            glFrontFace(GL_CW);
        }
        glDepthMask(GL_TRUE);
        // Only depth is cleared; the colors that are already there are what is drawn over.
        glClear(GL_DEPTH_BUFFER_BIT);
        Use(frame, 0, 0);
        DrawThings(Which::All, false, false);
        glFrontFace(GL_CCW);
    }
    glDisable(GL_SCISSOR_TEST);
}

// Draws into a target of several samples per pixel, resolves it and lays the result over what is
// there. Only the pixels around the things are touched. Returns false, before any drawing, if the
// plain way should be taken.
bool SceneDrawer::DrawSmoothlyOver(const GlTarget& to, const Finisher::Place& place, const Frame& frame) {
    constexpr int MostWithoutCard = 200'000;  // pixels: where the processor draws, only small figures, which need it most
    Part part;
    bool hasBody = false;
    for (const Thing& t : things) {
        if (!t.seen) continue;
        // At least one solid thing must be in sight, or smoothing isn't worth its cost.
        hasBody = hasBody || (t.material->queue == Queue::Solid && !t.material->additive);
        for (int corner = 0; corner < 8; ++corner) part.Add(frame.viewProjection, t.box.Corner(corner));
    }
    if (!quality.smoothEdges || !hasBody) return false;
    // Scenes in memory start with their lowest row.
    const auto mirrored = [&to](const Finisher::Place& p) {
        // Applied twice it gives back the same place: in 600 rows, a place of height 200 at 100
        // goes to 300, and 300 goes to 100.
        return Finisher::Place{p.x, to.TopFirst() ? to.height - p.y - p.height : p.y, p.width, p.height};
    };
    const Finisher::Place seen = mirrored(place);
    const Rect share = part.Share();
    const int left = int(share.x * float(seen.width)), low = int(share.y * float(seen.height));
    // The start and the size are both rounded down, so 2 pixels are added to reach the far edge.
    // In a width of 100, a share from 0.255 to 0.588 gives a start of 25 and a width of 35, up to
    // 60. The limit keeps it inside the place.
    const Finisher::Place drawn{seen.x + left, seen.y + low, std::min(int(share.width * float(seen.width)) + 2, seen.width - left),
                                std::min(int(share.height * float(seen.height)) + 2, seen.height - low)};
    // 500 by 400 pixels are still drawn smoothly without a card, 500 by 401 are not.
    if (drawn.width <= 0 || drawn.height <= 0 || (!quality.smoothWhileMoving && drawn.width * drawn.height > MostWithoutCard)) return false;

    const GlTarget raw = scratch.Take(to.width, to.height, GlTarget::With::Samples);
    glBindFramebuffer(GL_FRAMEBUFFER, raw.frame);
    glViewport(seen.x, seen.y, seen.width, seen.height);
    // Limits the clearing, the drawing and the resolving to these pixels, though the target is as
    // large as the whole picture.
    glScissor(drawn.x, drawn.y, drawn.width, drawn.height);
    glDepthMask(GL_TRUE);
    // Transparent, not the camera's color, so that pixels without a thing bring nothing along.
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    Use(frame, 0, 0);
    DrawThings(Which::All, false, false);
    const GLuint picture = Resolved(raw, drawn);
    const Finisher::Place back = mirrored(drawn);
    // The target may count its rows the other way, so the rectangle is turned back before the
    // result is laid over it.
    glScissor(back.x, back.y, back.width, back.height);
    finisher.Draw(to, {0, 0, to.width, to.height}, {picture, to.width, to.height}, {.clear = false}, {});
    return true;
}

// Fills the list with addresses of the view's items and materials, so the view must live until the
// drawing from it is done.
void SceneDrawer::Collect(const SceneView& view) {
    things.clear();
    sun = view.light.sun;
    lamps = view.light.lamps;
    const Mat4 toPicture = view.camera.projection * view.camera.view;
    for (const DrawItem& item : view.items) {
        const auto mesh = meshes.find(item.mesh.id);
        // Items whose mesh is unknown or has no triangles drop out here, so the later steps
        // needn't check.
        if (mesh == meshes.end() || mesh->second.full.count == 0) continue;
        const GlMesh& m = mesh->second;
        Box box;
        // With bones, the box is built from the boxes of the single bones, each moved by its bone,
        // as the mesh's own box doesn't follow a pose.
        if (item.bones.empty()) box = m.box.Moved(item.transform);
        for (size_t bone = 0; bone < std::min(item.bones.size(), m.boneBoxes.size()); ++bone)
            if (!m.boneBoxes[bone].IsEmpty()) box.Add(m.boneBoxes[bone].Moved(item.transform * item.bones[bone]));
        const Material& material = MaterialOf(item);
        // Things out of sight stay in the list, since their shadows may still fall into the
        // picture. What turns to the camera always counts as seen, because its box doesn't turn
        // with it.
        const bool seen = material.faceCamera || !IsOutside(box, toPicture);
        // The camera looks along -z, so the sign is changed to make far things larger.
        const float far = -view.camera.view.Point((box.low + box.high) * 0.5f).z;
        // A distance that isn't a number would break the strict order std::sort needs, so it
        // becomes 0.
        things.push_back({&item, &material, &m, box, seen, std::isfinite(far) ? far : 0});
    }
    GLsizei moving = 0;
    for (const Thing& t : things)
        if (t.seen && !t.item->still) moving += t.mesh->full.count / 3;
    // Counts the full forms in sight. When it is crowded, moving things are drawn and cast in
    // their simple form, and Draw gives up smooth edges.
    crowded = !quality.smoothWhileMoving && moving > MostMovingTriangles;
    // Plain keys, and every frame: nothing may be allocated. What is equal stays in the order of the view's list.
    std::sort(things.begin(), things.end(), [](const Thing& a, const Thing& b) {
        // Solid things come first, then the other queues in the order of their numbers.
        const Queue queue = a.material->queue;
        const auto turn = [](Queue q) { return q == Queue::Solid ? -1 : int(q); };
        if (queue != b.material->queue) return turn(queue) < turn(b.material->queue);
        // What is seen through scenery comes between it and the bodies, which then cover all of it that isn't hidden.
        const auto layer = [](const Thing& t) { return t.item->still ? 0 : t.material->inFront ? 1 : 2; };
        if (queue == Queue::Solid && layer(a) != layer(b)) return layer(a) < layer(b);
        // std::sort doesn't keep equal things in order, so the address of the item decides, which
        // follows the view's list.
        if (queue == Queue::Background || a.far == b.far) return a.item < b.item;
        // Solid things go from near to far, so hidden pixels are dropped early. The others go from
        // far to near, as blending needs what lies behind to be there already.
        return queue == Queue::Solid ? a.far < b.far : a.far > b.far;
    });
}

// Meant for Still and Moving; All would be taken for Moving.
bool SceneDrawer::Any(Which which, bool casting) const {
    return std::any_of(things.begin(), things.end(),
                       [&](const Thing& t) { return t.item->still == (which == Which::Still) && (!casting || Casts(*t.material)); });
}

// ---- shadows ----

const SceneDrawer::KeptShadows& SceneDrawer::KeepShadows(const SceneLight& light) {
    Key key;
    // The light's colors are left out, as they don't change what a shadow map holds.
    key.Add(light.sun, light.position, light.range, light.shadowCenter, light.shadowSize);
    for (const Thing& t : things)
        if (t.item->still && Casts(*t.material)) key.Add(t.mesh->array, t.mesh->version, t.item->transform);
    // The entry may still belong to other contents, so the comparison of keys below decides
    // whether its map is of use.
    KeptShadows& kept = Recall(keptShadows, key.Value(), frames);
    // With shadows off, the key is stored without casting, as KeepPicture builds on it. Turning
    // them on goes through SetQuality, which clears the keys, so the map is cast then.
    if (kept.key != key.Value() && quality.shadows) {
        Cast(kept.map, quality.shadowSize, LightMatrix(light), Which::Still);
        ++shadowsCast;
    }
    kept.key = key.Value();
    return kept;
}

void SceneDrawer::Cast(ShadowMap& map, int size, const Mat4& matrix, Which which) {
    // Texture and framebuffer are made again only if the size changes, because storage from
    // glTexStorage2D can't be resized.
    if (map.size != size) {
        if (map.frame) {
            glDeleteTextures(1, &map.depth);
            glDeleteFramebuffers(1, &map.frame);
        }
        map.size = size;
        glGenTextures(1, &map.depth);
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, map.depth);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, size, size);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        // A lookup gives the result of a comparison with the depth, not the depth itself, and
        // linear filtering then softens the edge.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
        glGenFramebuffers(1, &map.frame);
        glBindFramebuffer(GL_FRAMEBUFFER, map.frame);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, map.depth, 0);
        // The framebuffer has depth only, so GL is told that there is no color to write.
        const GLenum nothing = GL_NONE;
        glDrawBuffers(1, &nothing);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, map.frame);
    glViewport(0, 0, size, size);
    // Sets all the state it needs, since DrawThings leaves its own behind. The depth mask must be
    // on before the clear.
    glEnable(GL_DEPTH_TEST);
    glDepthMask(GL_TRUE);
    glDepthFunc(GL_LESS);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    glClear(GL_DEPTH_BUFFER_BIT);
    // Whether a thing is seen doesn't matter here: a shadow can reach into the picture from
    // outside.
    for (const Thing& t : things) {
        if (t.item->still != (which == Which::Still) || !Casts(*t.material)) continue;
        GlProgram& program = ProgramFor(DepthOnly | BoneSwitches(*t.item, *t.mesh));
        program.Use();
        program.Set("lightMatrix", matrix);
        program.Set("model", t.item->transform);
        SetBones(program, *t.item);
        glBindVertexArray(t.mesh->array);
        const GlForm& form = crowded && which == Which::Moving ? t.mesh->simple : t.mesh->full;
        glDrawElements(GL_TRIANGLES, form.castCount, GL_UNSIGNED_INT, GlForm::At(form.castFirst));
    }
}

// ---- what stands ----

const GlTarget* SceneDrawer::KeepPicture(const KeptShadows& shadows, const SceneView& view, const Frame& frame, int width, int height) {
    // It is drawn at twice the size, which not every card has room for.
    static const GLint largest = [] {
        GLint side = 0;
        glGetIntegerv(GL_MAX_TEXTURE_SIZE, &side);
        return side;
    }();
    // Only the width is doubled as a whole. The height is drawn in strips, each at twice a quarter
    // of it.
    if (width * 2 > largest) return nullptr;
    const SceneLight& l = view.light;
    Key key;
    // The mixing takes 32 bits at a time, so the shadows' key goes in as two halves. Through it, a
    // new shadow map also leads to a new picture.
    key.Add(uint32_t(shadows.key), uint32_t(shadows.key >> 32), width, height, view.camera.clear, view.camera.view, view.camera.projection,
            view.camera.clearColor, l.color, l.strength, l.high, l.low, l.rim, l.rimFrom, l.fog, l.fogFrom, l.fogTo);
    for (const Lamp& lamp : l.lamps) key.Add(lamp.position, lamp.radius, lamp.color);
    for (const Thing& t : things) {
        if (!t.item->still) continue;
        const Material& m = *t.material;
        key.Add(t.mesh->array, t.mesh->version, t.item->transform, m.texture.id, int(m.queue), m.lit, m.additive, m.twoSided, m.takesShadow,
                m.faceCamera, m.inFront, m.fog, m.rimShare, m.tint, m.flash, m.rim, m.dissolve);
    }
    KeptPicture& kept = Recall(keptPictures, key.Value(), frames);
    const bool isKnown = kept.key == key.Value();
    // Rows counts how much is finished from below, and the picture may be used only when it
    // reaches the full height. Other contents start again from 0.
    if (isKnown && kept.rows == height) return &kept.picture;
    if (!isKnown) kept.rows = 0;
    kept.key = key.Value();

    // It takes several frames' time. Without a graphics card it is begun when the same comes again, as it doesn't while a light fades in,
    // and done bit by bit.
    const bool isSlow = !quality.smoothWhileMoving;
    // The key has been stored by now, so the next frame with the same contents gets past this
    // line.
    if (isSlow && !isKnown) return nullptr;
    const bool hasRoom = kept.picture.width == width && kept.picture.height == height;
    if (!hasRoom) {
        if (kept.picture.frame) kept.picture.Free();
        kept.picture = GlTarget::Make(width, height, GlTarget::With::SecondAndDepth);
    }
    // At twice the size, then brought down: smooth edges cost nothing when they are drawn once. In strips, as memory that is touched for
    // the first time costs more than the drawing. The last one lies over its neighbour where the height can't be shared out.
    constexpr int Strips = 4;
    // Rounded up, so that four strips are enough: 1081 rows give strips of 271. The first three
    // start at 0, 271 and 542; the last would start at 813 but is moved to 810, so that it ends at
    // 1081.
    const int rows = (height + Strips - 1) / Strips;
    const GlTarget large = scratch.Take(width * 2, rows * 2, GlTarget::With::SecondAndDepth);
    if (isSlow && !hasRoom) return nullptr;  // fresh memory is enough for one frame
    do {
        const int first = std::min(kept.rows, height - rows);
        Frame strip = frame;
        Mat4 part;
        // Stretches one strip over the full height. With 800 rows, strips of 200 and a first row
        // of 200, the scale is 4 and the shift 1, so the strip's edges at -0.5 and 0 come to -1
        // and 1.
        part.m[5] = float(height) / float(rows);
        part.m[13] = float(height - 2 * first) / float(rows) - 1;
        strip.viewProjection = part * frame.viewProjection;
        glBindFramebuffer(GL_FRAMEBUFFER, large.frame);
        glViewport(0, 0, large.width, large.height);
        glDepthMask(GL_TRUE);
        Clear(view.camera);
        // The moving map is left out: moving shadows must not be baked into a picture that is
        // kept.
        Use(strip, shadows.map.depth, 0);
        DrawThings(Which::Still, true, quality.shadows);

        glBindFramebuffer(GL_FRAMEBUFFER, kept.picture.frame);
        glViewport(0, first, width, rows);
        // GL writes depth only while the depth test is on, so the test stays on and lets
        // everything pass.
        glEnable(GL_DEPTH_TEST);
        glDepthFunc(GL_ALWAYS);
        glDisable(GL_BLEND);
        shrinking->Use();
        shrinking->Set("picture", PictureUnit);
        shrinking->Set("second", SecondUnit);
        shrinking->Set("depths", DepthUnit);
        glActiveTexture(GL_TEXTURE0 + SecondUnit);
        glBindTexture(GL_TEXTURE_2D, large.second);
        glActiveTexture(GL_TEXTURE0 + DepthUnit);
        glBindTexture(GL_TEXTURE_2D, large.depth);
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, large.texture);
        DrawFull();
        // Without a card the loop ends after one strip, and the next frame goes on from here; with
        // one, all strips are done at once.
        kept.rows = first + rows;
    } while (!isSlow && kept.rows < height);
    return kept.rows == height ? &kept.picture : nullptr;
}

// The share of the picture in which moving shadows can fall, so that PutKept looks them up only
// there.
Rect SceneDrawer::ShadedPart(const SceneView& view, const Frame& frame) const {
    const SceneLight& light = view.light;
    Part part;
    for (const Thing& t : things) {
        if (t.item->still || !Casts(*t.material)) continue;
        for (int i = 0; i < 8; ++i) {
            // From each corner the shadow runs on, away from the light, down to the ground.
            const Vec3 corner = t.box.Corner(i), away = light.sun ? -Normalized(light.position) : corner - light.position;
            part.Add(frame.viewProjection, corner);
            // Follows the ray to a height of -0.1. From a corner at 1.9 with away.y at -0.8 that
            // is 2 / 0.8 = 2.5 times away. If the ray hardly falls, it has no useful end, and the
            // whole picture is taken.
            if (away.y < -0.01f) part.Add(frame.viewProjection, corner + away * (std::max(corner.y + 0.1f, 0.0f) / -away.y));
            else part.whole = true;
        }
    }
    return part.Share();
}

// Fills the whole bound target from the kept picture, which must be of the same size, as the
// scissor rectangles are in its pixels.
void SceneDrawer::PutKept(const GlTarget& kept, const Rect& shaded) {
    glActiveTexture(GL_TEXTURE0 + SecondUnit);
    glBindTexture(GL_TEXTURE_2D, kept.second);
    glActiveTexture(GL_TEXTURE0 + DepthUnit);
    glBindTexture(GL_TEXTURE_2D, kept.depth);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, kept.texture);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_ALWAYS);
    glDisable(GL_BLEND);
    // Each pixel once: around the shaded part without shadows, and in it with them.
    const int left = int(shaded.x * float(kept.width)), low = int(shaded.y * float(kept.height)),
              right = std::min(int((shaded.x + shaded.width) * float(kept.width)) + 2, kept.width),
              high = std::min(int((shaded.y + shaded.height) * float(kept.height)) + 2, kept.height);
    const auto put = [this](int x, int y, int toX, int toY) {
        // Bands at the edge may be empty, and glScissor refuses negative sizes.
        if (toX <= x || toY <= y) return;
        glScissor(x, y, toX - x, toY - y);
        DrawFull();
    };
    glEnable(GL_SCISSOR_TEST);
    ProgramFor(PutBack).Use();
    if (shaded.width <= 0 || shaded.height <= 0) {
        put(0, 0, kept.width, kept.height);
    } else {
        // The lower and upper bands take the full width, the left and right ones only the rows
        // between, so nothing is drawn twice.
        put(0, 0, kept.width, low);
        put(0, high, kept.width, kept.height);
        put(0, low, left, high);
        put(right, low, kept.width, high);
        ProgramFor(PutBack | Shadows | (quality.smoothEdges ? uint32_t(SoftShadows) : 0u)).Use();
        put(left, low, right, high);
    }
    glDisable(GL_SCISSOR_TEST);
}

// ---- things ----

bool SceneDrawer::LampReaches(const Box& box) const {
    return std::any_of(lamps.begin(), lamps.end(), [&](const Lamp& lamp) {
        const Vec3 p = lamp.position;
        // The point of the box that is nearest to the lamp. For a box from 0 to 2 and a lamp at 5
        // along one axis, that is 2, at a distance of 3: a radius of 3.5 reaches it, one of
        // exactly 3 doesn't.
        const Vec3 nearest{Clamp(p.x, box.low.x, box.high.x), Clamp(p.y, box.low.y, box.high.y), Clamp(p.z, box.low.z, box.high.z)};
        return Length(nearest - p) < lamp.radius;
    });
}

void SceneDrawer::Use(const Frame& frame, GLuint stillMap, GLuint movingMap) {
    glBindBuffer(GL_UNIFORM_BUFFER, frameBuffer);
    // New storage is asked for each time, so draws already under way keep the values they were
    // given.
    glBufferData(GL_UNIFORM_BUFFER, sizeof frame, &frame, GL_STREAM_DRAW);
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, frameBuffer);
    glActiveTexture(GL_TEXTURE0 + GrainUnit);
    glBindTexture(GL_TEXTURE_2D, grain);
    glActiveTexture(GL_TEXTURE0 + StillUnit);
    // Without a map, the one in which everything is lit stands in, so programs with shadows work
    // without a case of their own.
    glBindTexture(GL_TEXTURE_2D, stillMap ? stillMap : none.depth);
    glActiveTexture(GL_TEXTURE0 + MovingUnit);
    glBindTexture(GL_TEXTURE_2D, movingMap ? movingMap : none.depth);
    // Unit 0 is PictureUnit. DrawThings binds its pictures without choosing a unit, so another
    // active one would lose its shadow map or grain.
    glActiveTexture(GL_TEXTURE0);
}

// Each combination of switches is built when it is first asked for and then kept, so a new one
// costs its compiling in the middle of a frame.
GlProgram& SceneDrawer::ProgramFor(uint32_t switches) {
    auto& program = programs[switches];
    if (program) return *program;
    std::string lines;
    for (size_t i = 0; i < std::size(SwitchNames); ++i)
        if (switches & 1u << i) lines += std::string("#define ") + SwitchNames[i] + "\n";
    if (switches & DepthOnly) program = std::make_unique<GlProgram>(shaders::CastVertex, shaders::CastFragment, lines);
    else if (switches & PutBack)
        program =
            std::make_unique<GlProgram>(shaders::FullVertex, shaders::KeptFragment, lines + shaders::FrameBlock + shaders::ShadowLookup);
    else
        program =
            std::make_unique<GlProgram>(shaders::SceneVertex, shaders::SceneFragment, lines + shaders::FrameBlock + shaders::ShadowLookup);
    const GLuint block = glGetUniformBlockIndex(program->Id(), "Frame");
    // Binding point 0 is where Use puts the frame buffer. A program that doesn't have the block is
    // left alone.
    if (block != GL_INVALID_INDEX) glUniformBlockBinding(program->Id(), block, 0);
    // Uniforms can be set only on the program in use. The units stay with the program, so once is
    // enough.
    program->Use();
    program->Set("picture", PictureUnit);
    program->Set("grainPicture", GrainUnit);
    program->Set("stillMap", StillUnit);
    program->Set("movingMap", MovingUnit);
    program->Set("second", SecondUnit);
    program->Set("depths", DepthUnit);
    return *program;
}

void SceneDrawer::SetBones(GlProgram& program, const DrawItem& item) {
    if (item.bones.empty()) return;
    // Each bone goes as three rows of four, since the last row of such a matrix is always 0, 0, 0,
    // 1. The matrix is stored by columns, so row r is gathered in steps of 4, and its shift ends
    // up in w.
    Vec4 rows[MostBones * 3];
    const size_t count = std::min(item.bones.size(), MostBones);
    for (size_t b = 0; b < count; ++b)
        for (size_t r = 0; r < 3; ++r) {
            const float* m = item.bones[b].m;
            rows[b * 3 + r] = {m[r], m[4 + r], m[8 + r], m[12 + r]};
        }
    glUniform4fv(program.At("boneRows"), GLsizei(count * 3), &rows[0].x);
}

void SceneDrawer::DrawThings(Which which, bool keep, bool shadows) {
    // Equal depth must pass, or the second pass of a thing with oneLayer would draw nothing.
    glDepthFunc(GL_LEQUAL);
    for (const Thing& t : things) {
        if (!t.seen || (which != Which::All && t.item->still != (which == Which::Still))) continue;
        const Material& m = *t.material;
        uint32_t switches = 0;
        const auto turn = [&](uint32_t what, bool on) { switches |= on ? what : 0; };
        // The rarer effects share one switch, so that ordinary things get a program without them
        // and needn't set their values.
        const bool marked = m.flash.a > 0 || m.rim.a > 0 || m.dissolve > 0 || m.glow > 0;
        turn(Lit, m.lit);
        switches |= BoneSwitches(*t.item, *t.mesh);
        turn(FaceCamera, m.faceCamera);
        turn(Picture, bool(m.texture));
        turn(Fog, m.fog > 0);
        turn(Keep, keep);
        turn(Marked, marked);
        if (m.lit) {
            turn(Sun, sun);
            turn(Rim, m.rimShare > 0);
            turn(Lamps, LampReaches(t.box));
            turn(Grain, t.mesh->grainy);
            turn(Shine, t.mesh->shiny);
            turn(Shadows, shadows && m.takesShadow);
            // Soft shadows cost more, so they are for the kept picture, drawn once, and for
            // standing things when edges are smooth.
            turn(SoftShadows, shadows && m.takesShadow && (keep || (smooth && t.item->still)));
        }
        GlProgram& program = ProgramFor(switches);
        program.Use();
        program.Set("model", t.item->transform);
        program.Set("tint", m.tint);
        program.Set("fogShare", m.fog);
        program.Set("rimShare", m.rimShare);
        if (marked) {
            program.Set("flash", m.flash);
            program.Set("ownRim", m.rim);
            program.Set("dissolve", m.dissolve);
            program.Set("ownGlow", m.glow);
        }
        SetBones(program, *t.item);

        const bool solid = m.queue == Queue::Solid && !m.additive;
        // Only solid things write depth, so that what is seen through glass or glow isn't cut off
        // by it.
        glDepthMask(solid);
        // Without the depth test no depth is written either, so the bodies that come later in the
        // order can cover these things.
        if (m.inFront) glDisable(GL_DEPTH_TEST);
        else glEnable(GL_DEPTH_TEST);
        if (solid) glDisable(GL_BLEND);
        else glEnable(GL_BLEND);
        // Additive things add their color but leave the target's alpha as it is.
        if (m.additive) glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE);
        else glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        if (m.twoSided || m.faceCamera) glDisable(GL_CULL_FACE);
        else glEnable(GL_CULL_FACE);
        if (m.texture) glBindTexture(GL_TEXTURE_2D, m.texture.id);
        glBindVertexArray(t.mesh->array);
        const GlForm& form = crowded && !t.item->still ? t.mesh->simple : t.mesh->full;
        if (m.oneLayer) {
            // First only the depth of the nearest surface is laid down, with colors off. The draw
            // below then passes only at that depth, so a see-through thing doesn't show its own
            // back parts.
            glDepthMask(GL_TRUE);
            glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
            glDrawElements(GL_TRIANGLES, form.count, GL_UNSIGNED_INT, GlForm::At(form.first));
            glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
        }
        const bool isFlat = m.inFront && !t.item->bones.empty();  // a body's shape needs no more than its shadow does
        glDrawElements(GL_TRIANGLES, isFlat ? form.castCount : form.count, GL_UNSIGNED_INT,
                       GlForm::At(isFlat ? form.castFirst : form.first));
    }
    // The depth mask must be on again, or the next glClear would leave the old depth in place.
    glDepthMask(GL_TRUE);
    glDisable(GL_CULL_FACE);
    glBindVertexArray(0);
}

}  // namespace engine

#include "engine/gl/GlRenderer.h"

#include <algorithm>
#include <cstddef>
#include <stdexcept>
#include <unordered_map>

#include <GLES3/gl3.h>

#include "engine/base/Log.h"
#include "engine/base/Sort.h"
#include "engine/gl/Shaders.h"

namespace engine {
namespace {

constexpr int ShadowSize = 2048;
constexpr size_t MostBones = 40;
constexpr size_t MostLamps = 10;

GLuint Compile(GLenum kind, const char* source) {
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint fine = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
    if (!fine) {
        char text[2000] = {};
        glGetShaderInfoLog(shader, sizeof text, nullptr, text);
        throw std::runtime_error(std::string("shader: ") + text);
    }
    return shader;
}

/// A program with its uniforms found once.
class Program {
public:
    Program(const char* vertex, const char* fragment) {
        id = glCreateProgram();
        const GLuint v = Compile(GL_VERTEX_SHADER, vertex), f = Compile(GL_FRAGMENT_SHADER, fragment);
        glAttachShader(id, v);
        glAttachShader(id, f);
        glLinkProgram(id);
        GLint fine = 0;
        glGetProgramiv(id, GL_LINK_STATUS, &fine);
        if (!fine) {
            char text[2000] = {};
            glGetProgramInfoLog(id, sizeof text, nullptr, text);
            throw std::runtime_error(std::string("shader program: ") + text);
        }
        glDeleteShader(v);
        glDeleteShader(f);
    }
    ~Program() { glDeleteProgram(id); }

    void Use() const { glUseProgram(id); }
    GLint At(const char* name) {
        for (const auto& [known, place] : places)
            if (known == name) return place;  // literals: the same pointer in one file
        const GLint place = glGetUniformLocation(id, name);
        places.emplace_back(name, place);
        return place;
    }
    void Set(const char* name, int v) { glUniform1i(At(name), v); }
    void Set(const char* name, float v) { glUniform1f(At(name), v); }
    void Set(const char* name, Vec2 v) { glUniform2f(At(name), v.x, v.y); }
    void Set(const char* name, Vec3 v) { glUniform3f(At(name), v.x, v.y, v.z); }
    void Set(const char* name, Vec4 v) { glUniform4f(At(name), v.x, v.y, v.z, v.w); }
    void SetRgb(const char* name, Color c, float strength = 1) { glUniform3f(At(name), c.r * strength, c.g * strength, c.b * strength); }
    void Set(const char* name, Color c) { glUniform4f(At(name), c.r, c.g, c.b, c.a); }
    void Set(const char* name, const Mat4& m) { glUniformMatrix4fv(At(name), 1, GL_FALSE, m.m); }

private:
    GLuint id;
    std::vector<std::pair<const char*, GLint>> places;
};

struct GlMesh {
    GLuint array = 0, vertices = 0, indices = 0;
    GLsizei count = 0;
};

struct GlTarget {
    GLuint frame = 0, texture = 0, depth = 0;
    int width = 0, height = 0;
};

std::vector<uint8_t> Premultiplied(const Pixels& pixels) {
    std::vector<uint8_t> data = pixels.data;
    for (size_t i = 0; i < data.size(); i += 4) {
        const unsigned a = data[i + 3];
        if (a == 255) continue;
        for (size_t c = 0; c < 3; ++c) data[i + c] = uint8_t((data[i + c] * a + 127) / 255);
    }
    return data;
}

class GlRenderer final : public Renderer {
public:
    GlRenderer(int width, int height, bool hasWindow)
        : ui(shaders::UiVertex, shaders::UiFragment),
          scene(shaders::SceneVertex, shaders::SceneFragment),
          shadow(shaders::SceneVertex, shaders::ShadowFragment),
          grade(shaders::FullVertex, shaders::GradeFragment),
          blur(shaders::FullVertex, shaders::BlurFragment) {
        if (hasWindow) window = {0, 0, 0, width, height};
        else window = MakeTarget(width, height, true);
        glGenVertexArrays(1, &emptyArray);
        MakeUiBuffers();
        MakeShadowMap();
        Pixels one(1, 1);
        std::fill(one.data.begin(), one.data.end(), uint8_t(255));
        white = CreateTexture(one, false);
        grain = CreateTexture(GrainPicture(), true);
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        glPixelStorei(GL_PACK_ALIGNMENT, 1);
    }

    void ResizeWindow(int width, int height) {
        if (window.frame) {
            Free(window);
            window = MakeTarget(width, height, true);
        } else {
            window.width = width;
            window.height = height;
        }
    }

    // ---- resources ----

    Texture CreateTexture(const Pixels& pixels, bool repeat) override {
        GLuint id = 0;
        glGenTextures(1, &id);
        glBindTexture(GL_TEXTURE_2D, id);
        const auto data = Premultiplied(pixels);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, pixels.width, pixels.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, data.data());
        if (repeat) glGenerateMipmap(GL_TEXTURE_2D);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, repeat ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
        return {id};
    }

    void UpdateTexture(Texture texture, int x, int y, const Pixels& part) override {
        glBindTexture(GL_TEXTURE_2D, texture.id);
        const auto data = Premultiplied(part);
        glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, part.width, part.height, GL_RGBA, GL_UNSIGNED_BYTE, data.data());
    }

    Mesh CreateMesh(const MeshData& data) override {
        GlMesh mesh;
        mesh.count = GLsizei(data.indices.size());
        glGenVertexArrays(1, &mesh.array);
        glBindVertexArray(mesh.array);
        glGenBuffers(1, &mesh.vertices);
        glBindBuffer(GL_ARRAY_BUFFER, mesh.vertices);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(data.vertices.size() * sizeof(Vertex)), data.vertices.data(), GL_STATIC_DRAW);
        glGenBuffers(1, &mesh.indices);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.indices);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(data.indices.size() * 4), data.indices.data(), GL_STATIC_DRAW);
        const auto attribute = [](GLuint at, GLint size, GLenum type, bool normalized, size_t offset) {
            glEnableVertexAttribArray(at);
            glVertexAttribPointer(at, size, type, normalized, sizeof(Vertex), reinterpret_cast<const void*>(offset));
        };
        attribute(0, 3, GL_FLOAT, false, offsetof(Vertex, position));
        attribute(1, 3, GL_FLOAT, false, offsetof(Vertex, normal));
        attribute(2, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, color));
        attribute(3, 2, GL_FLOAT, false, offsetof(Vertex, uv));
        attribute(4, 4, GL_UNSIGNED_BYTE, false, offsetof(Vertex, bones));
        attribute(5, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, weights));
        glBindVertexArray(0);
        meshes[mesh.array] = mesh;
        return {mesh.array};
    }

    Target CreateTarget(int width, int height) override {
        const GlTarget target = MakeTarget(width, height, true);
        targets[target.frame] = target;
        return {target.frame};
    }

    Texture TextureOf(Target target) override { return {Find(target).texture}; }
    Vec2 SizeOf(Target target) override {
        const GlTarget& t = Find(target);
        return {float(t.width), float(t.height)};
    }

    void Release(Texture texture) override { glDeleteTextures(1, &texture.id); }
    void Release(Mesh mesh) override {
        const auto found = meshes.find(mesh.id);
        if (found == meshes.end()) return;
        glDeleteVertexArrays(1, &found->second.array);
        glDeleteBuffers(1, &found->second.vertices);
        glDeleteBuffers(1, &found->second.indices);
        meshes.erase(found);
    }
    void Release(Target target) override {
        const auto found = targets.find(target.id);
        if (found == targets.end()) return;
        Free(found->second);
        targets.erase(found);
    }

    // ---- the interface ----

    void DrawUi(Target target, const UiList& list) override {
        if (list.batches.empty()) return;
        const GlTarget& to = Find(target);
        glBindFramebuffer(GL_FRAMEBUFFER, to.frame);
        glViewport(0, 0, to.width, to.height);
        StartUi(list);
        for (const UiBatch& batch : list.batches) {
            if (batch.scene) {
                DrawSceneBatch(target, to, list, batch);
                StartUi(list);
                continue;
            }
            const Rect& c = batch.clip;
            ui.Set("clip", c.width > 0 ? Vec4{c.x + c.width / 2, c.y + c.height / 2, c.width / 2, c.height / 2} : Vec4());
            ui.Set("clipSoft", batch.clipSoft);
            ui.Set("mode", int(batch.shader));
            glBindTexture(GL_TEXTURE_2D, batch.texture ? batch.texture.id : white.id);
            for (uint32_t done = 0; done < batch.vertexCount;) {  // indexes reach over a fixed number of quads
                const uint32_t part = std::min(batch.vertexCount - done, MostQuads * 4);
                glBindBuffer(GL_ARRAY_BUFFER, uiVertices);
                PointUi(batch.firstVertex + done);
                glDrawElements(GL_TRIANGLES, GLsizei(part / 4 * 6), GL_UNSIGNED_SHORT, nullptr);
                done += part;
            }
        }
        glBindVertexArray(0);
    }

    // ---- scenes ----

    void DrawScene(Target target, const SceneView& view, const Grade& how) override {
        const GlTarget& to = Find(target);
        GlTarget& raw = Scratch(0, to.width, to.height);
        DrawShadows(view);
        glBindFramebuffer(GL_FRAMEBUFFER, raw.frame);
        glViewport(0, 0, raw.width, raw.height);
        DrawItems(view);

        glBindFramebuffer(GL_FRAMEBUFFER, to.frame);
        const Rect& part = view.camera.viewport;
        glViewport(GLint(part.x * float(to.width)), GLint((1 - part.y - part.height) * float(to.height)),
                   GLsizei(part.width * float(to.width)), GLsizei(part.height * float(to.height)));
        glDisable(GL_BLEND);
        if (!view.camera.clear) {
            glEnable(GL_BLEND);
            glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        }
        grade.Use();
        grade.SetRgb("lo", how.lo);
        grade.SetRgb("hi", how.hi);
        grade.SetRgb("vignette", how.vignette);
        grade.Set("saturation", how.saturation);
        grade.Set("curve", how.curve);
        grade.Set("vignetteStrength", how.vignetteStrength);
        grade.Set("gray", how.gray);
        DrawFull(raw.texture);
        if (how.blur > 0) Blur(target, target, how.blur, 2);
    }

    void Blur(Target from, Target to, float radius, int iterations) override {
        const GlTarget& source = Find(from);
        const GlTarget& goal = Find(to);
        const int width = std::max(source.width / 4, 1), height = std::max(source.height / 4, 1);
        GlTarget &a = Scratch(1, width, height), &b = Scratch(2, width, height);
        // Down to a quarter first: a blurred picture has no detail to lose.
        glBindFramebuffer(GL_READ_FRAMEBUFFER, source.frame);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, a.frame);
        glBlitFramebuffer(0, 0, source.width, source.height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
        glDisable(GL_BLEND);
        glViewport(0, 0, width, height);
        blur.Use();
        const float step = radius / 12;
        for (int i = 0; i < iterations; ++i) {
            glBindFramebuffer(GL_FRAMEBUFFER, b.frame);
            blur.Set("way", Vec2{step / float(width), 0});
            DrawFull(a.texture);
            glBindFramebuffer(GL_FRAMEBUFFER, a.frame);
            blur.Set("way", Vec2{0, step / float(height)});
            DrawFull(b.texture);
        }
        glBindFramebuffer(GL_READ_FRAMEBUFFER, a.frame);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, goal.frame);
        glBlitFramebuffer(0, 0, width, height, 0, 0, goal.width, goal.height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
    }

    void Present() override { glFlush(); }

    Pixels Capture(Target target) override {
        const GlTarget& from = Find(target);
        Pixels picture(from.width, from.height), upright(from.width, from.height);
        glBindFramebuffer(GL_FRAMEBUFFER, from.frame);
        glReadPixels(0, 0, from.width, from.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.data.data());
        const size_t row = size_t(from.width) * 4;
        for (int y = 0; y < from.height; ++y) std::copy_n(picture.At(0, from.height - 1 - y), row, upright.At(0, y));
        return upright;
    }

private:
    static constexpr uint32_t MostQuads = 16383;

    static GlTarget MakeTarget(int width, int height, bool withDepth) {
        GlTarget t{0, 0, 0, width, height};
        glGenTextures(1, &t.texture);
        glBindTexture(GL_TEXTURE_2D, t.texture);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glGenFramebuffers(1, &t.frame);
        glBindFramebuffer(GL_FRAMEBUFFER, t.frame);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, t.texture, 0);
        if (withDepth) {
            glGenRenderbuffers(1, &t.depth);
            glBindRenderbuffer(GL_RENDERBUFFER, t.depth);
            glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, width, height);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, t.depth);
        }
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        return t;
    }
    static void Free(GlTarget& t) {
        glDeleteFramebuffers(1, &t.frame);
        glDeleteTextures(1, &t.texture);
        glDeleteRenderbuffers(1, &t.depth);
    }
    const GlTarget& Find(Target target) const {
        const auto found = targets.find(target.id);
        return found == targets.end() ? window : found->second;
    }
    GlTarget& Scratch(size_t index, int width, int height) {
        GlTarget& t = scratch[index];
        if (t.width != width || t.height != height) {
            if (t.frame) Free(t);
            t = MakeTarget(width, height, index == 0);
        }
        return t;
    }

    void DrawFull(GLuint texture) {
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, texture);
        glDisable(GL_DEPTH_TEST);
        glBindVertexArray(emptyArray);
        glDrawArrays(GL_TRIANGLES, 0, 3);
    }

    void MakeUiBuffers() {
        glGenVertexArrays(1, &uiArray);
        glBindVertexArray(uiArray);
        glGenBuffers(1, &uiVertices);
        std::vector<uint16_t> indices;
        for (uint32_t q = 0; q < MostQuads; ++q)
            for (const uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) indices.push_back(uint16_t(q * 4 + corner));
        glGenBuffers(1, &uiIndices);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, uiIndices);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 2), indices.data(), GL_STATIC_DRAW);
        for (GLuint i = 0; i < 3; ++i) glEnableVertexAttribArray(i);
        glBindVertexArray(0);
    }
    void StartUi(const UiList& list) {
        ui.Use();
        ui.Set("size", list.size);
        ui.Set("picture", 0);
        glActiveTexture(GL_TEXTURE0);
        glDisable(GL_DEPTH_TEST);
        glDisable(GL_CULL_FACE);
        glEnable(GL_BLEND);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        glBindVertexArray(uiArray);
        glBindBuffer(GL_ARRAY_BUFFER, uiVertices);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(list.vertices.size() * sizeof(UiVertex)), list.vertices.data(), GL_STREAM_DRAW);
    }
    static void PointUi(uint32_t first) {
        const size_t start = first * sizeof(UiVertex);
        glVertexAttribPointer(0, 2, GL_FLOAT, false, sizeof(UiVertex), reinterpret_cast<const void*>(start));
        glVertexAttribPointer(1, 2, GL_FLOAT, false, sizeof(UiVertex), reinterpret_cast<const void*>(start + offsetof(UiVertex, u)));
        glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, true, sizeof(UiVertex),
                              reinterpret_cast<const void*>(start + offsetof(UiVertex, color)));
    }
    void DrawSceneBatch(Target, const GlTarget& to, const UiList& list, const UiBatch& batch) {
        // Effects among widgets draw straight into the interface's picture, over a depth of their own.
        const float sx = float(to.width) / list.size.x, sy = float(to.height) / list.size.y;
        const Rect place = batch.clip.width > 0 ? batch.clip : Rect{0, 0, list.size.x, list.size.y};
        const GLint x = GLint(place.x * sx), y = GLint(float(to.height) - (place.y + place.height) * sy);
        glEnable(GL_SCISSOR_TEST);
        glScissor(x, y, GLsizei(place.width * sx), GLsizei(place.height * sy));
        glViewport(x, y, GLsizei(place.width * sx), GLsizei(place.height * sy));
        glDepthMask(GL_TRUE);
        glClear(GL_DEPTH_BUFFER_BIT);
        SceneView view = *batch.scene;
        view.camera.clear = false;
        DrawItems(view);
        glDisable(GL_SCISSOR_TEST);
        glViewport(0, 0, to.width, to.height);
    }

    static Pixels GrainPicture() {
        // Streaks: noise that is drawn out along one side.
        Pixels p(64, 64);
        uint32_t seed = 7;
        const auto random = [&] { return float((seed = seed * 1664525u + 1013904223u) >> 8) / 16777216.0f; };
        float columns[64];
        for (float& c : columns) c = random();
        for (int y = 0; y < 64; ++y)
            for (int x = 0; x < 64; ++x) {
                const float v = 0.62f * columns[x] + 0.38f * random();
                uint8_t* to = p.At(x, y);
                to[0] = to[1] = to[2] = uint8_t(v * 255);
                to[3] = 255;
            }
        return p;
    }

    void MakeShadowMap() {
        glGenTextures(1, &shadowTexture);
        glBindTexture(GL_TEXTURE_2D, shadowTexture);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, ShadowSize, ShadowSize);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
        glGenFramebuffers(1, &shadowFrame);
        glBindFramebuffer(GL_FRAMEBUFFER, shadowFrame);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, shadowTexture, 0);
        const GLenum none = GL_NONE;
        glDrawBuffers(1, &none);
    }

    static Mat4 ShadowMatrix(const SceneLight& light) {
        if (light.sun) {
            const Vec3 to = Normalized(light.position);
            const float s = light.shadowSize;
            return Mat4::Orthographic(-s, s, -s, s, 1, 60) * Mat4::LookAt(light.shadowCenter + to * 30, light.shadowCenter, {0, 1, 0.01f});
        }
        return Mat4::Perspective(150, 1, 0.3f, light.range + 2) * Mat4::LookAt(light.position, light.position - Vec3{0, 1, 0}, {0, 0, -1});
    }

    void SetThing(Program& program, const DrawItem& item) {
        program.Set("model", item.transform);
        program.Set("skinned", int(!item.bones.empty()));
        if (item.bones.empty()) return;
        Vec4 rows[MostBones * 3];
        const size_t count = std::min(item.bones.size(), MostBones);
        for (size_t b = 0; b < count; ++b)
            for (size_t r = 0; r < 3; ++r) {
                const float* m = item.bones[b].m;
                rows[b * 3 + r] = {m[r], m[4 + r], m[8 + r], m[12 + r]};
            }
        glUniform4fv(program.At("boneRows"), GLsizei(count * 3), &rows[0].x);
    }

    void DrawShadows(const SceneView& view) {
        glBindFramebuffer(GL_FRAMEBUFFER, shadowFrame);
        glViewport(0, 0, ShadowSize, ShadowSize);
        glEnable(GL_DEPTH_TEST);
        glDepthMask(GL_TRUE);
        glDepthFunc(GL_LESS);
        glDisable(GL_CULL_FACE);
        glClear(GL_DEPTH_BUFFER_BIT);
        shadow.Use();
        shadow.Set("viewProjection", ShadowMatrix(view.light));
        shadow.Set("lampCount", 0);
        static const Material plain;
        for (const DrawItem& item : view.items) {
            const Material& m = item.material ? *item.material : plain;
            const auto mesh = meshes.find(item.mesh.id);
            if (!m.castsShadow || !m.lit || m.queue != Queue::Solid || mesh == meshes.end()) continue;
            SetThing(shadow, item);
            glBindVertexArray(mesh->second.array);
            glDrawElements(GL_TRIANGLES, mesh->second.count, GL_UNSIGNED_INT, nullptr);
        }
    }

    void DrawItems(const SceneView& view) {
        const CameraView& camera = view.camera;
        const SceneLight& light = view.light;
        glEnable(GL_DEPTH_TEST);
        glDepthMask(GL_TRUE);
        glDepthFunc(GL_LEQUAL);
        if (camera.clear) {
            glClearColor(camera.clearColor.r, camera.clearColor.g, camera.clearColor.b, camera.clearColor.a);
            glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        }
        const Mat4 back = camera.view.Inverted();
        const Vec3 eye{back.m[12], back.m[13], back.m[14]};

        order.clear();
        static const Material plain;
        for (const DrawItem& item : view.items) {
            const Material& m = item.material ? *item.material : plain;
            const float far = Length(Vec3{item.transform.m[12], item.transform.m[13], item.transform.m[14]} - eye);
            order.push_back({&item, &m, m.queue == Queue::Solid ? far : -far});
        }
        Sort(order, [](const Ordered& a, const Ordered& b) {
            return a.material->queue != b.material->queue   ? a.material->queue < b.material->queue
                   : a.material->queue == Queue::Background ? false
                                                            : a.distance < b.distance;
        });

        scene.Use();
        scene.Set("viewProjection", camera.projection * camera.view);
        scene.Set("view", camera.view);
        scene.Set("eye", eye);
        scene.Set("picture", 0);
        scene.Set("grainPicture", 1);
        scene.Set("shadowMap", 2);
        scene.Set("sun", int(light.sun));
        scene.Set("lightPlace", light.position);
        scene.SetRgb("lightColor", light.color, light.strength);
        scene.SetRgb("low", light.low);
        scene.SetRgb("high", light.high);
        scene.SetRgb("rimColor", light.rim);
        scene.SetRgb("fogColor", light.fog);
        scene.Set("range", light.range);
        scene.Set("fogFrom", light.fogFrom);
        scene.Set("fogTo", light.fogTo);
        scene.Set("shadowMatrix", ShadowMatrix(light));
        const size_t lampCount = std::min(light.lamps.size(), MostLamps);
        Vec4 lamps[MostLamps];
        Vec3 colors[MostLamps];
        for (size_t i = 0; i < lampCount; ++i) {
            const Lamp& l = light.lamps[i];
            lamps[i] = {l.position.x, l.position.y, l.position.z, l.radius};
            colors[i] = {l.color.r * l.color.a, l.color.g * l.color.a, l.color.b * l.color.a};
        }
        scene.Set("lampCount", int(lampCount));
        if (lampCount) {
            glUniform4fv(scene.At("lamps"), GLsizei(lampCount), &lamps[0].x);
            glUniform3fv(scene.At("lampColors"), GLsizei(lampCount), &colors[0].x);
        }
        glActiveTexture(GL_TEXTURE2);
        glBindTexture(GL_TEXTURE_2D, shadowTexture);
        glActiveTexture(GL_TEXTURE1);
        glBindTexture(GL_TEXTURE_2D, grain.id);
        glActiveTexture(GL_TEXTURE0);

        for (const Ordered& entry : order) {
            const Material& m = *entry.material;
            const auto mesh = meshes.find(entry.item->mesh.id);
            if (mesh == meshes.end()) continue;
            const bool solid = m.queue == Queue::Solid && !m.additive;
            glDepthMask(solid);
            if (solid) glDisable(GL_BLEND);
            else glEnable(GL_BLEND);
            glBlendFunc(GL_ONE, m.additive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
            if (m.twoSided) glDisable(GL_CULL_FACE);
            else glEnable(GL_CULL_FACE);
            glBindTexture(GL_TEXTURE_2D, m.texture ? m.texture.id : white.id);
            scene.Set("lit", int(m.lit));
            scene.Set("takesShadow", int(m.takesShadow));
            scene.Set("fogShare", m.fog);
            scene.Set("grain", m.grain);
            scene.Set("shine", m.shine);
            scene.Set("dissolve", m.dissolve);
            scene.Set("tint", m.tint);
            scene.Set("flash", m.flash);
            scene.Set("ownRim", m.rim);
            SetThing(scene, *entry.item);
            glBindVertexArray(mesh->second.array);
            glDrawElements(GL_TRIANGLES, mesh->second.count, GL_UNSIGNED_INT, nullptr);
        }
        glDepthMask(GL_TRUE);
        glDisable(GL_CULL_FACE);
        glBindVertexArray(0);
    }

    struct Ordered {
        const DrawItem* item;
        const Material* material;
        float distance;
    };

    Program ui, scene, shadow, grade, blur;
    GlTarget window, scratch[3];
    std::unordered_map<uint32_t, GlTarget> targets;
    std::unordered_map<uint32_t, GlMesh> meshes;
    std::vector<Ordered> order;
    GLuint emptyArray = 0, uiArray = 0, uiVertices = 0, uiIndices = 0, shadowTexture = 0, shadowFrame = 0;
    Texture white, grain;
};

}  // namespace

std::unique_ptr<Renderer> MakeGlRenderer(int width, int height, bool hasWindow) {
    return std::make_unique<GlRenderer>(width, height, hasWindow);
}
void ResizeGlWindow(Renderer& renderer, int width, int height) { static_cast<GlRenderer&>(renderer).ResizeWindow(width, height); }

}  // namespace engine

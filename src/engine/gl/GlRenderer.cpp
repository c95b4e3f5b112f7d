/*
 * Implements the renderer on OpenGL ES 3: it owns textures, meshes and targets, draws the
 * interface itself and leaves scenes to a SceneDrawer that shares its meshes. Draw calls go to a
 * target found by its number, with the window's picture as the fallback, and Present brings that
 * picture to the screen if it isn't the window itself. Large painted textures wait in a list:
 * Present paints them in slices, unless a scene that shows one finishes it earlier. Colours are
 * multiplied by their alpha throughout, and blending relies on it.
 */
#include "engine/gl/GlRenderer.h"

#include <algorithm>
#include <bit>
#include <chrono>
#include <cmath>
#include <cstddef>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <utility>

#include <GLES3/gl3.h>

#include "engine/gl/CoarseMesh.h"
#include "engine/gl/GlProgram.h"
#include "engine/gl/GlTarget.h"
#include "engine/gl/SceneDrawer.h"
#include "engine/gl/Shaders.h"
#include "engine/render/Renderer.h"

namespace engine {
namespace {

/// Adds the triangles once more as a shadow needs them: corners at the same place are one, and what has two sides is there once.
/// Faceted things have four times as many corners as places.
void AddCastIndices(MeshData& mesh, GlForm& form) {
    // The set below holds indices, not vertices, so hashing and comparing look the vertices up.
    // Whatever is hashed here must also be compared in same.
    const auto hash = [&](uint32_t i) {
        const Vertex& v = mesh.vertices[i];
        const auto bits = [](float f) { return uint64_t(std::bit_cast<uint32_t>(f)); };
        return ((bits(v.position.x) * 0x9E3779B97F4A7C15ull ^ bits(v.position.y)) * 0x9E3779B97F4A7C15ull ^ bits(v.position.z)) *
                   0x9E3779B97F4A7C15ull ^
               v.bones[0];
    };
    // Normals and colours are left out, as a shadow doesn't show them; bones and weights count,
    // since corners that move differently must stay apart.
    const auto same = [&](uint32_t a, uint32_t b) {
        const Vertex &v = mesh.vertices[a], &w = mesh.vertices[b];
        return v.position == w.position && v.bones == w.bones && v.weights == w.weights;
    };
    std::unordered_set<uint32_t, decltype(hash), decltype(same)> places(size_t(form.count) / 2, hash, same);
    std::unordered_set<uint64_t> triangles(size_t(form.count) / 3);
    // Cast indices go behind those already there, so the visible range stays as it was and both
    // use the same vertices.
    form.castFirst = GLsizei(mesh.indices.size());
    for (size_t i = size_t(form.first); i + 2 < size_t(form.first + form.count); i += 3) {
        uint32_t corners[3], sorted[3];
        // Insert answers with the first index known at that place: if corners 0 and 7 coincide,
        // both become 0.
        for (size_t k = 0; k < 3; ++k) corners[k] = sorted[k] = *places.insert(mesh.indices[i + k]).first;
        // Sorting makes the front and the back of a two-sided triangle equal as a key; corners
        // keeps the real order for drawing.
        std::sort(sorted, sorted + 3);
        if (sorted[0] == sorted[1] || sorted[1] == sorted[2]) continue;
        // The key gives each corner 21 bits, enough to tell apart about two million vertices.
        if (!triangles.insert((uint64_t(sorted[0]) << 42) ^ (uint64_t(sorted[1]) << 21) ^ sorted[2]).second) continue;
        mesh.indices.insert(mesh.indices.end(), corners, corners + 3);
    }
    form.castCount = GLsizei(mesh.indices.size()) - form.castFirst;
}

/// Adds what one sees of a mesh in a crowd. A figure is two units high.
GlForm AddSimpleForm(MeshData& mesh, const MeshData& full) {
    // Appends a mesh to the shared buffers; its indices start at 0, so they are moved up by the
    // number of vertices already there.
    const auto add = [&mesh](const MeshData& coarse) {
        const uint32_t before = uint32_t(mesh.vertices.size());
        GlForm form{.first = GLsizei(mesh.indices.size()), .count = GLsizei(coarse.indices.size())};
        mesh.vertices.insert(mesh.vertices.end(), coarse.vertices.begin(), coarse.vertices.end());
        for (const uint32_t index : coarse.indices) mesh.indices.push_back(before + index);
        return form;
    };
    // The shadow comes from the coarser copy, with cells of 0.1, and what is seen from the finer
    // one, with cells of 0.04. The returned form joins the two ranges.
    GlForm form = add(CoarseMesh(full, 0.1f));
    AddCastIndices(mesh, form);
    const GlForm seen = add(CoarseMesh(full, 0.04f));
    form.first = seen.first;
    form.count = seen.count;
    return form;
}

class GlRenderer final : public Renderer {
public:
    GlRenderer(int width, int height, bool isWindow)
        : hasWindow(isWindow),
          ui(shaders::UiVertex, shaders::UiFragment),
          blur(shaders::FullVertex, shaders::BlurFragment),
          scenes(meshes) {
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        glPixelStorei(GL_PACK_ALIGNMENT, 1);
        ResizeWindow(width, height, WidestPicture);
        glGenVertexArrays(1, &emptyArray);
        MakeUiBuffers();
        // One white pixel stands in for batches without a picture, so that Draw has a texture to
        // bind for them too.
        Pixels one(1, 1);
        std::fill(one.data.begin(), one.data.end(), uint8_t(255));
        white = CreateTexture(one, false);
    }

    void ResizeWindow(int width, int height, float widest) {
        screen.width = width;
        screen.height = height;
        // Frame 0 means that window is just a copy of screen, and there is nothing to free.
        if (window.frame) window.Free();
        const Rect used = hasWindow ? UsedPartOf({float(width), float(height)}, widest) : Rect{0, 0, 1, 1};
        const int usedWidth = int(used.width * float(width)), usedHeight = int(used.height * float(height));
        GLint samples = 0;  // a player may have told the driver to smooth every window: nothing can be copied into such a one
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glGetIntegerv(GL_SAMPLES, &samples);
        // Drawing goes straight into the window only if it is used whole and isn't multisampled.
        // Otherwise everything goes into a picture of its own, and Present shows it; a frame other
        // than 0 is the sign for that.
        const bool isWhole = hasWindow && samples == 0 && usedWidth == width && usedHeight == height;
        window = isWhole ? screen : GlTarget::Make(usedWidth, usedHeight, GlTarget::With::Depth);
    }

    // ---- resources ----

    Texture CreateTexture(const Pixels& pixels, bool repeat) override {
        GLuint id = 0;
        glGenTextures(1, &id);
        glBindTexture(GL_TEXTURE_2D, id);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, pixels.width, pixels.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        // Without data it is room for pictures that follow: an atlas page is large, and nobody looks where nothing was put.
        if (!pixels.data.empty()) Send(0, 0, pixels);
        // A face or a thing is shown in many sizes, and would be jagged in small ones.
        constexpr int Icon = 512;
        // The limit counts for both sides: 512 by 512 gets smaller copies, 513 by 100 doesn't
        // unless it repeats.
        const bool isIcon = !pixels.data.empty() && pixels.width <= Icon && pixels.height <= Icon, shrinks = repeat || isIcon;
        if (shrinks) glGenerateMipmap(GL_TEXTURE_2D);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, shrinks ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
        return {id};
    }

    /// Large ones are painted piece by piece, a few each frame, or as soon as somebody looks at them.
    Texture PaintTexture(UiList list, int width, int height) override {
        constexpr int Large = 1 << 20;
        GlTarget picture;
        picture.width = width;
        picture.height = height;
        glGenTextures(1, &picture.texture);
        glBindTexture(GL_TEXTURE_2D, picture.texture);
        // Storage for all levels is fixed at once: a longer side of 1024 has bit width 11, for the
        // sizes 1024 down to 1. The smaller ones are filled when painting is through.
        glTexStorage2D(GL_TEXTURE_2D, GLsizei(std::bit_width(unsigned(std::max(width, height)))), GL_RGBA8, width, height);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
        glGenFramebuffers(1, &picture.frame);
        glBindFramebuffer(GL_FRAMEBUFFER, picture.frame);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture.texture, 0);
        // Until its pieces are painted the picture is transparent instead of undefined.
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
        paintings.push_back({picture, std::move(list)});
        // Makes the next Present skip its painting slice.
        hasTimeToPaint = false;
        // 1000 by 1000 is painted at once, while 1024 by 1024 reaches the limit and waits in the
        // list.
        if (width * height < Large) Finish(paintings.size() - 1);
        return {picture.texture};
    }

    void UpdateTexture(Texture texture, int x, int y, const Pixels& part) override {
        glBindTexture(GL_TEXTURE_2D, texture.id);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);  // its smaller copies don't follow
        Send(x, y, part);
    }

    Mesh CreateMesh(const MeshData& data) override {
        GlMesh mesh;
        glGenVertexArrays(1, &mesh.array);
        glBindVertexArray(mesh.array);
        glGenBuffers(1, &mesh.vertices);
        glBindBuffer(GL_ARRAY_BUFFER, mesh.vertices);
        glGenBuffers(1, &mesh.indices);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.indices);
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
        attribute(6, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, surface));
        glBindVertexArray(0);
        // The name of the vertex array doubles as the mesh's handle. The entry must exist before
        // UpdateMesh, which looks it up and returns if there is none.
        meshes[mesh.array] = mesh;
        UpdateMesh({mesh.array}, data);
        return {mesh.array};
    }

    void UpdateMesh(Mesh handle, const MeshData& data) override {
        const auto found = meshes.find(handle.id);
        if (found == meshes.end()) return;
        GlMesh& mesh = found->second;
        // By default shadows use the same indices as the picture; the branch for new meshes
        // replaces that.
        mesh.full = mesh.simple = {.count = GLsizei(data.indices.size()), .castCount = GLsizei(data.indices.size())};
        const auto send = [&mesh](const MeshData& all, GLenum use) {
            // The index buffer's binding belongs to the vertex array, so binding the array first
            // makes the last call fill this mesh's indices.
            glBindVertexArray(mesh.array);
            glBindBuffer(GL_ARRAY_BUFFER, mesh.vertices);
            glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(all.vertices.size() * sizeof(Vertex)), all.vertices.data(), use);
            glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(all.indices.size() * 4), all.indices.data(), use);
        };
        // Version 0 marks a mesh that has just been made. Later updates skip the extra shadow and
        // crowd forms, whose making would cost time at each change.
        if (mesh.version) {  // what changes once will change again
            send(data, GL_STREAM_DRAW);
        } else {
            MeshData all = data;
            AddCastIndices(all, mesh.full);
            // Only what has joints comes in crowds.
            const bool hasJoints = std::any_of(data.vertices.begin(), data.vertices.end(), [](const Vertex& v) { return v.bones[0] > 0; });
            // The simple form is made only when all three hold: joints, at least 300 vertices, and
            // drawing on the processor. Otherwise both forms are the same ranges.
            mesh.simple = !hasJoints || data.vertices.size() < 300 || !DrawsInSoftware() ? mesh.full : AddSimpleForm(all, data);
            send(all, GL_STATIC_DRAW);
        }
        glBindVertexArray(0);
        // One counter serves all meshes, so a new version differs from what any mesh had before.
        mesh.version = ++meshChanges;
        mesh.grainy = mesh.shiny = false;
        mesh.oneBone = true;
        mesh.box = {};
        mesh.boneBoxes.clear();
        for (const Vertex& v : data.vertices) {
            mesh.grainy |= v.surface[1] > 0;
            mesh.shiny |= v.surface[2] > 0;
            // Stays true only while each vertex gives its whole weight to its first bone.
            mesh.oneBone &= v.weights[0] == 255;
            mesh.box.Add(v.position);
            for (size_t i = 0; i < 4; ++i) {
                // Unused slots have weight 0 and mustn't stretch the box of the bone they happen
                // to name.
                if (!v.weights[i]) continue;
                // Bones are met in no order: if bone 5 comes first, six boxes are made, and those
                // of bones without vertices stay empty.
                if (mesh.boneBoxes.size() <= v.bones[i]) mesh.boneBoxes.resize(v.bones[i] + size_t(1));
                mesh.boneBoxes[v.bones[i]].Add(v.position);
            }
        }
    }

    Target CreateTarget(int width, int height) override {
        const GlTarget target = GlTarget::Make(width, height, GlTarget::With::Depth);
        targets[target.frame] = target;
        return {target.frame};
    }

    Texture TextureOf(Target target) override { return {Find(target).texture}; }
    Vec2 SizeOf(Target target) override {
        const GlTarget& t = Find(target);
        return {float(t.width), float(t.height)};
    }

    void Release(Texture texture) override {
        // An unfinished painting must go first, or it would go on painting into a deleted texture.
        // Erasing moves the next one to this index, hence the step back; at 0 it wraps, and the
        // loop's increment brings it back.
        for (size_t i = 0; i < paintings.size(); ++i)
            if (paintings[i].picture.texture == texture.id) PutAway(i--);
        glDeleteTextures(1, &texture.id);
    }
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
        found->second.Free();
        targets.erase(found);
    }

    // ---- the interface ----

    void DrawUi(Target target, const UiList& list) override { Draw(Find(target), list); }

    // ---- scenes ----

    void SetQuality(const RenderQuality& quality) override { scenes.SetQuality(quality); }

    bool DrawsInSoftware() const override {
        // These names belong to drivers that draw on the processor. UpdateMesh asks this to decide
        // whether crowd forms are worthwhile.
        const std::string name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
        return name.find("llvmpipe") != name.npos || name.find("softpipe") != name.npos || name.find("SwiftShader") != name.npos;
    }

    void Clear(Target target, Color c) override {
        glBindFramebuffer(GL_FRAMEBUFFER, Find(target).frame);
        // Multiplied by alpha like all other colours, so a half transparent target blends rightly
        // later.
        glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, c.a);
        glClear(GL_COLOR_BUFFER_BIT);
    }

    void DrawScene(Target target, const SceneView& view, const Grade& grade) override {
        // Pictures this view shows must be whole before drawing. It may take longer than a slice,
        // as it runs to the end.
        FinishWhatIsIn(view);
        scenes.Draw(Find(target), view, grade);
        // Source and goal may be the same target, because the blur works in scratch pictures and
        // copies back at the end.
        if (grade.blur > 0) Blur(target, target, grade.blur, 2);
    }

    bool Prepare(const SceneView& view) override {
        // Only looks and paints nothing: a shown picture that is still in the list already answers
        // true, and the scene drawer is asked only if there is none.
        const auto isIn = [&view](const Painting& painting) { return Shows(view, painting); };
        return std::any_of(paintings.begin(), paintings.end(), isIn) || scenes.Prepare(view);
    }

    void Blur(Target from, Target to, float radius, int iterations) override {
        const GlTarget source = Find(from), goal = Find(to);
        // Small pictures are blurred further with the same few samples: halve until they lie close together.
        constexpr float Reach = 1.64f;  // of one pass, in pixels
        // The radius is meant for a picture 720 rows high and scaled to the real one. Blurs widen
        // with the root of their number, so each of several passes needs less. Radius 20 at 1080
        // rows and two iterations: 10 * 1.5 / (1.64 * 1.414), about 6.5 pixels.
        const float wanted = radius / 2 * float(source.height) / 720 / (Reach * std::sqrt(float(std::max(iterations, 1))));
        int smaller = 2;
        while (wanted / float(smaller) > 1.1f && smaller < 32) smaller *= 2;
        GlTarget small = source;
        // Halves step by step, so each linear copy averages all the pixels it covers. For the 6.5
        // pixels above, smaller ends at 8, and the remaining step is about 0.81 pixels of the
        // small picture.
        for (int by = 2; by <= smaller; by *= 2) {
            const GlTarget half = scratch.Take(std::max(source.width / by, 1), std::max(source.height / by, 1), GlTarget::With::Nothing);
            Copy(small, half);
            small = half;
        }
        // The number 1 asks for a second picture of that size; a blur can't read from the one it
        // writes to.
        const GlTarget other = scratch.Take(small.width, small.height, GlTarget::With::Nothing, 1);
        glDisable(GL_BLEND);
        glViewport(0, 0, small.width, small.height);
        blur.Use();
        const float step = wanted / float(smaller);
        for (int i = 0; i < iterations; ++i) {
            glBindFramebuffer(GL_FRAMEBUFFER, other.frame);
            blur.Set("way", Vec2{step / float(small.width), 0});
            DrawFull(small.texture);
            glBindFramebuffer(GL_FRAMEBUFFER, small.frame);
            blur.Set("way", Vec2{0, step / float(small.height)});
            DrawFull(other.texture);
        }
        // Stretches the result back in one go, turning it if the two store their rows in different
        // order.
        Copy(small, goal);
    }

    void Present() override {
        // Must come before the painting below, so that the finished frame isn't held back by
        // pieces of other pictures.
        if (hasWindow && window.frame) ShowBetweenBars();
        // Time is checked between pieces, so the last piece may run past the 20 milliseconds.
        // PaintOn(0) removes a finished painting, which moves the next one to the front.
        constexpr std::chrono::milliseconds Slice(20);
        // Not in the frame that has made a new one: fresh memory for it takes as long as painting.
        if (std::exchange(hasTimeToPaint, true))
            for (const auto start = std::chrono::steady_clock::now();
                 !paintings.empty() && std::chrono::steady_clock::now() - start < Slice;)
                PaintOn(0);
        glFlush();
        constexpr GLenum Lost = 0x0507;  // GL_CONTEXT_LOST
        if (glGetError() == Lost) throw std::runtime_error("the graphics card was reset. Please start the game again");
    }

    Pixels Capture(Target target) override {
        const GlTarget& from = Find(target);
        Pixels picture(from.width, from.height);
        glBindFramebuffer(GL_FRAMEBUFFER, from.frame);
        glReadPixels(0, 0, from.width, from.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.data.data());
        // Pixels start with the top row. Rows change places from both ends; with five rows, 0 and
        // 4 swap, 1 and 3 swap, and the middle one stays.
        if (!from.TopFirst())
            for (int y = 0; y < from.height / 2; ++y)
                std::swap_ranges(picture.At(0, y), picture.At(0, y + 1), picture.At(0, from.height - 1 - y));
        return picture;
    }

private:
    /// Colours go out multiplied with their alpha, some rows at a time: fresh memory for a whole picture takes longer than its way.
    void Send(int x, int y, const Pixels& picture) {
        // A band holds 256 KiB: at 1024 pixels a row takes 4096 bytes, so 64 rows go at once. A
        // row longer than the band still goes alone. The texture must already be bound by the
        // caller.
        constexpr size_t Bytes = 1 << 18;
        const size_t row = size_t(picture.width) * 4;
        const int rows = int(std::max<size_t>(Bytes / std::max<size_t>(row, 1), 1));
        for (int top = 0; top < picture.height; top += rows) {
            const int count = std::min(rows, picture.height - top);
            // Works on a copy, so the caller's pixels stay as they are; the buffer keeps its
            // memory for the next band.
            band.assign(picture.At(0, top), picture.At(0, top) + size_t(count) * row);
            for (size_t i = 0; i < band.size(); i += 4) {
                const unsigned a = band[i + 3];
                if (a == 255) continue;
                // Adding 127 rounds to the nearest: 200 at alpha 128 gives 25727 / 255, which is
                // 100.
                for (size_t c = 0; c < 3; ++c) band[i + c] = uint8_t((band[i + c] * a + 127) / 255);
            }
            glTexSubImage2D(GL_TEXTURE_2D, 0, x, y + top, picture.width, count, GL_RGBA, GL_UNSIGNED_BYTE, band.data());
        }
    }

    // ---- large pictures ----

    struct Painting {
        // Only the framebuffer is the painting's own. The texture was handed out by PaintTexture
        // and outlives this entry.
        GlTarget picture;
        UiList list;
        size_t batch = 0;   // up to which it is painted,
        uint32_t done = 0;  // and how many corners of that one
    };
    /// False: that was the last of it.
    bool PaintOn(size_t which) {
        // A multiple of 4, so that cutting a batch doesn't cut a quad in two.
        constexpr uint32_t Corners = 30'000;
        Painting& painting = paintings[which];
        const UiList& list = painting.list;
        // Smaller copies are made in a call of their own after the last piece, when the largest
        // level is complete.
        if (painting.batch == list.batches.size()) {
            glBindTexture(GL_TEXTURE_2D, painting.picture.texture);
            glGenerateMipmap(GL_TEXTURE_2D);
            PutAway(which);
            return false;
        }
        UiList piece;
        piece.size = list.size;
        piece.viewport = list.viewport;
        // Fills one piece from as many batches as fit. Batches of 20,000 and 25,000 corners: the
        // first piece takes the whole first batch and 10,000 of the second, and done keeps the
        // 10,000; the next piece takes the other 15,000.
        while (painting.batch < list.batches.size() && piece.vertices.size() < Corners) {
            UiBatch part = list.batches[painting.batch];
            const uint32_t first = part.firstVertex + painting.done, left = part.vertexCount - painting.done;
            // The piece has vertices of its own, so the batch must point to where its share starts
            // there, not in the full list.
            part.firstVertex = uint32_t(piece.vertices.size());
            part.vertexCount = std::min(left, Corners - part.firstVertex);
            piece.vertices.insert(piece.vertices.end(), list.vertices.begin() + first, list.vertices.begin() + first + part.vertexCount);
            piece.batches.push_back(part);
            const bool isThrough = part.vertexCount == left;
            painting.done = isThrough ? 0 : painting.done + part.vertexCount;
            painting.batch += isThrough;
        }
        Draw(painting.picture, piece);
        return true;
    }
    // The entry is erased by the end, so whoever loops over paintings has to step back by one.
    void Finish(size_t which) {
        while (PaintOn(which)) {
        }
    }
    void PutAway(size_t which) {
        glDeleteFramebuffers(1, &paintings[which].picture.frame);
        paintings.erase(paintings.begin() + ptrdiff_t(which));
    }
    static bool Shows(const SceneView& view, const Painting& painting) {
        const GLuint picture = painting.picture.texture;
        return std::any_of(view.items.begin(), view.items.end(),
                           [picture](const DrawItem& item) { return item.material && item.material->texture.id == picture; });
    }
    void FinishWhatIsIn(const SceneView& view) {
        for (size_t i = 0; i < paintings.size(); ++i)
            if (Shows(view, paintings[i])) Finish(i--);
    }

    void ShowBetweenBars() {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        // Centres the used part. In a window 1920 wide, a picture of 1440 starts at 240 / 1920 =
        // 0.125. Halving as whole numbers keeps the edge on a pixel.
        const Rect used{float((screen.width - window.width) / 2) / float(screen.width),
                        float((screen.height - window.height) / 2) / float(screen.height), float(window.width) / float(screen.width),
                        float(window.height) / float(screen.height)};
        betweenBars.viewport = used;
        betweenBars.batches[0].texture = {window.texture};
        Draw(screen, betweenBars);
    }

    static void Copy(const GlTarget& from, const GlTarget& to) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, from.frame);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.frame);
        // Targets differ in whether their first row is the top one. Swapping the goal's lower and
        // upper edge makes the copy turn the picture over.
        const bool turn = from.TopFirst() != to.TopFirst();
        glBlitFramebuffer(0, 0, from.width, from.height, 0, turn ? to.height : 0, to.width, turn ? 0 : to.height, GL_COLOR_BUFFER_BIT,
                          GL_LINEAR);
    }

    static constexpr uint32_t White = 0xFFFFFFFF;
    /// The whole picture. Kept, for frames in which nothing new is drawn take no memory.
    UiList betweenBars{.size = {1, 1},
                       .vertices = {{0, 0, 0, 0, White}, {1, 0, 1, 0, White}, {1, 1, 1, 1, White}, {0, 1, 0, 1, White}},
                       .batches = {{.vertexCount = 4}}};

    // The highest index is 16382 * 4 + 3 = 65531, which still fits into the 16 bits of the index
    // buffer.
    static constexpr uint32_t MostQuads = 16383;

    const GlTarget& Find(Target target) const {
        const auto found = targets.find(target.id);
        // Number 0, or a target already released, means the window. The reference points into the
        // map or to a member, so it lasts only until that entry is removed.
        return found == targets.end() ? window : found->second;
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
        // Each quad becomes two triangles that share the corners 0 and 2. The indices don't
        // change, so all interface draws use this one buffer.
        for (uint32_t q = 0; q < MostQuads; ++q)
            for (const uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) indices.push_back(uint16_t(q * 4 + corner));
        glGenBuffers(1, &uiIndices);
        // Recorded in the vertex array that is bound, so StartUi gets the indices back just by
        // binding that array.
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, uiIndices);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 2), indices.data(), GL_STATIC_DRAW);
        for (GLuint i = 0; i < 3; ++i) glEnableVertexAttribArray(i);
        glBindVertexArray(0);
    }
    void Draw(const GlTarget& to, const UiList& list) {
        if (list.batches.empty()) return;
        glBindFramebuffer(GL_FRAMEBUFFER, to.frame);
        const PixelRect view = PixelsOf(to, list.viewport);
        glViewport(view.x, view.y, view.width, view.height);
        StartUi(to, list);
        for (const UiBatch& batch : list.batches) {
            if (batch.scene) {
                DrawSceneBatch(to, list, batch);
                // The scene drawer leaves its own program, viewport, buffers and blending behind,
                // so the interface's state is set up again, vertices included.
                glViewport(view.x, view.y, view.width, view.height);
                StartUi(to, list);
                continue;
            }
            const Rect& c = batch.clip;
            // Sent as centre and half size: a clip at 10, 20 of 100 by 40 becomes 60, 40, 50, 20.
            // A clip without width is sent as zeros.
            ui.Set("clip", c.width > 0 ? Vec4{c.x + c.width / 2, c.y + c.height / 2, c.width / 2, c.height / 2} : Vec4());
            ui.Set("clipSoft", batch.clipSoft);
            ui.Set("mode", int(batch.shader));
            glBindTexture(GL_TEXTURE_2D, batch.texture ? batch.texture.id : white.id);
            // Longer batches go out in parts of 65532 corners. Indices start at 0 for each part,
            // so PointUi moves the start of the vertex data instead.
            for (uint32_t done = 0; done < batch.vertexCount;) {  // indexes reach over a fixed number of quads
                const uint32_t part = std::min(batch.vertexCount - done, MostQuads * 4);
                // Attribute pointers take the buffer bound at that moment, so it has to be bound
                // before PointUi.
                glBindBuffer(GL_ARRAY_BUFFER, uiVertices);
                PointUi(batch.firstVertex + done);
                glDrawElements(GL_TRIANGLES, GLsizei(part / 4 * 6), GL_UNSIGNED_SHORT, nullptr);
                done += part;
            }
        }
        glBindVertexArray(0);
    }

    struct PixelRect {
        GLint x, y;
        GLsizei width, height;
    };
    /// A share of a target, y down, as OpenGL counts it.
    static PixelRect PixelsOf(const GlTarget& to, const Rect& share) {
        // Edges are rounded, not sizes, so that neighbours meet without a gap: halves of 101
        // pixels run from 0 to 51 and from 51 to 101.
        const auto edge = [](float part, int size) { return int(std::lround(part * float(size))); };
        const int left = edge(share.x, to.width), right = edge(share.x + share.width, to.width);
        const int upper = edge(share.y, to.height), lower = edge(share.y + share.height, to.height);
        // OpenGL counts from a target's first row. Where that is the lowest one, y is the distance
        // from the bottom to the lower edge.
        return {left, to.TopFirst() ? upper : to.height - lower, right - left, lower - upper};
    }

    void StartUi(const GlTarget& to, const UiList& list) {
        ui.Use();
        const float y = to.TopFirst() ? -1.0f : 1.0f;
        // Scale and offset from interface units to OpenGL's -1 to 1: x = 0 goes to -1 and the full
        // width to 1. The sign of y turns with the order of the target's rows.
        ui.Set("frame", Vec4{2 / list.size.x, -2 * y / list.size.y, -1, y});
        ui.Set("picture", 0);
        glActiveTexture(GL_TEXTURE0);
        glDisable(GL_DEPTH_TEST);
        glDisable(GL_CULL_FACE);
        glEnable(GL_BLEND);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        glBindVertexArray(uiArray);
        glBindBuffer(GL_ARRAY_BUFFER, uiVertices);
        // The whole list is sent once and the batches draw ranges of it; the old contents are
        // given up, so the driver needn't wait for draws that still use them.
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(list.vertices.size() * sizeof(UiVertex)), list.vertices.data(), GL_STREAM_DRAW);
    }
    static void PointUi(uint32_t first) {
        const size_t start = first * sizeof(UiVertex);
        glVertexAttribPointer(0, 2, GL_FLOAT, false, sizeof(UiVertex), reinterpret_cast<const void*>(start));
        glVertexAttribPointer(1, 2, GL_FLOAT, false, sizeof(UiVertex), reinterpret_cast<const void*>(start + offsetof(UiVertex, u)));
        glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, true, sizeof(UiVertex),
                              reinterpret_cast<const void*>(start + offsetof(UiVertex, color)));
    }
    void DrawSceneBatch(const GlTarget& to, const UiList& list, const UiBatch& batch) {
        // Effects among widgets draw straight into the interface's picture, over a depth of their own.
        const Rect &v = list.viewport, clip = batch.clip.width > 0 ? batch.clip : Rect{0, 0, list.size.x, list.size.y};
        // The clip is in interface units, the viewport in shares of the target. With a full
        // viewport and a list 1280 wide, a clip at x = 320 starts at 0.25.
        const float sx = v.width / list.size.x, sy = v.height / list.size.y;
        const PixelRect place = PixelsOf(to, {v.x + clip.x * sx, v.y + clip.y * sy, clip.width * sx, clip.height * sy});
        // Scenes among widgets don't pass through DrawScene, so their unfinished pictures are
        // completed here.
        FinishWhatIsIn(*batch.scene);
        scenes.DrawOver(to, {place.x, place.y, place.width, place.height}, *batch.scene);
    }

    bool hasWindow;
    GlProgram ui, blur;
    std::unordered_map<uint32_t, GlTarget> targets;
    // Must stay above scenes, which is built from it: members are made in the order of their
    // declaration.
    std::unordered_map<uint32_t, GlMesh> meshes;
    SceneDrawer scenes;
    GlTarget screen;  // the whole window, without what is drawn into it
    GlTarget window;  // target 0: the window itself, or a picture for its used part
    GlScratch scratch;
    std::vector<Painting> paintings;
    bool hasTimeToPaint = true;
    std::vector<uint8_t> band;  // of a picture on its way
    GLuint emptyArray = 0, uiArray = 0, uiVertices = 0, uiIndices = 0;
    uint32_t meshChanges = 0;
    Texture white;
};

}  // namespace

// Empty until MakeGlRenderer fills it, and overwritten if another renderer is made.
static GlDevice device;
const GlDevice& CurrentGlDevice() { return device; }

std::unique_ptr<Renderer> MakeGlRenderer(int width, int height, bool hasWindow) {
    const auto text = [](GLenum what) { return String(reinterpret_cast<const char*>(glGetString(what))); };
    // The driver answers these only with a current context, so one must exist before this call;
    // the constructor below needs it as well.
    device = {text(GL_RENDERER), text(GL_VENDOR), text(GL_VERSION)};
    return std::make_unique<GlRenderer>(width, height, hasWindow);
}
void ResizeGlWindow(Renderer& renderer, int width, int height, float widest) {
    // The cast isn't checked: the renderer passed in has to come from MakeGlRenderer.
    static_cast<GlRenderer&>(renderer).ResizeWindow(width, height, widest);
}

}  // namespace engine

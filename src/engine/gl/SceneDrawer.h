#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/gl/Finisher.h"
#include "engine/gl/GlProgram.h"
#include "engine/gl/GlTarget.h"
#include "engine/render/Renderer.h"

namespace engine {

/// Draws scenes: shadows, solid things, glass and light, and the grading of the whole.
///
/// What stands still is drawn once. Its shadows are kept as long as it and the light stay the same; under a still camera it is
/// kept itself, with its depth and with its colours in the shadow, so that moving things stand in it and throw shadows on it.
class SceneDrawer {
public:
    explicit SceneDrawer(const std::unordered_map<uint32_t, GlMesh>& meshes);

    void SetQuality(const RenderQuality& value);
    void Draw(const GlTarget& to, const SceneView& view, const Grade& grade);
    bool Prepare(const SceneView& view);
    /// Effects and models among widgets, into that part of a bound picture.
    void DrawOver(const GlTarget& to, const Finisher::Place& place, const SceneView& view);

private:
    struct Thing {
        const DrawItem* item;
        const Material* material;
        const GlMesh* mesh;
        Box box;    // around it, in the world
        bool seen;  // not outside of the picture
        float far;  // along the view
    };
    struct ShadowMap {
        GLuint frame = 0, depth = 0;
        int size = 0;
    };
    // What standing things left behind: their shadows, and their picture once the camera rests. The keys tell what it was made of.
    struct KeptShadows {
        uint64_t key = 0, used = 0;
        ShadowMap map;
    };
    struct KeptPicture {
        uint64_t key = 0, used = 0;
        GlTarget picture;
        int rows = 0;  // that are drawn
    };
    struct Frame;
    enum class Which : uint8_t { All, Still, Moving };

    /// By way of a picture with samples. False: not worth it, and nothing is drawn.
    bool DrawSmoothlyOver(const GlTarget& to, const Finisher::Place& place, const Frame& frame);
    /// What was drawn with samples, as a plain texture; true in that part of it.
    GLuint Resolved(const GlTarget& raw, const Finisher::Place& part);
    void Collect(const SceneView& view);
    bool Any(Which which, bool casting) const;
    const KeptShadows& KeepShadows(const SceneLight& light);
    /// Null: not yet.
    const GlTarget* KeepPicture(const KeptShadows& shadows, const SceneView& view, const Frame& frame, int width, int height);
    void Cast(ShadowMap& map, int size, const Mat4& matrix, Which which);
    /// Lays the kept picture down; `shaded` is the part of it on which shadows of moving things may fall.
    void PutKept(const GlTarget& kept, const Rect& shaded);
    Rect ShadedPart(const SceneView& view, const Frame& frame) const;
    bool LampReaches(const Box& box) const;
    void DrawThings(Which which, bool keep, bool shadows);
    void Use(const Frame& frame, GLuint stillMap, GLuint movingMap);
    GlProgram& ProgramFor(uint32_t switches);
    static void SetBones(GlProgram& program, const DrawItem& item);
    void DrawFull();

    const std::unordered_map<uint32_t, GlMesh>& meshes;
    RenderQuality quality;
    std::unordered_map<uint32_t, std::unique_ptr<GlProgram>> programs;
    std::unique_ptr<GlProgram> shrinking;
    Finisher finisher;
    std::vector<Thing> things;
    std::vector<KeptShadows> keptShadows;
    std::vector<KeptPicture> keptPictures;
    ShadowMap moving, none;
    GlScratch scratch;
    GLuint emptyArray = 0, frameBuffer = 0, grain = 0;
    uint64_t frames = 0, shadowsCast = 0;
    std::span<const Lamp> lamps;
    bool sun = false, smooth = false;
    bool crowded = false;  // so many things move that each is drawn simpler
};

}  // namespace engine

#pragma once

#include <array>
#include <memory>

#include "engine/gl/GlProgram.h"
#include "engine/gl/GlTarget.h"
#include "engine/render/Renderer.h"

namespace engine {

/// Brings a drawn scene into its target: with light that spills over its edges, graded, and blended with the frames before. What a
/// camera doesn't ask for costs nothing.
class Finisher {
public:
    struct Place {
        GLint x, y;
        GLsizei width, height;
    };
    struct Picture {  // starts with its lowest row
        GLuint texture;
        int width, height;
    };

    Finisher();
    void Draw(const GlTarget& to, const Place& place, const Picture& picture, const CameraView& camera, const Grade& grade);

private:
    enum Switch : uint32_t { Spilling = 1, LookUp = 2, Masked = 4 };

    /// The light that spills over, in a small picture.
    GLuint Spill(const Picture& picture, const Bloom& bloom);
    void BlurSmall(const GlTarget& picture, const GlTarget& other);
    void Grading(uint32_t switches, const CameraView& camera, const Grade& grade, bool upsideDown);
    void DrawFull(GLuint texture);

    std::array<std::unique_ptr<GlProgram>, 8> gradings;  // by switches
    std::unique_ptr<GlProgram> bright, blur;
    GlScratch scratch;
    GLuint emptyArray = 0;

    // Frames laid over each other, of the one camera that has a trail.
    GlTarget past;
    GLuint pastOf = 0;
};

}  // namespace engine

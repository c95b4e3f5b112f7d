/*
 * Turns a drawn scene into the final picture in a target. Draw first lets Spill make the light
 * that runs over, then picks a grading program by the effects in use, and lastly draws one
 * triangle over the place, either directly or into a kept picture that mixes with earlier frames.
 * Programs are built when first needed and kept. The methods share OpenGL's state, so the order of
 * binding targets, textures and blending matters.
 */
#include "engine/gl/Finisher.h"

#include <algorithm>

#include "engine/gl/FinishShaders.h"
#include "engine/gl/Shaders.h"
#include "engine/render/Renderer.h"

namespace engine {
namespace {

enum Unit : int { PictureUnit, SpillUnit, LookUpUnit, MaskUnit };

void Bind(int unit, GLuint texture) {
    glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    glBindTexture(GL_TEXTURE_2D, texture);
}

}  // namespace

// The full-picture draws read no vertex buffers, but they need an array bound that has no
// attributes switched on.
Finisher::Finisher() { glGenVertexArrays(1, &emptyArray); }

void Finisher::DrawFull(GLuint texture) {
    Bind(PictureUnit, texture);
    glBindVertexArray(emptyArray);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

void Finisher::Draw(const GlTarget& to, const Place& place, const Picture& picture, const CameraView& camera, const Grade& grade) {
    const ImageEffects& effects = camera.effects;
    uint32_t switches = 0;
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    if (effects.bloom.intensity > 0) {
        switches |= Spilling;
        // Spill runs before Bind and before the target is bound below, because it binds
        // framebuffers, viewports and the picture unit for itself.
        Bind(SpillUnit, Spill(picture, effects.bloom));
    }
    if (effects.lookUp && effects.lookUpShare > 0) {
        switches |= LookUp;
        Bind(LookUpUnit, effects.lookUp.id);
        if (effects.lookUpMask) {
            switches |= Masked;
            Bind(MaskUnit, effects.lookUpMask.id);
        }
    }

    if (effects.trail <= 0 || !camera.clear) {
        // The kept picture is freed as soon as the target it belongs to is drawn without a trail;
        // other targets leave it alone.
        if (past.frame && pastOf == to.frame) past.Free();
        glBindFramebuffer(GL_FRAMEBUFFER, to.frame);
        glViewport(place.x, place.y, place.width, place.height);
        // A camera that doesn't clear is laid over what the target already holds, with colours
        // already multiplied by their alpha.
        if (!camera.clear) glEnable(GL_BLEND);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        Grading(switches, camera, grade, to.TopFirst());
        DrawFull(picture.texture);
        return;
    }

    // Another target or size starts afresh: the first frame is then written unblended, so no
    // undefined memory shows through.
    const bool goesOn = past.frame && pastOf == to.frame && past.width == place.width && past.height == place.height;
    if (!goesOn) {
        if (past.frame) past.Free();
        past = GlTarget::Make(place.width, place.height, GlTarget::With::Nothing);
        pastOf = to.frame;
    }
    glBindFramebuffer(GL_FRAMEBUFFER, past.frame);
    glViewport(0, 0, place.width, place.height);
    if (goesOn) {
        glEnable(GL_BLEND);
        // With a trail of 0.8 the new frame weighs 0.2 and the old ones together 0.8.
        glBlendColor(0, 0, 0, 1 - effects.trail);
        glBlendFunc(GL_CONSTANT_ALPHA, GL_ONE_MINUS_CONSTANT_ALPHA);
    }
    // The kept picture has its rows in the target's order, so the copy below needs no turning.
    Grading(switches, camera, grade, to.TopFirst());
    DrawFull(picture.texture);
    glDisable(GL_BLEND);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, past.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.frame);
    glBlitFramebuffer(0, 0, place.width, place.height, place.x, place.y, place.x + place.width, place.y + place.height, GL_COLOR_BUFFER_BIT,
                      GL_NEAREST);
}

void Finisher::Grading(uint32_t switches, const CameraView& camera, const Grade& grade, bool upsideDown) {
    // The three switches add up to 7 at most, which the eight places cover. Each combination is
    // compiled when it first occurs, so that frame takes longer.
    std::unique_ptr<GlProgram>& program = gradings[switches];
    if (!program) {
        std::string lines;
        if (switches & Spilling) lines += "#define SPILLING\n";
        if (switches & LookUp) lines += "#define LOOK_UP\n";
        if (switches & Masked) lines += "#define MASKED\n";
        program = std::make_unique<GlProgram>(shaders::FullVertex, shaders::GradeFragment, lines);
        program->Use();
        // Samplers keep their unit for the life of the program, so setting them once is enough;
        // the units match those that Draw binds.
        program->Set("picture", PictureUnit);
        program->Set("spilled", SpillUnit);
        program->Set("lookUp", LookUpUnit);
        program->Set("mask", MaskUnit);
    }
    program->Use();
    const Color& v = grade.vignette;
    program->Set("upsideDown", upsideDown ? 1.0f : 0.0f);
    program->Set("lo", grade.lo);
    program->Set("hi", grade.hi);
    program->Set("vignette", Color{v.r, v.g, v.b, grade.vignetteStrength});
    // Full gray brings the saturation to 0. The centre's y is turned over because the picture
    // starts with its lowest row.
    program->Set("how", Vec4{grade.saturation * (1 - grade.gray), grade.curve, grade.vignetteCenter.x, 1 - grade.vignetteCenter.y});
    program->Set("spill", camera.effects.bloom.intensity);
    program->Set("lookUpShare", camera.effects.lookUpShare);
}

// ---- light that spills over ----

GLuint Finisher::Spill(const Picture& picture, const Bloom& bloom) {
    if (!bright) {
        bright = std::make_unique<GlProgram>(shaders::FullVertex, shaders::BrightFragment);
        blur = std::make_unique<GlProgram>(shaders::FullVertex, shaders::BlurFragment);
    }
    // The last argument tells apart two pictures of one size, which a blur needs to go back and
    // forth. Sizes are held at 1 or more, for tiny pictures.
    const auto take = [&](int smaller, int which) {
        return scratch.Take(std::max(picture.width / smaller, 1), std::max(picture.height / smaller, 1), GlTarget::With::Nothing, which);
    };
    // For a picture of 1920 by 1080 these are 480 by 270 and 120 by 67.
    const GlTarget near = take(4, 0), far = take(16, 0);
    glBindFramebuffer(GL_FRAMEBUFFER, near.frame);
    glViewport(0, 0, near.width, near.height);
    bright->Use();
    bright->Set("pixel", Vec2{1 / float(picture.width), 1 / float(picture.height)});
    bright->Set("bloom", Vec2{bloom.threshold, bloom.exposure});
    DrawFull(picture.texture);

    // A small halo, and a wide one from a picture so small that the same few samples reach far.
    blur->Use();
    BlurSmall(near, take(4, 1));
    glBindFramebuffer(GL_READ_FRAMEBUFFER, near.frame);
    // Goes down in two halvings: a linear copy reads only four neighbouring pixels, and a single
    // step by four would skip the rest and flicker.
    const GlTarget half = take(8, 0);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, half.frame);
    glBlitFramebuffer(0, 0, near.width, near.height, 0, 0, half.width, half.height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, half.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, far.frame);
    glBlitFramebuffer(0, 0, half.width, half.height, 0, 0, far.width, far.height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
    BlurSmall(far, take(16, 1));
    BlurSmall(far, take(16, 1));

    glBindFramebuffer(GL_FRAMEBUFFER, near.frame);
    glViewport(0, 0, near.width, near.height);
    glEnable(GL_BLEND);
    // Adds the wide halo, stretched to the larger size, onto the small one.
    glBlendFunc(GL_ONE, GL_ONE);
    blur->Set("way", Vec2{});
    DrawFull(far.texture);
    glDisable(GL_BLEND);
    return near.texture;
}

// One pass across into the other picture and one upright back, so the result ends where it began.
// Both must have the same size, as the viewport is set once, and the blur program must already be
// in use.
void Finisher::BlurSmall(const GlTarget& picture, const GlTarget& other) {
    glViewport(0, 0, picture.width, picture.height);
    glBindFramebuffer(GL_FRAMEBUFFER, other.frame);
    blur->Set("way", Vec2{1 / float(picture.width), 0});
    DrawFull(picture.texture);
    glBindFramebuffer(GL_FRAMEBUFFER, picture.frame);
    blur->Set("way", Vec2{0, 1 / float(picture.height)});
    DrawFull(other.texture);
}

}  // namespace engine

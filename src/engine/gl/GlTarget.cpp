/*
 * Makes, reuses and deletes the pictures that are drawn to, and keeps the boxes that enclose
 * geometry. Take looks for a target of the same size, kind and number, and calls Make only when
 * there is none, after freeing what the reused entry held. Targets are plain copies of GL names,
 * so a copy goes stale once its entry is reused.
 */
#include "engine/gl/GlTarget.h"

#include <algorithm>

namespace engine {
namespace {

// Asked of the driver once and then kept, so the first call needs a current context.
GLsizei SamplesPerPixel() {
    static const GLint most = [] {
        GLint samples = 0;
        glGetIntegerv(GL_MAX_SAMPLES, &samples);
        return samples;
    }();
    return std::min(4, most);
}

GLuint MakeTexture(GLenum format, int width, int height, GLint filter) {
    GLuint id = 0;
    glGenTextures(1, &id);
    glBindTexture(GL_TEXTURE_2D, id);
    glTexStorage2D(GL_TEXTURE_2D, 1, format, width, height);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return id;
}

GLuint MakeBuffer(GLenum format, int width, int height, GLsizei samples) {
    GLuint id = 0;
    glGenRenderbuffers(1, &id);
    glBindRenderbuffer(GL_RENDERBUFFER, id);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
    return id;
}

}  // namespace

void Box::Add(Vec3 p) {
    // The corners of an empty box, 1 and -1, are placeholders and would otherwise stay inside the
    // result.
    if (IsEmpty()) low = high = p;
    low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
}

void Box::Add(const Box& other) {
    if (other.IsEmpty()) return;
    Add(other.low);
    Add(other.high);
}

Box Box::Moved(const Mat4& by) const {
    if (IsEmpty()) return {};
    // Moves the middle and grows the half size by the absolute matrix entries, which spares moving
    // eight corners. Half sizes 2, 1, 1 turned 90 degrees about z reach 1, 2, 1.
    const Vec3 middle = by.Point((low + high) * 0.5f), half = (high - low) * 0.5f;
    const auto reach = [&](int row) {
        return std::abs(by.m[row]) * half.x + std::abs(by.m[4 + row]) * half.y + std::abs(by.m[8 + row]) * half.z;
    };
    const Vec3 out{reach(0), reach(1), reach(2)};
    return {middle - out, middle + out};
}

GlTarget GlTarget::Make(int width, int height, With with) {
    GlTarget t;
    t.width = width;
    t.height = height;
    t.with = with;
    glGenFramebuffers(1, &t.frame);
    glBindFramebuffer(GL_FRAMEBUFFER, t.frame);
    if (with == With::Samples) {
        t.texture = MakeBuffer(GL_RGBA8, width, height, SamplesPerPixel());
        t.depth = MakeBuffer(GL_DEPTH_COMPONENT24, width, height, SamplesPerPixel());
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, t.texture);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, t.depth);
    } else {
        t.texture = MakeTexture(GL_RGBA8, width, height, GL_LINEAR);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, t.texture, 0);
    }
    if (with == With::Depth) {
        t.depth = MakeBuffer(GL_DEPTH_COMPONENT24, width, height, 0);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, t.depth);
    }
    if (with == With::SecondAndDepth) {
        // Depth textures can't be filtered linearly in ES 3.0 when read without comparison.
        t.depth = MakeTexture(GL_DEPTH_COMPONENT24, width, height, GL_NEAREST);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, t.depth, 0);
        t.second = MakeTexture(GL_RGBA8, width, height, GL_LINEAR);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT1, GL_TEXTURE_2D, t.second, 0);
        // A new framebuffer draws to its first attachment only; this also lets the clear below
        // reach the second.
        const GLenum both[] = {GL_COLOR_ATTACHMENT0, GL_COLOR_ATTACHMENT1};
        glDrawBuffers(2, both);
    }
    glClearColor(0, 0, 0, 0);
    // glClear leaves depth alone while depth writes are off. The new target stays bound
    // afterwards.
    glDepthMask(GL_TRUE);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    return t;
}

GlTarget GlScratch::Take(int width, int height, GlTarget::With with, int which) {
    constexpr size_t Most = 8;
    // The last bit keeps the key from being 0, the key of a fresh entry. `which` has three bits,
    // so it must stay within 0 to 7 or it runs into `with`.
    const uint64_t key = uint64_t(width) << 32 | uint64_t(height) << 8 | uint64_t(with) << 4 | uint64_t(which) << 1 | 1;
    Entry& entry = Recall(all, key, ++now, Most);
    if (entry.key != key) {
        if (entry.target.frame) entry.target.Free();
        entry.target = GlTarget::Make(width, height, with);
        entry.key = key;
    }
    // A target found again is neither bound nor cleared: it still holds its last picture.
    return entry.target;
}

void GlTarget::Free() {
    glDeleteFramebuffers(1, &frame);
    // Buffers and textures have separate names, so `with` must still be what Make stored. GL
    // ignores name 0, which covers attachments that were never made.
    if (with == With::Samples) glDeleteRenderbuffers(1, &texture);
    else glDeleteTextures(1, &texture);
    glDeleteTextures(1, &second);
    if (with == With::Depth || with == With::Samples) glDeleteRenderbuffers(1, &depth);
    else glDeleteTextures(1, &depth);
    *this = {};
}

}  // namespace engine

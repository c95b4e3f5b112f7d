#pragma once

#include <string>
#include <vector>

#include <GLES3/gl3.h>

#include "engine/base/Math.h"

namespace engine {

/// A shader program with its uniforms found once. Names are literals: they are told apart by their address first.
class GlProgram {
public:
    /// `switches` are lines of definitions that choose what the sources contain. Throws with the compiler's words.
    GlProgram(const char* vertex, const char* fragment, const std::string& switches = {});
    ~GlProgram() { glDeleteProgram(id); }
    GlProgram(const GlProgram&) = delete;

    GLuint Id() const { return id; }
    void Use() const { glUseProgram(id); }
    GLint At(const char* name);
    void Set(const char* name, int v) { glUniform1i(At(name), v); }
    void Set(const char* name, float v) { glUniform1f(At(name), v); }
    void Set(const char* name, Vec2 v) { glUniform2f(At(name), v.x, v.y); }
    void Set(const char* name, Vec3 v) { glUniform3f(At(name), v.x, v.y, v.z); }
    void Set(const char* name, Vec4 v) { glUniform4f(At(name), v.x, v.y, v.z, v.w); }
    void Set(const char* name, Color c) { glUniform4f(At(name), c.r, c.g, c.b, c.a); }
    void Set(const char* name, const Mat4& m) { glUniformMatrix4fv(At(name), 1, GL_FALSE, m.m); }

private:
    GLuint id;
    std::vector<std::pair<const char*, GLint>> places;
};

}  // namespace engine

/*
 * Compiles and links a pair of shaders, throwing the driver's message on failure, and remembers
 * where uniforms are. At asks the driver once for each name pointer and answers from its list
 * afterwards.
 */
#include "engine/gl/GlProgram.h"

#include <stdexcept>

namespace engine {
namespace {

GLuint Compile(GLenum kind, const char* source, const std::string& switches) {
    // The version must come first in a GLSL ES source, so the definitions go between it and the
    // text.
    const std::string text = "#version 300 es\n" + switches + source;
    const char* start = text.c_str();
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &start, nullptr);
    glCompileShader(shader);
    GLint fine = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
    if (!fine) {
        char words[2000] = {};
        glGetShaderInfoLog(shader, sizeof words, nullptr, words);
        throw std::runtime_error(std::string("shader: ") + words);
    }
    return shader;
}

}  // namespace

GlProgram::GlProgram(const char* vertex, const char* fragment, const std::string& switches) : id(glCreateProgram()) {
    const GLuint v = Compile(GL_VERTEX_SHADER, vertex, switches), f = Compile(GL_FRAGMENT_SHADER, fragment, switches);
    glAttachShader(id, v);
    glAttachShader(id, f);
    glLinkProgram(id);
    GLint fine = 0;
    glGetProgramiv(id, GL_LINK_STATUS, &fine);
    if (!fine) {
        char words[2000] = {};
        glGetProgramInfoLog(id, sizeof words, nullptr, words);
        throw std::runtime_error(std::string("shader program: ") + words);
    }
    // Attached shaders are only marked here; the driver drops them together with the program.
    glDeleteShader(v);
    glDeleteShader(f);
}

GLint GlProgram::At(const char* name) {
    // Compares addresses, not letters. The same name at another address just gets a second entry.
    // An unknown name is kept as -1, which OpenGL ignores when it is set.
    for (const auto& [known, place] : places)
        if (known == name) return place;
    const GLint place = glGetUniformLocation(id, name);
    places.emplace_back(name, place);
    return place;
}

}  // namespace engine

#include "engine/render/gl/program.h"

#include "engine/core/log.h"

namespace engine::gl
{

namespace
{
GLuint Compile(GLenum kind, const std::string& name, const std::string& source)
{
    GLuint shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint done = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
    if (!done)
    {
        char message[2000] = "";
        glGetShaderInfoLog(shader, sizeof message, nullptr, message);
        log::Error("shader \"{}\" does not compile: {}", name, message);
    }
    return shader;
}
}

Program::Program(std::string name, std::initializer_list<std::string_view> sources,
                 const std::vector<std::string_view>& definitions)
    : program(ProgramName::Make())
{
    std::string body;
    for (std::string_view definition : definitions) body += "#define " + std::string(definition) + "\n";
    for (std::string_view source : sources) body += source;
    GLuint stages[] = {Compile(GL_VERTEX_SHADER, name, "#version 330 core\n#define VERTEX\n" + body),
                       Compile(GL_FRAGMENT_SHADER, name, "#version 330 core\n#define FRAGMENT\n" + body)};
    for (GLuint stage : stages) glAttachShader(program, stage);
    glLinkProgram(program);
    for (GLuint stage : stages) glDeleteShader(stage);
    GLint done = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &done);
    if (done) return;
    char message[2000] = "";
    glGetProgramInfoLog(program, sizeof message, nullptr, message);
    log::Error("shader \"{}\" does not link: {}", name, message);
}

void Program::SetUnits(std::initializer_list<std::pair<const char*, int>> units) const
{
    Use();
    for (auto& [uniform, unit] : units) Set(uniform, unit);
}

void Program::ConnectBlock(const char* block, int place) const
{
    const GLuint index = glGetUniformBlockIndex(program, block);
    if (index != GL_INVALID_INDEX) glUniformBlockBinding(program, index, place);
}

GLint Program::Find(const char* uniform) const
{
    for (auto& [name, place] : uniforms)
        if (name == uniform) return place;
    return uniforms.emplace_back(uniform, glGetUniformLocation(program, uniform)).second;
}

}

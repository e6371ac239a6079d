// A shader program. One source holds both stages, between #ifdef VERTEX and #ifdef FRAGMENT.
#pragma once

#include "engine/core/math.h"
#include "engine/render/gl/handle.h"

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace engine::gl
{

class Program
{
public:
    Program() = default;
    // The name is for messages. Sources are put together in their order, after the definitions.
    Program(std::string name, std::initializer_list<std::string_view> sources,
            const std::vector<std::string_view>& definitions = {});

    void Use() const { glUseProgram(program); }
    explicit operator bool() const { return program != 0; }

    // For the program in use. What the shader does without is ignored.
    void Set(const char* uniform, int value) const { glUniform1i(Find(uniform), value); }
    void Set(const char* uniform, float value) const { glUniform1f(Find(uniform), value); }
    void Set(const char* uniform, Vector2 value) const { glUniform2fv(Find(uniform), 1, &value[0]); }
    void Set(const char* uniform, Vector3 value) const { glUniform3fv(Find(uniform), 1, &value[0]); }
    void Set(const char* uniform, Vector4 value) const { glUniform4fv(Find(uniform), 1, &value[0]); }
    void Set(const char* uniform, const glm::mat3& value) const
    {
        glUniformMatrix3fv(Find(uniform), 1, GL_FALSE, &value[0][0]);
    }
    void Set(const char* uniform, const Matrix4& value) const
    {
        glUniformMatrix4fv(Find(uniform), 1, GL_FALSE, &value[0][0]);
    }
    // Once, after building: samplers keep their texture units.
    void SetUnits(std::initializer_list<std::pair<const char*, int>> units) const;
    void ConnectBlock(const char* block, int place) const;

private:
    GLint Find(const char* uniform) const;

    ProgramName program;
    mutable std::vector<std::pair<const char*, GLint>> uniforms; // names are literals: told apart by address
};

}

// Draws that need nothing changed in between are joined: the driver gets them in one call.
#pragma once

#include "engine/render/gpu_mesh.h"
#include "engine/render/texture.h"

#include <vector>

namespace engine
{

class JoinedDraws
{
public:
    struct State
    {
        int program = 0; // whatever the caller means by it
        const GpuPage* page = nullptr;
        const Texture* texture = nullptr;
        bool mirrored = false, backsToo = false;
        bool isBlended = false, onlyDepth = false;

        bool operator==(const State&) const = default;
    };
    // Some indices of a mesh, for objects that follow each other in the buffer of places.
    struct Part
    {
        uint32_t indexCount, copies, firstIndex, firstVertex, firstCopy; // as the driver reads it
    };

    void Clear() { used = 0; }
    void Add(const State& state, const Part& part);
    // Before nothing that was added earlier.
    void AddInOrder(const State& state, const Part& part);
    // `change` sets program and texture; `bindCopies` the attributes that begin with this copy.
    template <class Change, class BindCopies>
    void Draw(Change&& change, BindCopies&& bindCopies);

private:
    struct Group
    {
        State state;
        std::vector<Part> parts;
    };
    Group& Begin(const State& state);
    void Send();
    static bool CanJoin();
    static void SetCulling(const State& state);

    std::vector<Group> groups; // the first `used` of them; the rest keeps its memory
    size_t used = 0;
    gl::Buffer commands;
};

template <class Change, class BindCopies>
void JoinedDraws::Draw(Change&& change, BindCopies&& bindCopies)
{
    const bool join = CanJoin();
    if (join) Send();
    size_t first = 0;
    for (size_t i = 0; i < used; ++i)
    {
        const auto& [state, parts] = groups[i];
        change(state);
        SetCulling(state);
        glBindVertexArray(state.page->layout);
        if (join)
        {
            bindCopies(0);
            glMultiDrawElementsIndirect(GL_TRIANGLES, GL_UNSIGNED_INT,
                                        reinterpret_cast<const void*>(first * sizeof(Part)),
                                        static_cast<GLsizei>(parts.size()), 0);
            first += parts.size();
            continue;
        }
        for (const Part& part : parts)
        {
            bindCopies(part.firstCopy);
            glDrawElementsInstancedBaseVertex(GL_TRIANGLES, static_cast<GLsizei>(part.indexCount), GL_UNSIGNED_INT,
                                              reinterpret_cast<const void*>(part.firstIndex * sizeof(uint32_t)),
                                              static_cast<GLsizei>(part.copies), static_cast<GLint>(part.firstVertex));
        }
    }
}

}

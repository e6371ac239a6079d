#include "engine/render/joined_draws.h"

namespace engine
{

// OpenGL 4.3, which all but the oldest devices have.
bool JoinedDraws::CanJoin()
{
    static unsigned askedOf = 0;
    static bool can = false;
    if (std::exchange(askedOf, gl::Context::Current()) != gl::Context::Current())
        can = epoxy_gl_version() >= 43 ||
              (epoxy_has_gl_extension("GL_ARB_multi_draw_indirect") && epoxy_has_gl_extension("GL_ARB_base_instance"));
    return can;
}

JoinedDraws::Group& JoinedDraws::Begin(const State& state)
{
    if (used == groups.size()) groups.emplace_back();
    Group& group = groups[used++];
    group.state = state;
    group.parts.clear();
    return group;
}

void JoinedDraws::Add(const State& state, const Part& part)
{
    const auto end = groups.begin() + static_cast<ptrdiff_t>(used);
    const auto found = std::find_if(groups.begin(), end, [&](const Group& group) { return group.state == state; });
    (found == end ? Begin(state) : *found).parts.push_back(part);
}

void JoinedDraws::AddInOrder(const State& state, const Part& part)
{
    const bool goesOn = used > 0 && groups[used - 1].state == state;
    (goesOn ? groups[used - 1] : Begin(state)).parts.push_back(part);
}

void JoinedDraws::Send()
{
    std::vector<Part> all;
    for (size_t i = 0; i < used; ++i) all.insert(all.end(), groups[i].parts.begin(), groups[i].parts.end());
    if (commands == 0) commands = gl::Buffer::Make();
    glBindBuffer(GL_DRAW_INDIRECT_BUFFER, commands);
    glBufferData(GL_DRAW_INDIRECT_BUFFER, all.size() * sizeof(Part), all.data(), GL_STREAM_DRAW);
}

void JoinedDraws::SetCulling(const State& state)
{
    glFrontFace(state.mirrored ? GL_CCW : GL_CW); // seen from outside; the axes are left-handed
    state.backsToo ? glDisable(GL_CULL_FACE) : glEnable(GL_CULL_FACE);
}

}

#include "engine/render/gl/far_depths.h"

#include "engine/render/gl/context.h"

#include <epoxy/gl.h>
#include <utility>

namespace engine::gl
{

namespace
{
// Else depths are right, but no finer than usual.
bool CanCountFromZero()
{
    static std::pair<unsigned, bool> known;
    if (known.first != Context::Current())
        known = {Context::Current(), epoxy_gl_version() >= 45 || epoxy_has_gl_extension("GL_ARB_clip_control")};
    return known.second;
}
}

FarDepths::FarDepths()
{
    if (CanCountFromZero()) glClipControl(GL_LOWER_LEFT, GL_ZERO_TO_ONE);
    glClearDepth(0);
    glDepthFunc(GL_GEQUAL);
}

FarDepths::~FarDepths()
{
    if (CanCountFromZero()) glClipControl(GL_LOWER_LEFT, GL_NEGATIVE_ONE_TO_ONE);
    glClearDepth(1);
    glDepthFunc(GL_LEQUAL);
}

Matrix4 FarDepths::Of(const Matrix4& projection)
{
    Matrix4 turned = projection;
    for (int i = 0; i < 4; ++i)
        turned[i][2] = CanCountFromZero() ? (projection[i][3] - projection[i][2]) / 2 : -projection[i][2];
    return turned;
}

Vector2 FarDepths::Terms(const Matrix4& projection) { return {(1 - projection[2][2]) / 2, -projection[3][2] / 2}; }

}

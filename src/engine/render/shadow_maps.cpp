#include "engine/render/shadow_maps.h"

#include "engine/render/culling_list.h"
#include "engine/render/shaders.h"

namespace engine
{

namespace
{
// The ball around the part of a view between two distances, so that its map keeps its size however the camera
// turns.
struct Ball
{
    Vector3 center;
    float radius;
};
Ball BallAround(const CameraView& view, float near, float far)
{
    const Matrix4 back = glm::inverse(view.projection * view.view);
    auto corner = [&](float x, float y, float distance) {
        const Vector4 a = back * Vector4(x, y, -1, 1), b = back * Vector4(x, y, 1, 1);
        const Vector3 way = Vector3(b) / b.w - Vector3(a) / a.w;
        return Vector3(a) / a.w + way * (distance / std::abs(glm::dot(way, view.forward)));
    };
    const Vector3 low = corner(-1, -1, near), high = corner(1, 1, far), farLow = corner(-1, -1, far);
    const Vector3 middleNear = (low + corner(1, 1, near)) / 2.0f, middleFar = (farLow + high) / 2.0f;
    // Equally far from a near and from a far corner, but not behind the far side.
    const float length = glm::distance(middleNear, middleFar);
    const float a = glm::distance(middleNear, low), b = glm::distance(middleFar, high);
    const float along = length > 0 ? Clamp((length * length + b * b - a * a) / (2 * length), 0.0f, length) : 0;
    return {view.position + view.forward * (glm::dot(middleNear - view.position, view.forward) + along),
            std::sqrt((length - along) * (length - along) + b * b)};
}

// Together with its shadow on ground that lies up to two metres lower.
Bounds WithShadow(const Bounds& box, Vector3 toLight)
{
    const Vector3 way = toLight * (-(box.extents.y * 2 + 2) / toLight.y);
    return {box.center + way / 2.0f, box.extents + glm::abs(way) / 2.0f};
}
}

ShadowMaps::ShadowMaps()
    : solid("shadow", {shaders::Frame, shaders::Instance, shaders::Depth}),
      cutout("shadow of a cut-out", {shaders::Frame, shaders::Instance, shaders::Depth}, {"CUTOUT"})
{
    cutout.SetUnits({{"picture", SurfacePrograms::PictureUnit}, {"looks", SurfacePrograms::LookUnit}});
}

void ShadowMaps::Resize(const QualityTier& tier)
{
    if (size == tier.shadowSize && count == tier.cascades) return;
    size = tier.shadowSize;
    count = tier.cascades;
    maps = gl::TextureName::Make();
    buffer = gl::FrameBuffer::Make();
    glBindTexture(GL_TEXTURE_2D_ARRAY, maps);
    glTexImage3D(GL_TEXTURE_2D_ARRAY, 0, GL_DEPTH_COMPONENT24, size, size, count, 0, GL_DEPTH_COMPONENT,
                 GL_UNSIGNED_INT, nullptr);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
}

void ShadowMaps::Draw(const CameraView& view, Vector3 toLight, const QualityTier& tier)
{
    Resize(tier);
    glBindFramebuffer(GL_FRAMEBUFFER, buffer);
    glDrawBuffer(GL_NONE);
    glViewport(0, 0, size, size);
    glEnable(GL_DEPTH_TEST);
    glDepthMask(GL_TRUE);
    glDepthFunc(GL_LESS);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5f, 2);

    float near = 0;
    for (int i = 0; i < count; ++i)
    {
        // Each map covers about three times the depth of the one before, as the shader of surfaces has it too.
        const float far = tier.shadowDistance * std::pow(0.3f, static_cast<float>(count - 1 - i));
        const Ball ball = BallAround(view, near, far);
        const Matrix4 into = ViewFromLight(toLight, ball.center, ball.radius);
        places[i] = glm::translate(Matrix4(1), Vector3(0.5f)) * glm::scale(Matrix4(1), Vector3(0.5f)) * into;
        DrawMap(i, view, toLight, into, TexelOf(ball.radius), near, far);
        near = far * 0.9f;
    }
    glDisable(GL_POLYGON_OFFSET_FILL);
}

// Moves by whole texels, else edges would swim while the camera drives.
Matrix4 ShadowMaps::ViewFromLight(Vector3 toLight, Vector3 center, float radius) const
{
    constexpr float Tallest = 150; // what casts shadows into the ball from outside
    const Matrix4 look = glm::mat4_cast(glm::conjugate(LookRotation(-toLight)));
    const float texel = TexelOf(radius);
    center = Vector3(look * Vector4(center, 1));
    center.x = std::floor(center.x / texel) * texel;
    center.y = std::floor(center.y / texel) * texel;
    return glm::ortho(center.x - radius, center.x + radius, center.y - radius, center.y + radius,
                      center.z - radius - Tallest, center.z + radius) *
           look;
}

// With the things whose shadow falls into this part of the view, between `near` and `far` metres.
void ShadowMaps::DrawMap(int number, const CameraView& view, Vector3 toLight, const Matrix4& into, float texel,
                         float near, float far)
{
    batches.Clear();
    auto matters = [&](const Bounds& box, float size) {
        if (size < texel * 2) return false;
        const Bounds both = WithShadow(box, toLight);
        const float end = glm::length(glm::abs(both.center - view.position) + both.extents);
        return view.Meets(both) && view.DistanceTo(both) < far && end > near;
    };
    CullingList::Find(Frustum(into), matters, [&](const CullingBox& box, const CullingEntry& entry) {
        if (entry.castsShadow && view.ShowsLayer(box.layer)) batches.Add(box, entry, 0, texel * 3);
    });
    batches.Send();
    glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, maps, 0, number);
    glClear(GL_DEPTH_BUFFER_BIT);
    for (const gl::Program* program : {&solid, &cutout})
    {
        program->Use();
        program->Set("into", into);
    }
    batches.DrawDepth(solid, cutout, true);
}

void ShadowMaps::Bind(int unit) const
{
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D_ARRAY, maps);
}

}

#include "engine/render/lamp_glow.h"

#include "engine/render/billboards.h"
#include "engine/render/effect.h"
#include "engine/render/light.h"
#include "engine/render/running.h"
#include "engine/render/visibility.h"

namespace engine
{

namespace
{
void AddHalo(Billboards& billboards, const CameraView& view, const Light& light)
{
    const Vector3 place = light.Owner().Position(), toEye = Normalized(view.position - place);
    // A spot dazzles a camera that looks into it.
    const float facing =
        light.kind == Light::Kind::Spot ? Clamp01(glm::dot(light.Owner().Forward(), toEye) * 1.5f + 0.4f) : 1;
    const uint32_t color = PackColor(light.color.WithAlpha(0.55f * facing));
    // Near ones would hang in the view like balloons.
    const float size = std::min(light.halo, glm::distance(view.position, place) * 0.06f) / 2;
    const Vector3 right = view.Right() * size, up = view.Up() * size;
    billboards.AddQuad({place - right - up, {0, 1}, color}, {place + right - up, {1, 1}, color},
                       {place + right + up, {1, 0}, color}, {place - right + up, {0, 0}, color});
}

// Seen from the side: bright at the lamp and along the middle.
void AddBeam(Billboards& billboards, const CameraView& view, const Light& light)
{
    constexpr float Widest = 75; // degrees
    const Vector3 place = light.Owner().Position(), along = light.Owner().Forward();
    const Vector3 side = glm::cross(along, Normalized(view.position - place)); // shorter the more it points at the eye
    const float length = light.range * 0.6f, slope = std::tan(glm::radians(std::min(light.angle, Widest) / 2));
    // From below a lamp one sees no beam, only a shine in the sky whose lamp is out of the picture.
    const float near = InverseLerp(12, 30, glm::distance(view.position, place));
    const float strength = light.beam * glm::length(side) * near;
    struct Row
    {
        float away, opacity;
    };
    constexpr Row rows[] = {{0, 0.6f}, {0.15f, 0.5f}, {0.45f, 0.2f}, {1, 0}};
    for (size_t i = 1; i < std::size(rows); ++i)
        for (const float edge : {-1.0f, 1.0f})
        {
            auto at = [&](const Row& row, bool middle) -> BillboardVertex {
                const Vector3 center = place + along * (row.away * length);
                const float width = 0.12f + row.away * length * slope;
                return {middle ? center : center + Normalized(side) * (edge * width),
                        {0.5f, 0.5f},
                        PackColor(light.color.WithAlpha(middle ? row.opacity * strength : 0))};
            };
            billboards.AddQuad(at(rows[i - 1], false), at(rows[i - 1], true), at(rows[i], true), at(rows[i], false));
        }
}
}

void DrawLampGlow(Billboards& billboards, const CameraView& view, bool night)
{
    constexpr float Farthest = 250; // metres
    std::vector<const Light*> seen;
    for (const Light* light : Running<Light>::All())
        if ((light->halo > 0 || light->beam > 0) && light->IsLit(night) &&
            glm::distance(light->Owner().Position(), view.position) < Farthest &&
            view.Sees(light->Owner().layer, {light->Owner().Position(), Vector3(light->range * 0.6f)}))
            seen.push_back(light);
    billboards.Begin(0, {.additive = true});
    for (const Light* light : seen)
        if (light->beam > 0 && light->kind == Light::Kind::Spot) AddBeam(billboards, view, *light);
    billboards.Begin(0, {.texture = &SoftDot(), .additive = true, .lift = 0.4f});
    for (const Light* light : seen)
        if (light->halo > 0) AddHalo(billboards, view, *light);
}

}
